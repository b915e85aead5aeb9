/*
 * Turns a skill id into a ready skill object. GetSkill finds the record by id, looks up the
 * record's class name in a table of build functions, checks the record, and then builds the skill
 * and sets its level. The type of the record selects the table and the check, so player duels and
 * missions share one path. Each failure is logged and gives null.
 */
#include "skills/skill_factory.h"
#include <algorithm>
#include <boost/describe/enum_from_string.hpp>
#include <map>
#include "base/log.h"
#include "skills/avatars/alleluja.h"
#include "skills/avatars/baby_baby.h"
#include "skills/avatars/dragon_fist.h"
#include "skills/avatars/et_tu_brute.h"
#include "skills/avatars/fake_block.h"
#include "skills/avatars/hasta_la_vista.h"
#include "skills/avatars/its_just_a_scratch.h"
#include "skills/avatars/meditation.h"
#include "skills/avatars/new_bricks_welcome.h"
#include "skills/avatars/pushing_a_border.h"
#include "skills/avatars/rock_on.h"
#include "skills/avatars/rocket_man.h"
#include "skills/avatars/tivanty.h"
#include "skills/avatars/wrecking_ball.h"
#include "skills/missions/boosters.h"
#include "skills/missions/power_ups.h"

namespace {
// Maps a class name, as written in the records, to a plain function that builds that class.
template <class Family, class Record>
using Classes = std::map<std::string, std::unique_ptr<Family> (*)(const Record&, GameplayController*)>;

// The tables name only Rule. Family and Record are deduced from the function pointer type that the
// table expects, so a Rule that doesn't derive from its Family fails to compile.
template <class Rule, class Family, class Record>
std::unique_ptr<Family> Build(const Record& record, GameplayController* controller) {
    // Needs a constructor that takes the record and the controller; the mission skills inherit
    // theirs from SkillPVE.
    return std::make_unique<Rule>(record, controller);
}

// The argument only selects the overload and its value is not read.
const auto& ClassesFor(const SkillDataPVP&) {
    // Built once, at the first call, and shared by all later ones.
    static const Classes<SkillPVP, SkillDataPVP> classes{
        {"SkillAlleluja", Build<SkillAlleluja>},
        {"SkillBabyBaby", Build<SkillBabyBaby>},
        {"SkillDragonFist", Build<SkillDragonFist>},
        {"SkillEtTuBrute", Build<SkillEtTuBrute>},
        {"SkillFakeBlock", Build<SkillFakeBlock>},
        {"SkillHastaLaVista", Build<SkillHastaLaVista>},
        {"SkillItsJustAScratch", Build<SkillItsJustAScratch>},
        {"SkillMeditation", Build<SkillMeditation>},
        {"SkillNewBricksWelcome", Build<SkillNewBricksWelcome>},
        {"SkillPushingABorder", Build<SkillPushingABorder>},
        {"SkillRockOn", Build<SkillRockOn>},
        {"SkillRocketMan", Build<SkillRocketMan>},
        {"SkillTivanty", Build<SkillTivanty>},
        {"SkillWreckingBall", Build<SkillWreckingBall>},
    };
    return classes;
}

const auto& ClassesFor(const SkillDataPVE&) {
    // A new power-up or booster needs an entry here, spelled as in the ClassName of its record, or
    // GetSkill reports the class as not found.
    static const Classes<SkillPVE, SkillDataPVE> classes{
        {"SkillCreateDefenseBricks", Build<SkillCreateDefenseBricks>},
        {"SkillDealDamage", Build<SkillDealDamage>},
        {"SkillDestroyClosestLine", Build<SkillDestroyClosestLine>},
        {"SkillDoubleBalls", Build<SkillDoubleBalls>},
        {"SkillRevertMove", Build<SkillRevertMove>},
        {"SkillStepBack", Build<SkillStepBack>},
        {"BoosterCreateBeams", Build<BoosterCreateBeams>},
        {"BoosterCreateBombs", Build<BoosterCreateBombs>},
        {"BoosterCreateLasers", Build<BoosterCreateLasers>},
    };
    return classes;
}

// Lets GetSkill call the same check for both kinds of record; there is nothing to check for
// missions.
bool IsSound(const SkillDataPVE&) { return true; }

bool IsSound(const SkillDataPVP& record) {
    SkillPVP::SkillType type;
    // Only the success of the conversion counts here; the value in type is dropped. The text must
    // match an enumerator's name exactly.
    if (boost::describe::enum_from_string(record.SkillType.c_str(), type)) return true;
    LogError("Skill ", record.Id, " has the unknown SkillType ", record.SkillType);
    return false;
}
}  // namespace

template <class Record>
auto Skill::Factory<Record>::GetSkill(const std::string& skillId, GameplayController* controller,
                                      int level) const -> std::unique_ptr<Family> {
    // With two records of the same id, the first in the list wins.
    auto record = std::ranges::find(*_skillsList, skillId, &Record::Id);
    if (record == _skillsList->end()) {
        // Lists the known ids before the error, so that a misspelt one can be compared with them.
        for (const Record& known : *_skillsList) LogInfo(known.Id);
        LogError("SkillData for skill ", skillId, " not found");
        return nullptr;
    }
    const auto& classes = ClassesFor(*record);
    auto named = classes.find(record->ClassName);
    if (named == classes.end()) {
        LogError(record->ClassName, " class not found");
        return nullptr;
    }
    // Comes before the build, so no skill is constructed from a record with an unknown type.
    if (!IsSound(*record)) return nullptr;
    std::unique_ptr<Family> skill = named->second(*record, controller);
    // Set after construction, so a skill's constructor can't rely on its level.
    skill->Level = level;
    return skill;
}

// The member template is defined in this source file, so both record types are instantiated here
// for callers elsewhere to link against.
template class Skill::Factory<SkillDataPVP>;
template class Skill::Factory<SkillDataPVE>;
