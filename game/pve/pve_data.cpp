/*
 * Holds the campaign's level list and the player's stars and chest claims, and answers questions
 * about them. OnEnable reads the list from JSON; PVEDataManager hands over the profile's progress
 * when the profile signals that it is initialized. Levels are numbered from 1 but their progress
 * is stored by id, so StarsEarned turns a number into an id first.
 */
#include "pve/pve_data.h"
#include <algorithm>
#include "base/file.h"
#include "base/json.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/app/app.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"

void PVEData::OnEnable() {
    std::string path = App::ContentFolder() + "/data/Levels.json", error;
    if (!FromJson(ReadFile(path), listOfLevels, &error)) LogError(path, ": ", error);
}

void PVEData::Initialize(std::vector<PVEChestClaimStatusData> chestProgress, Campaign::Progress pveProgress) {
    LevelProgress = std::move(pveProgress);
    PVEChestClaimStatus = std::move(chestProgress);
    if (!PVEChestClaimStatus.empty()) return;
    for (const PVEChest& chest : _initData->PvEChestRewards.PvEChestRewards)
        PVEChestClaimStatus.push_back({chest.ChestId, false});
}

void PVEData::UpdateLevel(const std::string& levelID, int stars) {
    if (levelID.empty()) return;
    // Fires before the stars are stored, so a listener that asks StarsEarned still gets the old
    // amount.
    if (stars > 0) onMissionSucceeded();
    LevelProgress[levelID].StarAmount = stars;
}

MissionLevel PVEData::Level(int level) const {
    level = std::max(level, 1);
    return level <= LevelsCount() ? listOfLevels[size_t(level - 1)] : MissionLevel{};
}

bool PVEData::LevelUnlocked(int level) const {
    return Campaign::LevelUnlocked(listOfLevels, LevelProgress, std::max(level, 1));
}

int PVEData::GetLevelNumberByLevelID(std::string_view levelID) const {
    auto level = std::ranges::find(listOfLevels, levelID, &MissionLevel::Id);
    return level == listOfLevels.end() ? 0 : int(level - listOfLevels.begin()) + 1;
}

int PVEData::FindLatestMission() const {
    // A gap counts: with 3, 0 and 2 stars on the first three levels the answer is 2.
    for (int level = 1; level <= LevelsCount(); ++level)
        if (StarsEarned(level) == 0) return level;
    return -1;
}

int PVEData::StarCount() const {
    int stars = 0;
    for (const auto& [id, progress] : LevelProgress) stars += progress.StarAmount;
    return stars;
}

int PVEData::StarsEarned(int level) const {
    // Checked here because Level would turn 0 into the first level and so report its stars.
    if (level < 1 || level > LevelsCount()) return 0;
    auto progress = LevelProgress.find(GetLevelIdByLevel(level));
    return progress == LevelProgress.end() ? 0 : progress->second.StarAmount;
}

// The place in the claim list, counted from 0: claims of true, true, false give 2.
int PVEData::GetEarliestUnclaimedPVEChestIndex() const {
    auto chest = std::ranges::find(PVEChestClaimStatus, false, &PVEChestClaimStatusData::isClaimed);
    return chest == PVEChestClaimStatus.end() ? -1 : int(chest - PVEChestClaimStatus.begin());
}

int PVEData::LevelReward(int, int stars, int previousStars) const {
    return Campaign::LevelReward(_initData->GameConfigs.PVERewards, stars, previousStars);
}

void PVEDataManager::Init() {
    _userProfile->onUserInitialized.Add(this, [this](UserProfile* profile) {
        // Passed by value, so later changes here leave the profile's own lists alone.
        _pveData->Initialize(profile->Data->PVEChestClaimStatus, profile->Data->PVEProgressStatus);
    });
    _isInit = true;
}

void PVEDataManager::DeInit() { _userProfile->onUserInitialized.RemoveAll(this); }

REGISTER(PVEData);
REGISTER(PVEDataManager);
