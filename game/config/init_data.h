#pragma once
#include <memory>
#include "core/events/init_event.h"
#include "engine/scenes/asset.h"
#include "protocol/config/arena_data.h"
#include "protocol/config/game_config.h"
#include "protocol/config/item_records.h"
#include "protocol/config/match_records.h"
#include "protocol/config/message_records.h"
#include "protocol/config/reward_records.h"
#include "protocol/config/skill_records.h"

// The game's configuration. Every member but the event is a section, known to the backend by the member's
// name.
class InitData : public Asset {
public:
    // Currencies.
    static constexpr const char* SoftCurrency = "SC";  // coins
    static constexpr const char* HardCurrency = "HC";  // bucks
    static constexpr const char* LifeCurrency = "LC";
    static constexpr const char* NotAvailable = "NA";  // can't be bought

    InitEvent<InitData*> onInitialized;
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
    MatchmakingConfig MatchMaking;
    std::vector<std::shared_ptr<PromotionRecord>> Promotions;
    OneTimeRewardConfig OneTimeRewards;
    WelcomeMessage welcomeMessage;
    std::vector<PowerUpStat> PowerUpStats;

    static std::string StoreURL();  // the game's page in the store; empty when the build has none

    std::vector<SkillDataPVE> Boosters() const;
    std::vector<SkillDataPVE> Powerups() const;
    // The first that fits, or none. They hold until the section is read anew.
    const Lootbox* GetLootbox(std::string_view id, int tier) const;
    const PVEChest* GetPVEChestRewardByID(std::string_view chestID) const;

    // Replaces a section as a whole. One that can't be read stays as it was, but for the promotions; an
    // unknown key is passed over.
    bool ReadSection(std::string_view key, std::string_view text, std::string& error);
    void OnEnable() override;  // reads the sections that came with the game, content/data

private:
    bool ReadPromotions(std::string_view text, std::string& error);

    BOOST_DESCRIBE_CLASS(InitData, (Asset),
                         (GameConfigs, LootboxConfigs, ArenaConfig, BallStats, AvatarStats,
                          LeaderboardRewards, RarityUpgradeCosts, Lootboxes, SkillsPVP, SkillsPVE,
                          Notifications, PVPFormations, PvEChestRewards, MatchMaking, Promotions,
                          OneTimeRewards, welcomeMessage, PowerUpStats),
                         (), ())
};
