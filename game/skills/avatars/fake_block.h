#pragma once
#include "engine/motion/curve.h"
#include "match/skill.h"

// Hits the enemy's strongest brick for `Value1` until it breaks, `Value2` times at most.
class SkillFakeBlock : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

    bool Usable() const override { return !EnemyBricks().empty(); }

protected:
    void OnUse() override;
};

// A starling for each hit swoops down on the brick.
class EffectFakeBlock : public SkillEffect {
public:
    struct DataModel {
        HeldBrick Target;
        int Attacks = 0;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _mark, _takeOff, _bird, _explosion;
    Curve _animationCurve;  // of a bird's flight
    float _side = 1;        // to which the next bird swerves

    Routine MoveBird(HeldBrick target);

    BOOST_DESCRIBE_CLASS(EffectFakeBlock, (SkillEffect), (), (),
                         (_mark, _takeOff, _bird, _explosion, _animationCurve))
};
