#pragma once
#include "match/objects/special_brick.h"

// Balls bounce off it without any effect. It lasts until the bricks of a mission advance.
class DefenseBrick : public SpecialBrick {
public:
    ObjectType objectType() const override { return ObjectType::DefenseBrick; }
    bool IsPaintedByLife() const override { return false; }
    void OnCreated() override;
    void OnHitByBall(Ball*) override {}

protected:
    void BeforeDestroy() override;

    BOOST_DESCRIBE_CLASS(DefenseBrick, (SpecialBrick), (), (), ())
};
