#pragma once
#include "match/states/create_wave.h"
#include "skills/missions/skill_pve.h"

// What two power-ups ask of the mission: its controller implements this.
class IMissionMoves {
public:
    virtual ~IMissionMoves() = default;
    virtual void LoadSnapshot() = 0;    // of the turn's beginning
    virtual float SkillStepBack() = 0;  // moves the enemy one row back; seconds that this takes
};

// Takes `Value1` percent of the life of every enemy brick, rounded up.
class SkillDealDamage : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

protected:
    void OnUse() override;
};

// Destroys the nearest enemy row.
class SkillDestroyClosestLine : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

protected:
    void OnUse() override;
};

// Doubles the next volley, but not twice.
class SkillDoubleBalls : public SkillPVE {
public:
    using SkillPVE::SkillPVE;
    bool Usable() const override;

protected:
    void OnUse() override;
};

// Builds a wall of `Value1` bricks on the player's edge, from the side that is far from his ball.
class SkillCreateDefenseBricks : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

protected:
    void OnUse() override;
};

// Takes the last shot back.
class SkillRevertMove : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

protected:
    void OnUse() override;
};

// Moves the enemy one row back.
class SkillStepBack : public SkillPVE {
public:
    using SkillPVE::SkillPVE;

    static inline bool& Used = GameplayStateCreateWave::skipsNextWave;

protected:
    void OnUse() override;
    void SkillUsed() override {}  // when the bricks have moved
};
