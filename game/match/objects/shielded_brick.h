#pragma once
#include "match/objects/special_brick.h"

// Its shield, on the face toward the enemy, turns balls away unharmed.
class ShieldedBrick : public SpecialBrick {
public:
    ObjectType objectType() const override { return ObjectType::ShieldedBrick; }
    void OnCreated() override;
    void OnHitByBall(Ball* ball) override;
    void UseSpecial() override { SpecialCompleted(); }

    bool CollideWithShield(Vector2 normal) const;  // the normal of the face that a ball hits

private:
    Ref<Object> _frontShield, _rearShield;  // on the lower and the upper face

    BOOST_DESCRIBE_CLASS(ShieldedBrick, (SpecialBrick), (), (), (_frontShield, _rearShield))
};
