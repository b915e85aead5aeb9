#pragma once
#include "match/skill.h"

// Deals `Value1` to each of the enemy's `Value2` strongest bricks.
class SkillDragonFist : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

    bool Usable() const override { return !EnemyBricks().empty(); }

protected:
    void OnUse() override;
};

// A burning fist flies from brick to brick, and home again.
class EffectDragonFist : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> HittedBricks;  // the strongest first
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _explosion;
    float velocity = 10;  // world units a second

    Routine PunchTo(Vector3 place);

    BOOST_DESCRIBE_CLASS(EffectDragonFist, (SkillEffect), (), (), (_explosion, velocity))
};
