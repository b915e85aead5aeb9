#pragma once
#include "match/skill.h"

// Deals `Value1` to the enemy bricks in a square of `Value2` cells across, around a drawn one.
class SkillRocketMan : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// The mail plane crosses the board, and a parcel comes down.
class EffectRocketMan : public SkillEffect {
public:
    struct DataModel {
        HeldBrick TargetBrick;
        std::vector<HeldBrick> HittedBricks;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _planeShadow, _mark, _nuke, _nukeParticles;

    BOOST_DESCRIBE_CLASS(EffectRocketMan, (SkillEffect), (), (), (_planeShadow, _mark, _nuke, _nukeParticles))
};
