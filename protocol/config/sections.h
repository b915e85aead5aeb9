/*
 * Gathers the configuration into one struct whose members are the sections, so that a single
 * object can be handed to code such as MatchFault. The description at the end gives the member
 * names to generic code, which makes each name part of the data format: renaming a member changes
 * which section it stands for.
 */
#pragma once
#include <vector>
#include "protocol/config/arena_data.h"
#include "protocol/config/game_config.h"
#include "protocol/config/item_records.h"
#include "protocol/config/match_records.h"
#include "protocol/config/message_records.h"
#include "protocol/config/reward_records.h"
#include "protocol/config/skill_records.h"

// The sections of the configuration, which the game fetches by these names. Each lies in the file of its name
// in content/data.
struct Sections {
    GameConfig GameConfigs;
    LootboxConfig LootboxConfigs;
    ArenaConfigs ArenaConfig;
    BallStatConfig BallStats;
    AvatarStatConfig AvatarStats;
    LeaderboardRewardConfig LeaderboardRewards;
    RarityUpgradeCostConfig RarityUpgradeCosts;
    LootboxesDataConfig Lootboxes;
    SkillPVPConfig SkillsPVP;
    SkillPVEConfig SkillsPVE;
    NotificationConfig Notifications;
    PVPFormationConfig PVPFormations;
    PVEChestRewardConfig PvEChestRewards;
    // This one, like welcomeMessage, has no ConfigSection as its base, so code that goes through
    // all sections can't count on that base.
    MatchmakingConfig MatchMaking;
    // A bare list, as PowerUpStats is: the section itself is the array, with no record around it.
    std::vector<PromotionRecord> Promotions;
    OneTimeRewardConfig OneTimeRewards;
    WelcomeMessage welcomeMessage;
    std::vector<PowerUpStat> PowerUpStats;

    // A new section must be added here too. Left out, it still compiles, but code that goes by the
    // description passes over it and the member keeps its defaults.
    BOOST_DESCRIBE_CLASS(Sections, (),
                         (GameConfigs, LootboxConfigs, ArenaConfig, BallStats, AvatarStats,
                          LeaderboardRewards, RarityUpgradeCosts, Lootboxes, SkillsPVP, SkillsPVE,
                          Notifications, PVPFormations, PvEChestRewards, MatchMaking, Promotions,
                          OneTimeRewards, welcomeMessage, PowerUpStats),
                         (), ())
};
