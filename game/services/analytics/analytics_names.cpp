#include "services/analytics/analytics_names.h"
#include <span>
#include "base/log.h"

namespace {
using Row = std::pair<std::string_view, std::string_view>;

constexpr Row actions[] = {
    {"ClaimDailyQuestReward", "claim_daily_quest_reward"},
    {"StartGame", "start_game"},
    {"EndGame", "end_game"},
    {"ClaimFreeChest", "claim_free_chest"},
    {"ClaimBrickChest", "claim_brick_chest"},
    {"ClaimSlotChest", "claim_slot_chest"},
    {"ClaimPVEChest", "claim_pve_chest"},
    {"UpgradeAvatar", "upgrade_avatar"},
    {"UpdatePVEProgress", "update_pve_progress"},
    {"WatchAdRecoverCoins", "watch_ad_recover_coins"},
    {"BuyBalls", "buy_balls"},
    {"BuyItem", "buy_item"},
    {"OpenSlotChestWithHC", "claim_slot_chest"},
    {"UsePowerUp", "use_power_up"},
    {"ClaimOneTimeReward", "claim_reward"},
    {"BuyExtraLife", "refill_life"},
    {"RateUsPopUp", "rate_us_pop_up"},
};

constexpr Row userProperties[] = {
    {"PlayfabId", "playfab_id"},
    {"UserName", "user_name"},
    {"IsTester", "is_tester"},
    {"ABTestGroupName", "ab_test_group"},
    {"AvatarId", "avatar_id"},
    {"AvatarLevel", "avatar_level"},
    {"SoftCurrency", "soft_currency"},
    {"HardCurrency", "hard_currency"},
    {"LifeCurrency", "life_currency"},
    {"TotalGames", "total_games"},
    {"Wins", "wins"},
    {"Losses", "losses"},
    {"Trophies", "trophies"},
};

constexpr Row screens[] = {
    {"UIMainMenuDM", "MainMenu"},
    {"UILeaderboardsMenuDM", "Leaderboards"},
    {"UICommunityMenuDM", "Community"},
    {"UIShopMenuDM", "Shop"},
    {"UIInventoryMenuDM", "Inventory"},
    {"UIArenaSelectMenuDM", "PVPArenaSelect"},
    {"UIMissionSelectMenuDM", "PVEMissionSelect"},
    {"UISearchingForOpponentMenuDM", "PVPMatchmaking"},
    {"UIGameplayPVPMenuDM", "Gameplay"},
    {"UIGameResultsMenuDM", "GameResults"},
};

std::string LookUp(std::span<const Row> table, std::string_view key) {
    for (auto [known, name] : table)
        if (known == key) return std::string(name);
    return "";
}
}  // namespace

std::string AnalyticsNames::OfAction(std::string_view instanceKey) {
    std::string action = LookUp(actions, instanceKey);
    if (!action.empty()) return action;
    LogError("Unable to find mapping for event instance action: ", instanceKey);
    return "unknown";
}

std::string AnalyticsNames::OfUserProperty(AnalyticsUserProperty property) {
    return LookUp(userProperties, Of(property));
}

std::string AnalyticsNames::OfScreen(std::string_view menuDataModelClass) {
    return LookUp(screens, menuDataModelClass);
}
