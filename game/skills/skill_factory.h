#pragma once
#include "match/skill.h"
#include "skills/missions/skill_pve.h"

// Builds skills from their records, each by the class that its record names.
template <class Record>
class Skill::Factory {
public:
    using Family = std::conditional_t<std::is_same_v<Record, SkillDataPVP>, SkillPVP, SkillPVE>;

    // The list is shared, not copied.
    explicit Factory(const std::vector<Record>& skillsList) : _skillsList(&skillsList) {}

    // A new one at every call, with an effect of its own. None, with an error, when it can't be built.
    std::unique_ptr<Family> GetSkill(const std::string& skillId, GameplayController* controller,
                                     int level) const;

private:
    const std::vector<Record>* _skillsList;
};
