#pragma once
#include <boost/describe/enum.hpp>
#include <vector>
#include "protocol/config/config_section.h"

// One band of a leaderboard's rewards.
struct RewardCategories {
    int MinPosition = 0;
    int MaxPosition = 0;
    std::string Positions;  // as written, "4-10"
    std::string Currency;
    int Value = 0;

    // Spare from here on: no caller in the game yet.
    std::string DisplayString() const;
    std::string DisplayCurrency() const;  // the icon for texts, empty for an unknown currency
};

struct LeaderboardReward {
    enum class LType { Friends, Global };
    BOOST_DESCRIBE_NESTED_ENUM(LType, Friends, Global)

    LType Type = LType::Friends;
    std::string Rewards;  // "1:HC:500,2-10:SC:1000"

    // Spare from here on: no caller in the game yet.
    // Empty, with a line in the log, when a band is malformed.
    std::vector<RewardCategories> ParseCategories() const;

    BOOST_DESCRIBE_CLASS(LeaderboardReward, (), (Type, Rewards), (), ())
};

struct LeaderboardRewardConfig : ConfigSection {
    std::vector<LeaderboardReward> LeaderboardRewards;

    BOOST_DESCRIBE_CLASS(LeaderboardRewardConfig, (ConfigSection), (LeaderboardRewards), (), ())
};

// A reward that a player gets once.
struct ShortRewardInfo {
    std::string Id;
    int SC = 0;
    int HC = 0;
    std::vector<std::string> Items;

    BOOST_DESCRIBE_CLASS(ShortRewardInfo, (), (Id, SC, HC, Items), (), ())
};

struct OneTimeRewardConfig : ConfigSection {
    std::vector<ShortRewardInfo> OneTimeRewards;

    BOOST_DESCRIBE_CLASS(OneTimeRewardConfig, (ConfigSection), (OneTimeRewards), (), ())
};

namespace OneTimeRewardIds {
inline constexpr const char* FbReward = "FBReward";  // for connecting the social network
}

// A chest of the campaign, given for stars.
struct PVEChest {
    std::string ChestId;
    int StarAmount = 0;  // stars in all
    std::string LootBoxID;
    int LootBoxTier = 0;

    BOOST_DESCRIBE_CLASS(PVEChest, (), (ChestId, StarAmount, LootBoxID, LootBoxTier), (), ())
};

struct PVEChestRewardConfig : ConfigSection {
    std::vector<PVEChest> PvEChestRewards;

    BOOST_DESCRIBE_CLASS(PVEChestRewardConfig, (ConfigSection), (PvEChestRewards), (), ())
};
