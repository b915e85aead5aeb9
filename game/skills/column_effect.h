#pragma once
#include "match/skill_effect.h"

// An effect whose projectile flies along a column, and shows each brick's hit as it passes.
class ColumnEffect : public SkillEffect {
protected:
    Ref<Object> _projectile;

    // From where the projectile is. It bursts with `impact` at each brick, in the order of the list.
    Routine Sweep(Object* projectile, Vector3 end, std::vector<HeldBrick> column, Object* impact);

    BOOST_DESCRIBE_CLASS(ColumnEffect, (SkillEffect), (), (_projectile), ())
};
