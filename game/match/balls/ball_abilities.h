#pragma once
#include <string>
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class Ball;
class Brick;
class Collider;
class LaserEffect;

enum class BallAbilityType { none, horisontal, bomb };
BOOST_DESCRIBE_ENUM(BallAbilityType, none, horisontal, bomb)

// What a ball can do besides bouncing. Stands somewhere in a ball, which finds it by itself.
class BallAbility : public Behaviour {
public:
    BallAbilityType type = BallAbilityType::none;
    std::string Description;

    virtual void OnHitBrick(Brick*) {}

    BOOST_DESCRIBE_CLASS(BallAbility, (Behaviour), (type, Description), (), ())
};

// Ends with a flash.
class BallAbility_Bomb : public BallAbility {
public:
    Ref<LaserEffect> laser;

    void Awake() override;
    void OnDestroy() override;

    BOOST_DESCRIBE_CLASS(BallAbility_Bomb, (BallAbility), (laser), (), ())
};

// Flashes along the row of every brick that it hits.
class BallAbility_Horizontal : public BallAbility {
public:
    void OnHitBrick(Brick* brick) override;

    BOOST_DESCRIBE_CLASS(BallAbility_Horizontal, (BallAbility), (), (), ())
};

class BallAbilityManager : public Behaviour {
    BOOST_DESCRIBE_CLASS(BallAbilityManager, (Behaviour), (), (), ())
};

// Marks a part of a ball that has a collider, and knows the ball.
class BallCollisionListener : public Behaviour {
public:
    Ref<Ball> ball;

    void Awake() override;

    BOOST_DESCRIBE_CLASS(BallCollisionListener, (Behaviour), (ball), (), ())
};

// A trigger area around a ball: bricks that get into it are hit as by the ball itself.
class AbilityDestroy : public Behaviour {
public:
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Ball> _ball;

    void OnTriggerEnter(Collider* area, Collider* other);

    BOOST_DESCRIBE_CLASS(AbilityDestroy, (Behaviour), (), (), (_ball))
};
