#pragma once
#include <vector>
#include "protocol/config/config_section.h"

// General tunables. A member the section leaves out keeps the value it has here.
struct GameConfig : ConfigSection {
    std::vector<int> BallPackBundlesAtShop{1};  // packs offered together
    int BallPackSize = 5;                       // balls in one pack
    int VideoAdReward = 0;
    int FBLoginReward = 5;
    int FBLoginForceOpenCount = 7;
    int FBAfterWinningStreak = 4;
    float MMTime = 10;  // seconds to wait for an opponent before a bot takes the seat
    float MMLevelTime = 6;
    float MMExtraTime = 10;  // seconds a challenge waits longer than that
    int MaxPopups = 10;
    float PopupTime = 1;  // seconds a challenge stays open
    float OnlinePushIntervalH = 24;
    int NotificationTurnOnAttempts = 5;
    int InterstitialsMinLev = 2;
    int InterstitialsEveryGames = 1;
    int RateUsAfterVictories = 5;
    int RateUsAfterDays = 5;
    float InvitationTimeout = 180;
    bool Regions = false;
    bool SeparatePlatforms = false;
    int RecoverCoinsEveryGame = 0;
    int BallsToGetForAd = 5;
    int PVPTurnTime = 0;
    std::vector<int> PVERewards{50, 50, 50};  // coins for each star of a mission
    int TutorialInitialBrickHealth = 20;
    int NotificationsDailyTotalLimit = 4;
    int NotificationsDailyIdleLimit = 2;
    int NotificationsBlockStartTime = 23;  // hour
    int NotificationsBlockEndTime = 7;     // hour
    std::string DefaultAvatarId;
    std::string DefaultBallId;
    int LifeCurrencyReffillRateSeconds = 1800;
    int LifeCurrencyLimit = 5;
    int LifeCurrencyHCCost = 5;
    std::vector<int> ReviveCost{1};  // bucks by revives already used; the last entry serves every later one
    int AdditionalShotsAfterRevive = 2;
    float GoldenAimLength = 0;  // board units added to the aim line
    int MaxBreakCount = 0;      // times the aim line bends
    int AdAfterPVEGames = 5;
    int MatchMakingSession = 86400;  // seconds

    BOOST_DESCRIBE_CLASS(
        GameConfig, (ConfigSection),
        (BallPackBundlesAtShop, BallPackSize, VideoAdReward, FBLoginReward, FBLoginForceOpenCount,
         FBAfterWinningStreak, MMTime, MMLevelTime, MMExtraTime, MaxPopups, PopupTime, OnlinePushIntervalH,
         NotificationTurnOnAttempts, InterstitialsMinLev, InterstitialsEveryGames, RateUsAfterVictories,
         RateUsAfterDays, InvitationTimeout, Regions, SeparatePlatforms, RecoverCoinsEveryGame,
         BallsToGetForAd, PVPTurnTime, PVERewards, TutorialInitialBrickHealth, NotificationsDailyTotalLimit,
         NotificationsDailyIdleLimit, NotificationsBlockStartTime, NotificationsBlockEndTime, DefaultAvatarId,
         DefaultBallId, LifeCurrencyReffillRateSeconds, LifeCurrencyLimit, LifeCurrencyHCCost, ReviveCost,
         AdditionalShotsAfterRevive, GoldenAimLength, MaxBreakCount, AdAfterPVEGames, MatchMakingSession),
        (), ())
};

// Settings of the chests that every player has.
struct LootboxConfig : ConfigSection {
    int FreeChestMaxCapacity = 2;
    std::string FreeChestId = "Chest_Bronze";
    int BrickChestTarget = 1000;  // bricks to destroy
    std::string BrickChestId = "Chest_Silver";
    int ChestSlotCount = 4;
    std::string HCUnlockPerMinutePrice = "10:10";  // minutes:bucks, rising, separated by commas
    std::vector<std::string> LootboxesInShop{"Chest_Gold", "Chest_Platinum", "Chest_Diamond"};

    BOOST_DESCRIBE_CLASS(LootboxConfig, (ConfigSection),
                         (FreeChestMaxCapacity, FreeChestId, BrickChestTarget, BrickChestId, ChestSlotCount,
                          HCUnlockPerMinutePrice, LootboxesInShop),
                         (), ())
};
