#pragma once
#include "skills/missions/skill_pve.h"

// Boosters change the enemy's part of a mission's first board. They never draw the last of several
// candidates.

// Adds `Value1` laser bonuses to rows and columns that hold enemy bricks.
class BoosterCreateLasers : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

protected:
    void OnUse() override;
};

// The bonuses grow out of a flash.
class EffectCreateLasers : public SkillEffect {
public:
    struct DataModel {
        std::vector<Ref<ArenaObject>> arenaObjects;
        Ref<Object> appearance;  // a template, or none
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    float _time = 2;  // seconds

    Routine Appear(DataModel model);

    BOOST_DESCRIBE_CLASS(EffectCreateLasers, (SkillEffect), (), (), (_time))
};

// Turns `Value1` enemy bricks into special ones of the same life.
class BrickBooster : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

protected:
    void OnUse() override;
    virtual ObjectType DrawType() = 0;
};

class BoosterCreateBombs : public BrickBooster {
public:
    using BrickBooster::BrickBooster;

protected:
    ObjectType DrawType() override { return ObjectType::BombBrick; }
};

class BoosterCreateBeams : public BrickBooster {
public:
    using BrickBooster::BrickBooster;

protected:
    ObjectType DrawType() override;
};
