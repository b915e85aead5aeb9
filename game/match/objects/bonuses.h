#pragma once
#include "match/objects/arena_object.h"

// What balls fly through. A bonus serves the side whose turn it is, whoever owns it. Some go with the first
// ball, others act on every ball of the volley.

class PlusBonus : public ArenaObject, public IDestroyable {
public:
    static inline Event<PlusBonus*, Ball*> OnPlusBonusCollected;
    ObjectType objectType() const override { return ObjectType::PlusBonus; }
    void OnHitByBall(Ball* ball) override;  // one more ball

    BOOST_DESCRIBE_CLASS(PlusBonus, (ArenaObject), (), (), ())
};

class HealBonus : public ArenaObject, public IDestroyable {
public:
    static inline Event<HealBonus*, Ball*> OnHealBonusCollected;
    ObjectType objectType() const override { return ObjectType::HealBonus; }
    void OnHitByBall(Ball* ball) override;

    BOOST_DESCRIBE_CLASS(HealBonus, (ArenaObject), (), (), ())
};

class Minus : public ArenaObject, public IDestroyable {
public:
    ObjectType objectType() const override { return ObjectType::Minus; }
    void OnHitByBall(Ball* ball) override;  // the enemy has one ball less

    BOOST_DESCRIBE_CLASS(Minus, (ArenaObject), (), (), ())
};

class Coin : public ArenaObject, public IDestroyable {
public:
    ObjectType objectType() const override { return ObjectType::Coin; }
    void OnHitByBall(Ball* ball) override;

    BOOST_DESCRIBE_CLASS(Coin, (ArenaObject), (), (), ())
};

class Shield : public ArenaObject, public IDestroyable {
public:
    ObjectType objectType() const override { return ObjectType::Shield; }
    void OnHitByBall(Ball* ball) override;  // balls bounce off the own edge for the rest of the turn

    BOOST_DESCRIBE_CLASS(Shield, (ArenaObject), (), (), ())
};

class Skull : public ArenaObject, public IDestroyable {
public:
    ObjectType objectType() const override { return ObjectType::Skull; }
    void OnHitByBall(Ball* ball) override;  // the ball is lost

    BOOST_DESCRIBE_CLASS(Skull, (ArenaObject), (), (), ())
};

// Sends balls on in a new direction, more or less its own up.
class BounceBonus : public ArenaObject {
public:
    ObjectType objectType() const override { return ObjectType::BounceBonus; }
    bool IsOnlyHitFromOutside() const override { return true; }
    void OnCreated() override;
    void OnHitByBall(Ball* ball) override;
    void SetRandomBallDirection(Ball* ball);

private:
    int _facing = 0;  // degrees from up

    BOOST_DESCRIBE_CLASS(BounceBonus, (ArenaObject), (), (), ())
};

// Every ball hits all bricks of its line, shielded or not.
class LineBonus : public ArenaObject {
public:
    void OnHitByBall(Ball* ball) override;
    void DamageAllBricksInLine(Ball* ball);

protected:
    virtual std::vector<GridCell*> Line() const = 0;

    BOOST_DESCRIBE_CLASS(LineBonus, (ArenaObject), (), (), ())
};

class HorizontalBonus : public LineBonus {
public:
    ObjectType objectType() const override { return ObjectType::HorizontalBonus; }

protected:
    std::vector<GridCell*> Line() const override;

    BOOST_DESCRIBE_CLASS(HorizontalBonus, (LineBonus), (), (), ())
};

class VerticalBonus : public LineBonus {
public:
    ObjectType objectType() const override { return ObjectType::VerticalBonus; }

protected:
    std::vector<GridCell*> Line() const override;

    BOOST_DESCRIBE_CLASS(VerticalBonus, (LineBonus), (), (), ())
};

// Only flashes.
class Bomb : public ArenaObject, public IDestroyable {
public:
    ObjectType objectType() const override { return ObjectType::Bomb; }
    void OnHitByBall(Ball* ball) override;

    BOOST_DESCRIBE_CLASS(Bomb, (ArenaObject), (), (), ())
};
