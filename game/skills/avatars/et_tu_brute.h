#pragma once
#include "match/skill.h"

// Stabs the rearmost enemy brick of a column for `Value1`, `Value2` times.
class SkillEtTuBrute : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// The senator vanishes in smoke; daggers creep up behind the bricks and strike together.
class EffectEtTuBrute : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> HittedBricks;  // each once
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _stab, _smoke, _wound;
    float animationTime = 1;  // seconds of the figure
    float velocity = 15;      // world units a second

    BOOST_DESCRIBE_CLASS(EffectEtTuBrute, (SkillEffect), (), (),
                         (_stab, _smoke, _wound, animationTime, velocity))
};
