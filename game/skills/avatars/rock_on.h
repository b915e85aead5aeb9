#pragma once
#include "match/skill.h"

// Turns `Value2` of the user's bricks into shielded ones of the same life. Shooting bricks stay as they are.
class SkillRockOn : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// To a drum roll stones close in over each brick, and burst off its new shield.
class EffectRockOn : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> CreatedBricks, DestroyedBricks;  // in pairs
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _rockAnimation;

    Routine RockAnimation(HeldBrick created, HeldBrick destroyed);

    BOOST_DESCRIBE_CLASS(EffectRockOn, (SkillEffect), (), (), (_rockAnimation))
};
