#pragma once
#include "engine/draw/particles.h"
#include "engine/motion/pool.h"
#include "engine/ui/text.h"

class Ball;
class Brick;
class PlusBonus;

// What flies off when a ball hits a brick, when one breaks, and when a bonus is collected.
class EffectsController : public Behaviour {
public:
    void Awake() override;
    void Burst(Vector2 at, bool isAlly);  // shards, in the colour of this device's player or of the other

private:
    Ref<ParticleSystem> _brickHitParticle;
    Ref<Object> _allyBrickBreak, _enemyBrickBreak;  // templates; of this device's player, and of the other
    Ref<Object> _ballPlus1, _lostHealth;            // templates
    struct {
        Ref<Object> label;
        int health = 0;
        Vector2 first, last;  // where it was struck
    } _latestLoss;

    void OnBrickHit(Brick* brick, Ball* ball, bool hitByOwner);
    void OnBrickDestroyed(Brick* brick);
    void OnBrickArrived(Brick* brick, int lostHealth);
    void ShowLoss(Vector2 at, int health);
    void OnPlusBonusCollected(PlusBonus* bonus, Ball* ball);

    BOOST_DESCRIBE_CLASS(EffectsController, (Behaviour), (), (),
                         (_brickHitParticle, _allyBrickBreak, _enemyBrickBreak, _ballPlus1, _lostHealth))
};

// A text that rises from what was collected, and fades.
class Plus1Base : public Behaviour, public IPooled {
public:
    float destroyTime = 1;        // seconds
    float fadeVelocity = 2;       // share of what is left of it, a second
    float moveUpVelocity = 0.5f;  // board units a second
    Ref<Text> textMesh;

    void Awake() override { _startingColor = textMesh->GetColor(); }
    void OnTaken() override;
    void Update() override;

private:
    Color _startingColor;

    BOOST_DESCRIBE_CLASS(Plus1Base, (Behaviour), (destroyTime, fadeVelocity, moveUpVelocity, textMesh), (),
                         ())
};

class CoinPlus1 : public Plus1Base {
    BOOST_DESCRIBE_CLASS(CoinPlus1, (Plus1Base), (), (), ())
};

class BallPlus1 : public Plus1Base {
    BOOST_DESCRIBE_CLASS(BallPlus1, (Plus1Base), (), (), ())
};
