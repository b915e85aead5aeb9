#pragma once
#include <optional>
#include "engine/behaviour.h"
#include "engine/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/curve.h"
#include "match/ball_physics.h"

class ArenaObject;
class BallAbility;
class PlayerController;

// A ball. It walks its path in equal steps, one per fixed step, tells what it meets, and bounces on. The ball
// shown at the launcher is the template of every ball of a volley.
class Ball : public Behaviour {
public:
    Ref<PlayerController> player;
    int Life = 5;  // bricks and walls it can hit

    void Awake() override;
    void OnPause(bool paused) override;

    void Shoot(Vector3 direction, int launchNumber = 0);  // balls step in the order of their launch
    void SetNextDirection(Vector3 direction);             // by a hit handler: where it goes from here
    void DestroyBall(bool withParticle);
    bool IsBeingDestroyed() const { return _isBeingDestroyed; }

    float Size() const { return _size; }
    void SetSize(float size);
    Vector3 FinalScale() const { return _baseSpriteScale * _size; }
    float RadiusForCollisions() const { return _size * radius; }
    const Sprite* BallSprite() const { return _spriteRenderer->sprite; }
    void SetBallSprite(const Sprite* sprite);
    void SetMaterial(const Material* material);
    void LoadTrail(const std::string& trailId);
    void StartPulsation();
    void EndPulsation();

private:
    static constexpr float radius = 0.2f;  // per unit of size
    float _velocity = 10;                  // thirds of board units a second
    Ref<Object> _trail;
    int _bricksHits = 0;
    int _physicsSimulationDelay = 0;  // frames to rest after a pause
    Vector3 _baseSpriteScale{0.4f, 0.4f, 0.4f};
    float _size = 1;
    Ref<SpriteRenderer> _spriteRenderer;
    Ref<BallAbility> _ability;
    Vector2d _currentPosition;
    std::optional<BallPhysics> _ballPhysics;
    BallHitInfo _target;
    double _speedPerFrame = 0;
    Curve _pulsationCurve;
    bool _isPulsating = false, _isBeingDestroyed = false;
    int _launchNumber = 0;

    void Bounce(bool recompute);
    Routine GoToTarget();
    void OnCurrentTargetDestroyed(ArenaObject* destroyed);
    void OnChildCollisionEnter2D(Collider* collider);

    BOOST_DESCRIBE_CLASS(Ball, (Behaviour), (Life), (),
                         (_velocity, _baseSpriteScale, _size, _spriteRenderer, _pulsationCurve))
};
