/*
 * Turns the player's records, which arrive as text by key, into typed fields, and keeps his
 * progress in each arena. The constructor reads everything once; a missing record leaves its field
 * at the default. Afterwards the arena methods look up, add or overwrite entries in ArenasProgress
 * by the arena's id.
 */
#include "profile/user_profile_data.h"
#include <strings.h>
#include "base/date_conversions.h"
#include "base/json.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "protocol/player/record_keys.h"

// The map is moved into the member first, so the body has to read _records: the parameter no
// longer holds the records.
UserProfileData::UserProfileData(std::map<std::string, std::string> records) : _records(std::move(records)) {
    auto text = [&](const char* key, const std::string& absent) {
        auto record = _records.find(key);
        return record == _records.end() ? absent : record->second;
    };
    // An unreadable record only logs a warning, so one bad entry doesn't stop the rest from
    // loading.
    auto read = [&](const char* key, auto& field) {
        auto record = _records.find(key);
        std::string error;
        if (record != _records.end() && !FromJson(record->second, field, &error))
            LogWarning("The player's record ", key, " can't be read: ", error);
    };
    CountryCode = text(PlayerDataType::CountryCode, "");
    LastRecoverAtLost = DataConverters::ToInt(text(PlayerDataType::LastRecoverAtLost, "0"));
    read(PlayerDataType::DailyQuest, DailyQuest);
    read(PlayerDataType::Challenges, Challenges);
    read(PlayerDataType::ChallengesSent, ChallengesSent);
    read(PlayerDataType::FriendInvitesSent, FriendInvitesSent);
    read(PlayerDataType::FriendInvitesReceived, FriendInvitesReceived);
    read(PlayerDataType::OneTimeRewardsClaimed, OneTimeRewardsClaimed);
    read(PlayerDataType::GameQueue, GameQueue);
    read(PlayerDataType::ArenasProgress, ArenasProgress);
    read(PlayerDataType::PromotionLogs, PromotionLogs);
    // A JSON list may hold null entries; they are dropped here so that later readers needn't check
    // for them.
    std::erase(PromotionLogs, nullptr);
    read(PlayerDataType::FreeChestData, FreeChestData);
    read(PlayerDataType::BrickChestData, BrickChestData);
    read(PlayerDataType::ChestSlotsData, ChestSlotsData);
    // Case doesn't matter, so "true" and "True" both count; an absent record becomes an empty text
    // and means no.
    IsTester = strcasecmp(text(PlayerDataType::IsTester, "").c_str(), "True") == 0;
    read(PlayerDataType::NotificationsData, NotificationsData);
    // The field's own value serves as the fallback, so an absent record leaves it unchanged.
    ABTestGroupName = text(PlayerDataType::ABTestGroupName, ABTestGroupName);
    read(PlayerDataType::LifeCurrencyData, lifeCurrencyData);
    read(PlayerDataType::PVEChestClaimStatus, PVEChestClaimStatus);
    read(PlayerDataType::PVEProgressStatus, PVEProgressStatus);
}

void UserProfileData::InitializeDefault(const ArenaSet& arenas) {
    LogInfo("[Initialize User Profile Default] Started initialize ... ");
    // Called for its side effect: an arena without an entry gets one, and existing progress stays
    // as it is.
    for (const ArenaPointer& arena : arenas.Items) ProgressIn(*arena);
}

ArenaProgress* UserProfileData::FindArenaProgress(std::string_view arenaId) {
    auto at = std::ranges::find(ArenasProgress, arenaId, &ArenaProgress::Id);
    return at == ArenasProgress.end() ? nullptr : &*at;
}

ArenaProgress& UserProfileData::ProgressIn(const Arena& arena) {
    if (ArenaProgress* progress = FindArenaProgress(arena.Id())) return *progress;
    // A new entry starts with its flag true only for an arena that unlocks at rating 0; one that
    // unlocks at 500 starts with false.
    return ArenasProgress.emplace_back(ArenaProgress{arena.Id(), arena.UnlockAtRating() == 0});
}

void UserProfileData::UpdateArenaProgress(const ArenaProgress& progress) {
    // Progress for an arena that has no entry yet is dropped silently; only ProgressIn adds
    // entries.
    if (ArenaProgress* stored = FindArenaProgress(progress.Id)) *stored = progress;
}

REGISTER(UserProfileData);
