#pragma once
#include "match/skill.h"
#include "skills/column_effect.h"

// Deals `Value1` to every enemy brick of a column, `Value2` times. A column can be drawn again.
class SkillBabyBaby : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// The microphone sings a note up each column.
class EffectBabyBaby : public ColumnEffect {
public:
    struct DataModel {
        std::vector<std::vector<HeldBrick>> HitColumns;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _explosion;

    void Launch(const std::vector<HeldBrick>& column);

    BOOST_DESCRIBE_CLASS(EffectBabyBaby, (ColumnEffect), (), (), (_explosion))
};
