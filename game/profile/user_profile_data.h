#pragma once
#include <map>
#include <memory>
#include <optional>
#include "protocol/player/chests.h"
#include "protocol/player/duels.h"
#include "protocol/player/missions.h"
#include "protocol/player/promotion_log.h"
#include "protocol/player/quests.h"
#include "ui/binding/observable_asset.h"

class Arena;
class ArenaSet;

// The records that only the server writes. They are read once; whoever makes a call that changes one books
// the same here.
class UserProfileData : public ObservableScriptableObject {
public:
    std::string CountryCode;
    int LastRecoverAtLost = 0;
    std::optional<::DailyQuest> DailyQuest;
    std::vector<Challenge> Challenges, ChallengesSent;
    std::vector<ShortUserInfo> FriendInvitesSent, FriendInvitesReceived;
    std::vector<std::string> OneTimeRewardsClaimed;
    std::vector<GameLog> GameQueue;  // the oldest first
    std::vector<ArenaProgress> ArenasProgress;
    std::vector<std::shared_ptr<PromotionLog>> PromotionLogs;  // shared with the promotions
    std::optional<::FreeChestData> FreeChestData;
    std::optional<::BrickChestData> BrickChestData;
    std::vector<ChestSlotData> ChestSlotsData;  // change them through the ChestSlotsSystem
    bool IsTester = false;
    ::NotificationsData NotificationsData;
    std::string ABTestGroupName = "default";
    std::optional<LifeCurrencyData> lifeCurrencyData;
    std::vector<PVEChestClaimStatusData> PVEChestClaimStatus;
    std::map<std::string, ::PVEProgressStatus> PVEProgressStatus;  // by level
    bool IsVip = false;                                            // no record sets it

    explicit UserProfileData(std::map<std::string, std::string> records = {});

    void InitializeDefault(const ArenaSet& arenas);  // gives every arena a record
    ArenaProgress* FindArenaProgress(std::string_view arenaId);
    ArenaProgress& ProgressIn(const Arena& arena);  // a new record when it has none
    // Spare from here on: no caller in the game yet.
    void UpdateArenaProgress(const ArenaProgress& progress);

private:
    std::map<std::string, std::string> _records;

    BOOST_DESCRIBE_CLASS(UserProfileData, (ObservableScriptableObject), (CountryCode, ABTestGroupName, IsVip),
                         (), ())
};

struct AchievementData {
    std::string Id;
};

struct UserDailyRewardData {
    std::string NextTime;
    int Day = 0;
    bool Double = false;
};
