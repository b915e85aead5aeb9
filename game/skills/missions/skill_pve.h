#pragma once
#include "match/skill.h"

// A power-up of a mission, or a booster that is taken into it. It has no levels, and its enemy is at the top.
class SkillPVE : public Skill {
public:
    static inline Event<SkillPVE*> OnSkillUsed;

    SkillPVE(const SkillDataPVE& data, GameplayController* controller)
        : Skill(data, controller), _data(data) {}

    const SkillData& Data() const override { return _data; }
    bool UsableAfterShoot() const { return _data.UsableAfterShoot; }
    bool IsBooster() const { return _data.IsBooster; }
    PlayerType EnemyPlayerType() const override { return PlayerType::Top; }

    void Use() override;
    // Spare from here on: no caller in the game yet.
    bool UsableOncePerTurn() const { return _data.OncePerTurn; }

protected:
    int ValueOf(const std::vector<int>& values) const override { return values.empty() ? 0 : values.front(); }
    void SkillUsed() override;

private:
    SkillDataPVE _data;
};
