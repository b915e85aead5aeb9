#pragma once
#include "base/date_time.h"
#include "protocol/functions/social.h"

// Who has won the most coins in a week. Each week is a season, and a version of the statistic.

struct LeaderboardQuery {
    static constexpr const char* coinsWon = "Total_Coins_Won";
    static constexpr int mostEntries = 50;

    std::string StatisticName = coinsWon;  // there is no other
    int MaxResultsCount = mostEntries;     // from 1
    std::optional<int> Version;            // the current one without
    BOOST_DESCRIBE_CLASS(LeaderboardQuery, (), (StatisticName, MaxResultsCount, Version), (), ())
};

struct LeaderboardEntry : PublicPlayer {
    int Position = 0;  // from 0
    int StatValue = 0;
    BOOST_DESCRIBE_CLASS(LeaderboardEntry, (PublicPlayer), (Position, StatValue), (), ())
};

struct LeaderboardResult {
    std::vector<LeaderboardEntry> Leaderboard;
    int Version = 0;                    // of these entries
    std::optional<DateTime> NextReset;  // UTC
    BOOST_DESCRIBE_CLASS(LeaderboardResult, (), (Leaderboard, Version, NextReset), (), ())
};

namespace direct {

// Holds those who have won coins.
struct GetLeaderboard : LeaderboardQuery {
    static constexpr const char* name = "GetLeaderboard";
    using Response = LeaderboardResult;
    BOOST_DESCRIBE_CLASS(GetLeaderboard, (LeaderboardQuery), (), (), ())
};

// Always holds the caller: after the last place if he has won nothing.
struct GetLeaderboardAroundPlayer : LeaderboardQuery {
    static constexpr const char* name = "GetLeaderboardAroundPlayer";
    using Response = LeaderboardResult;
    BOOST_DESCRIBE_CLASS(GetLeaderboardAroundPlayer, (LeaderboardQuery), (), (), ())
};

// Holds the caller and all his friends.
struct GetFriendLeaderboard : LeaderboardQuery {
    static constexpr const char* name = "GetFriendLeaderboard";
    using Response = LeaderboardResult;
    BOOST_DESCRIBE_CLASS(GetFriendLeaderboard, (LeaderboardQuery), (), (), ())
};

struct GetFriendLeaderboardAroundPlayer : LeaderboardQuery {
    static constexpr const char* name = "GetFriendLeaderboardAroundPlayer";
    using Response = LeaderboardResult;
    BOOST_DESCRIBE_CLASS(GetFriendLeaderboardAroundPlayer, (LeaderboardQuery), (), (), ())
};

}  // namespace direct
