#include "skills/missions/skill_pve.h"

void SkillPVE::Use() {
    OnUse();
    SkillUsed();
    OnSkillUsed(this);
}

// A booster without an effect never completes: the mission ends their phase by the clock.
void SkillPVE::SkillUsed() {
    if (!IsBooster()) Skill::SkillUsed();
}
