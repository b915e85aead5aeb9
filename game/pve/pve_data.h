#pragma once
#include "base/event.h"
#include "core/singleton.h"
#include "engine/scenes/asset.h"
#include "protocol/config/campaign.h"

class InitData;
class UserProfile;

// The missions in their order, numbered from 1, and how far the player has come. The backend keeps his
// progress: what changes here lasts until the profile is loaded again.
class PVEData : public Asset {
public:
    static inline Event<> onMissionSucceeded;

    std::vector<MissionLevel> listOfLevels;  // content/data/Levels.json
    Campaign::Progress LevelProgress;
    std::vector<PVEChestClaimStatusData> PVEChestClaimStatus;
    int SelectedLevel = 0;  // for the next mission

    // Without claims, every chest of the configuration is unclaimed.
    void Initialize(std::vector<PVEChestClaimStatusData> chestProgress, Campaign::Progress pveProgress);
    void UpdateLevel(const std::string& levelID, int stars);  // also to fewer stars
    void UpdateClaimList(std::vector<PVEChestClaimStatusData> claims) {
        PVEChestClaimStatus = std::move(claims);
    }

    // A level beyond the list is locked and easy, and has the empty id. One below 1 is the first.
    int LevelsCount() const { return int(listOfLevels.size()); }
    bool LevelUnlocked(int level) const;
    std::string GetLevelIdByLevel(int level) const { return Level(level).Id; }
    LevelDifficutly GetDifficultyForLevel(int level) const { return Level(level).Difficulty; }
    int GetLevelNumberByLevelID(std::string_view levelID) const;  // 0 for an unknown one
    int FindLatestMission() const;                                // the first without a star, or -1

    int StarCount() const;  // also of levels that the list has no more
    int StarsEarned(int level) const;
    int TotalStarsAvailable() const { return LevelsCount() * Campaign::mostStars; }
    int GetEarliestUnclaimedPVEChestIndex() const;  // or -1

    // Coins. They are the same for every level.
    int LevelReward(int level, int stars = Campaign::mostStars, int previousStars = 0) const;

    void OnEnable() override;
    // Spare from here on: no caller in the game yet.
    int LevelRewardMax(int level) const { return LevelReward(level); }
    int LevelRewardAvailable(int level) const {
        return LevelReward(level, Campaign::mostStars, StarsEarned(level));
    }

private:
    Ref<InitData> _initData;

    MissionLevel Level(int level) const;

    BOOST_DESCRIBE_CLASS(PVEData, (Asset), (), (), (_initData))
};

// Hands the player's progress to the missions' data, once his profile has loaded.
class PVEDataManager : public Behaviour, public IInitializable {
public:
    bool IsInit() const override { return _isInit; }  // at once: the start waits for the profile itself
    void Init() override;
    void DeInit() override;

private:
    Ref<UserProfile> _userProfile;
    Ref<PVEData> _pveData;
    bool _isInit = false;

    BOOST_DESCRIBE_CLASS(PVEDataManager, (Behaviour), (), (), (_userProfile, _pveData))
};
