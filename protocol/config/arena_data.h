#pragma once
#include <vector>
#include "protocol/config/config_section.h"
#include "protocol/player/stakes.h"

// An arena as the configuration describes it. Rounds are turns of one player.
struct ArenaData : Stakes {
    std::string Id;
    std::string DisplayName;
    bool IsEnabled = false;
    bool IsVisible = false;  // can be chosen
    int Tier = 0;
    std::string LootboxPool;
    int UnlockAtRating = 0;  // trophies
    int RatingWon = 0;
    int RatingLost = 0;
    int MaxRating = 0;
    std::string BricksWeightsData;   // see Arena::BricksWeights
    std::string BonusesWeightsData;  // the same for bonuses
    int SpecialBrickChance = 0;      // percent
    int ShieldedBrickWeight = 0;
    int ShootingBrickWeight = 0;
    int KnightBrickWeight = 0;
    int TankBrickWeight = 0;
    int InitialBrickHealth = 0;
    int BrickHealthIncrement = 0;   // with each wave
    int AIDifficulty = 0;           // angles a bot tries in his head
    int MinimumRoundsCooldown = 0;  // rounds at least between two shooting bricks
    int MustToHappen = 0;           // rounds after which one must come
    int KnightMinimumRoundsCooldown = 0;
    int TankMinimumRoundsCooldown = 0;
    int KnightMustToHappen = 0;
    int TankMustToHappen = 0;
    int ShootTime = 0;  // seconds
    int SuddenDeathShootTime = 0;
    int BaseGameplayMaxTurns = 0;            // sudden death comes after them
    int SuddenDeathMaxTurns = 0;             // a draw comes after them
    std::vector<int> SuddenDeathHealthDrop;  // by wave of sudden death; the last one serves all later waves
    bool SuddenDeathDeactivateSkills = false;

    BOOST_DESCRIBE_CLASS(ArenaData, (Stakes),
                         (Id, DisplayName, IsEnabled, IsVisible, Tier, LootboxPool, UnlockAtRating, RatingWon,
                          RatingLost, MaxRating, BricksWeightsData, BonusesWeightsData, SpecialBrickChance,
                          ShieldedBrickWeight, ShootingBrickWeight, KnightBrickWeight, TankBrickWeight,
                          InitialBrickHealth, BrickHealthIncrement, AIDifficulty, MinimumRoundsCooldown,
                          MustToHappen, KnightMinimumRoundsCooldown, TankMinimumRoundsCooldown,
                          KnightMustToHappen, TankMustToHappen, ShootTime, SuddenDeathShootTime,
                          BaseGameplayMaxTurns, SuddenDeathMaxTurns, SuddenDeathHealthDrop,
                          SuddenDeathDeactivateSkills),
                         (), ())
};

struct ArenaConfigs : ConfigSection {
    std::vector<::ArenaData> ArenaData;

    BOOST_DESCRIBE_CLASS(ArenaConfigs, (ConfigSection), (ArenaData), (), ())
};
