#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "protocol/config/arena_data.h"
#include "protocol/config/object_type.h"

// A chance for one kind of object.
struct RandomizerWeight {
    ObjectType BoardElement = ObjectType::Empty;
    double Weight = 0;  // 0 to 1
};

// A chance for one of several kinds of object.
struct RandomizerWeightExtended {
    std::vector<ObjectType> BoardElements;
    double Weight = 0;  // 0 to 1
};

// A place to duel in, with its stakes and its rules.
class Arena {
public:
    explicit Arena(ArenaData data);
    // As it was when a duel began in it.
    Arena(const Arena& other, const ::Stakes& stakes) : Arena(other) {
        static_cast<::Stakes&>(_arenaData) = stakes;
    }

    const std::string& Id() const { return _arenaData.Id; }
    const std::string& DisplayName() const { return _arenaData.DisplayName; }
    bool IsEnabled() const { return _arenaData.IsEnabled; }
    bool IsVisible() const { return _arenaData.IsVisible; }
    int Tier() const { return _arenaData.Tier; }

    int UnlockAtRating() const { return _arenaData.UnlockAtRating; }
    int TrophiesWon() const { return _arenaData.RatingWon; }
    int TrophiesLost() const { return _arenaData.RatingLost; }
    int MaxTrophies() const { return _arenaData.MaxRating; }
    const ::Stakes& Stakes() const { return _arenaData; }
    int EntryFee() const { return _arenaData.EntryFee; }
    int Prize() const { return _arenaData.Prize; }
    int Recovery() const { return _arenaData.Recovery; }

    // What a row of bricks and a set of bonuses are drawn from. "1|2:50,7:25" in the configuration is a
    // chance of 50 percent for a brick or a half brick, and one of 25 for a plus bonus.
    const std::vector<RandomizerWeightExtended>& BricksWeights() const { return _bricksWeights; }
    const std::vector<RandomizerWeightExtended>& BonusesWeights() const { return _bonusesWeights; }
    float SpecialBrickChance() const { return float(_arenaData.SpecialBrickChance) / 100; }
    int ShieldedBrickWeight() const { return _arenaData.ShieldedBrickWeight; }
    int ShootingBrickWeight() const { return _arenaData.ShootingBrickWeight; }
    int KnightBrickWeight() const { return _arenaData.KnightBrickWeight; }
    int TankBrickWeight() const { return _arenaData.TankBrickWeight; }
    int InitialBrickHealth() const { return _arenaData.InitialBrickHealth; }
    int BrickHealthIncrement() const { return _arenaData.BrickHealthIncrement; }
    int MinimumRoundsCooldown() const { return _arenaData.MinimumRoundsCooldown; }
    int MustToHappen() const { return _arenaData.MustToHappen; }
    int KnightMinimumRoundsCooldown() const { return _arenaData.KnightMinimumRoundsCooldown; }
    int KnightMustToHappen() const { return _arenaData.KnightMustToHappen; }
    int TankMinimumRoundsCooldown() const { return _arenaData.TankMinimumRoundsCooldown; }
    int TankMustToHappen() const { return _arenaData.TankMustToHappen; }

    int AIDifficulty() const { return _arenaData.AIDifficulty; }
    int ShootTime() const { return _arenaData.ShootTime; }
    int SuddenDeathShootTime() const { return _arenaData.SuddenDeathShootTime; }
    int BaseGameplayMaxTurns() const { return _arenaData.BaseGameplayMaxTurns; }
    int SuddenDeathMaxTurns() const { return _arenaData.SuddenDeathMaxTurns; }
    const std::vector<int>& SuddenDeathHealthDrop() const { return _arenaData.SuddenDeathHealthDrop; }
    int SuddenDeathHealthDrop(int turn) const;  // what this turn of the match costs its player
    bool SuddenDeathDeactivateSkills() const { return _arenaData.SuddenDeathDeactivateSkills; }

    // By it players of the same arena find each other.
    const std::string& HashCode() const { return _hashCode; }
    static std::string GetLocKey(std::string_view arenaId);  // of its title
    // Spare from here on: no caller in the game yet.
    std::string DescriptionId() const { return Id() + "_desc"; }
    std::string ToString() const;

private:
    ArenaData _arenaData;
    std::vector<RandomizerWeightExtended> _bricksWeights;
    std::vector<RandomizerWeightExtended> _bonusesWeights;
    std::string _hashCode;
};
