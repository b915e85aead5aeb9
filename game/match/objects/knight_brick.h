#pragma once
#include "match/objects/special_brick.h"

// Jumps two rows ahead, over whatever stands between, and fights or absorbs the brick that it lands on. On
// the enemy's edge it strikes the enemy with all its life.
class KnightBrick : public SpecialBrick {
public:
    static constexpr int jumpLength = 2;  // rows

    ObjectType objectType() const override { return ObjectType::KnightBrick; }
    void Awake() override;
    void OnCreated() override;
    bool CanMove() override { return false; }
    bool CanAttack() override { return false; }
    void UseSpecial() override;

private:
    Ref<Object> _shadow, _knightBlue, _knightRed;
    Vector3 _shadowPlace;  // at rest
    Ref<Brick> _met;       // in its last jump
    int _healthTaken = 0;  // from the enemy's player, by a jump that is not over yet

    void OnSpecialBrokenOff() override;
    void Rest();
    void Land();

    BOOST_DESCRIBE_CLASS(KnightBrick, (SpecialBrick), (), (), (_shadow, _knightBlue, _knightRed))
};
