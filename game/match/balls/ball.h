#pragma once
#include <optional>
#include "base/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"
#include "match/balls/ball_abilities.h"
#include "match/balls/ball_physics.h"

class ArenaObject;
class BallsContainer;
class BallTrail;
class PlayerController;

// A ball. It walks its path in equal steps, one per fixed step, tells what it meets, and bounces on. The ball
// shown at the launcher is the template of every ball of a volley.
class Ball : public Behaviour {
public:
    Ref<PlayerController> player;
    int Life = 5;  // bricks and walls it can hit
    Color WaitColor{1, 1, 0, 1};
    BallAbilityType abilityType = BallAbilityType::none;  // of the ability found in it
    Ref<BallAbility> ability;

    void Awake() override;
    void LateUpdate() override;

    void Shoot(Vector3 direction, int launchNumber = 0);  // balls step in the order of their launch
    void SetNextDirection(Vector3 direction);             // by a hit handler: where it goes from here
    void DestroyBall(bool withParticle);
    void Vanish();  // the same without a sound

    float Size() const { return _size; }
    void SetSize(float size);
    Vector3 FinalScale() const { return _baseSpriteScale * _size; }
    float RadiusForCollisions() const { return _size * radius; }
    void SetBallSprite(const Sprite* sprite) { _spriteRenderer->sprite = sprite; }
    void SetMaterial(Material* material) { _spriteRenderer->material = material; }
    void LoadTrail(const std::string& trailId);
    void EndPulsation();
    // Spare from here on: no caller in the game yet.
    Routine DestoyBallDelay(float seconds);
    const Sprite* BallSprite() const { return _spriteRenderer->sprite; }
    void StartPulsation();
    void ChangeColorToWait() { _spriteRenderer->SetColor(WaitColor); }

private:
    static constexpr float radius = 0.2f;  // per unit of size
    float _velocity = 10;                  // thirds of board units a second
    Vector3 _baseSpriteScale{0.4f, 0.4f, 0.4f};
    float _size = 1;
    Ref<SpriteRenderer> _spriteRenderer;
    Ref<BallTrail> _trail;
    Curve _pulsationCurve;
    bool _isPulsating = false;

    std::optional<BallPhysics> _ballPhysics;  // from the launch on
    Vector2d _currentPosition;
    double _speedPerFrame = 0;  // board units of a fixed step
    Ref<BallsContainer> _volley;
    int _launchNumber = 0;
    int _bricksHits = 0;
    bool _isArriving = false, _isBeingDestroyed = false;
    Vector2 _lastPosition;  // one step ago
    double _steppedAt = 0;

    Routine Fly();
    void StepTo(Vector2d position);
    void Arrive();
    void CountHit(const Collider* collider);
    void OnAnyDestroyed(ArenaObject* destroyed);

    BOOST_DESCRIBE_CLASS(Ball, (Behaviour), (player, Life, WaitColor), (),
                         (_velocity, _baseSpriteScale, _size, _spriteRenderer, _trail, _pulsationCurve))
};
