#pragma once
#include "match/skill.h"

// Gives the user `Value1` health back.
class SkillMeditation : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// The ostrich takes a breath on her lotus in the middle of the board, and brings it home.
class EffectMeditation : public SkillEffect {
public:
    struct DataModel {};
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _healing;

    BOOST_DESCRIBE_CLASS(EffectMeditation, (SkillEffect), (), (), (_healing))
};
