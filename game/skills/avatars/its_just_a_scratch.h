#pragma once
#include "match/skill.h"
#include "skills/column_effect.h"

// Deals `Value1` to every enemy brick of one column, once.
class SkillItsJustAScratch : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// The paw tears down the column several times; its first pass shows the damage.
class EffectItsJustAScratch : public ColumnEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> HitColumn;
        int Attacks = 0;  // passes
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _scratch;

    void DamageColumn(const std::vector<HeldBrick>& column);

    BOOST_DESCRIBE_CLASS(EffectItsJustAScratch, (ColumnEffect), (), (), (_scratch))
};
