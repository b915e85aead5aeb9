#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <vector>
#include "protocol/config/config_section.h"

// What the player can own or buy. The backend's catalogue names these.
enum class ItemClass { Ball, Avatar, SCPack, HCPack, Bundle, PowerUp, None, Booster = 8 };
BOOST_DESCRIBE_ENUM(ItemClass, Ball, Avatar, SCPack, HCPack, Bundle, PowerUp, None, Booster)

// An avatar. The lists go by the avatar's level, counted from 0.
struct AvatarStat {
    std::string Id;
    int Tier = 0;
    int Rarity = 0;
    bool Droppable = false;  // chests can hold it
    std::string SkillId;
    std::vector<int> BonusBallsPerLevel;
    std::vector<float> LuckPerLevel;
    std::vector<int> HPPerLevel;

    BOOST_DESCRIBE_CLASS(AvatarStat, (),
                         (Id, Tier, Rarity, Droppable, SkillId, BonusBallsPerLevel, LuckPerLevel, HPPerLevel),
                         (), ())
};

struct AvatarStatConfig : ConfigSection {
    std::vector<AvatarStat> AvatarStats;

    BOOST_DESCRIBE_CLASS(AvatarStatConfig, (ConfigSection), (AvatarStats), (), ())
};

struct BallStat {
    std::string Id;
    int Tier = 0;
    int Rarity = 0;
    bool Droppable = false;
    float Size = 0;  // 1 is the usual ball
    float Spinning = 0;
    int BounceCount = 0;        // bricks a ball can hit
    int InitialCount = 0;       // balls of a volley
    float GuidelineLength = 0;  // board units of the aim line behind its first bend

    BOOST_DESCRIBE_CLASS(BallStat, (),
                         (Id, Tier, Rarity, Droppable, Size, Spinning, BounceCount, InitialCount,
                          GuidelineLength),
                         (), ())
};

struct BallStatConfig : ConfigSection {
    std::vector<BallStat> BallStats;

    BOOST_DESCRIBE_CLASS(BallStatConfig, (ConfigSection), (BallStats), (), ())
};

// What it takes to raise an avatar of one tier from each level to the next.
struct RarityUpgradeCost {
    int Id = 0;  // the tier
    std::vector<int> SCUpgradeCostPerLevel;
    std::vector<int> HCUpgradeCostPerLevel;
    std::vector<int> AmountToUpgrade;  // cards; there are as many upgrades as entries

    BOOST_DESCRIBE_CLASS(RarityUpgradeCost, (),
                         (Id, SCUpgradeCostPerLevel, HCUpgradeCostPerLevel, AmountToUpgrade), (), ())
};

struct RarityUpgradeCostConfig : ConfigSection {
    std::vector<RarityUpgradeCost> RarityUpgradeCosts;

    BOOST_DESCRIBE_CLASS(RarityUpgradeCostConfig, (ConfigSection), (RarityUpgradeCosts), (), ())
};

// A chest of one kind and arena tier. A range of contents is written "3:5". Balls and avatars may list
// several entries separated by "/", and an entry may name an item and its number: "Ball_Marble;10".
struct Lootbox {
    struct Entry {
        int Least = 0;
        int Most = 0;
        std::string ItemId;  // empty in a range
    };
    // Of one of the contents below. One that can't be read is none.
    static std::vector<std::optional<Entry>> ParseEntries(const std::string& text);

    std::string Id;
    int Tier = 0;
    int Price = 0;
    std::string Currency;
    int OpeningTimeInSeconds = 0;
    std::string SoftCurrency;
    std::string HardCurrency;
    std::string Balls;
    std::string Avatars;
    std::string PowerUps;

    BOOST_DESCRIBE_CLASS(Lootbox, (),
                         (Id, Tier, Price, Currency, OpeningTimeInSeconds, SoftCurrency, HardCurrency, Balls,
                          Avatars, PowerUps),
                         (), ())
};

struct LootboxesDataConfig : ConfigSection {
    std::vector<Lootbox> Lootboxes;

    BOOST_DESCRIBE_CLASS(LootboxesDataConfig, (ConfigSection), (Lootboxes), (), ())
};

struct PowerUpStat {
    std::string Id;

    BOOST_DESCRIBE_CLASS(PowerUpStat, (), (Id), (), ())
};
