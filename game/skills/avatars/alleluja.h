#pragma once
#include "engine/motion/curve.h"
#include "match/skill.h"

// Mends `Value2` of the user's bricks by `Value1` each, up to their full life.
class SkillAlleluja : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// A ray of light points out each brick, and a dove flies there.
class EffectAlleluja : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> HealedBricks;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _aura, _dove, _mending;
    Curve _animationCurve;  // of a dove's flight
    float _side = 1;        // to which the next dove swerves

    Routine FlyDove(HeldBrick brick);

    BOOST_DESCRIBE_CLASS(EffectAlleluja, (SkillEffect), (), (), (_aura, _dove, _mending, _animationCurve))
};
