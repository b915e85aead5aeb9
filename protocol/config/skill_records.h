#pragma once
#include <vector>
#include "protocol/config/config_section.h"

// A skill and its values. `ClassName` names the rule that carries it out.
struct SkillData {
    std::string Key;
    std::string Id;
    std::string ClassName;
    std::vector<int> Value1;
    std::vector<int> Value2;
    std::vector<int> Value3;

    BOOST_DESCRIBE_CLASS(SkillData, (), (Key, Id, ClassName, Value1, Value2, Value3), (), ())
};

// An avatar's skill in a duel. The value lists go by the avatar's level.
struct SkillDataPVP : SkillData {
    int DamageRequired = 0;  // damage to deal before the skill is ready
    std::string Strategy;    // when a bot uses it
    int StrategyValue = 0;   // percent
    std::string DisplayName;
    std::string Description;
    std::string SkillType;  // AffectOnEnemyBricks, EffectOnPlayerBricks or AffectOnAvatar

    BOOST_DESCRIBE_CLASS(SkillDataPVP, (SkillData),
                         (DamageRequired, Strategy, StrategyValue, DisplayName, Description, SkillType), (),
                         ())
};

// A power-up of a mission, or a booster taken into it. Only the first entry of each value list counts.
struct SkillDataPVE : SkillData {
    bool OncePerTurn = false;
    bool UsableAfterShoot = false;
    bool IsBooster = false;

    BOOST_DESCRIBE_CLASS(SkillDataPVE, (SkillData), (OncePerTurn, UsableAfterShoot, IsBooster), (), ())
};

struct SkillPVPConfig : ConfigSection {
    std::vector<SkillDataPVP> SkillsPVP;

    BOOST_DESCRIBE_CLASS(SkillPVPConfig, (ConfigSection), (SkillsPVP), (), ())
};

struct SkillPVEConfig : ConfigSection {
    std::vector<SkillDataPVE> SkillsPVE;

    BOOST_DESCRIBE_CLASS(SkillPVEConfig, (ConfigSection), (SkillsPVE), (), ())
};
