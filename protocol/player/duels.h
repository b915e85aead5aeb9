#pragma once
#include <optional>
#include <stdexcept>
#include "protocol/player/match_result.h"
#include "protocol/player/social.h"
#include "protocol/player/stakes.h"

// The player's standing in one arena.
struct ArenaProgress {
    std::string Id;
    bool Unlocked = false;
    int RankingPoints = 0;  // trophies earned here
    int GamesPlayed = 0;
    int GamesWon = 0;

    BOOST_DESCRIBE_CLASS(ArenaProgress, (), (Id, Unlocked, RankingPoints, GamesPlayed, GamesWon), (), ())
};

// A duel in the player's books. Times are Unix milliseconds.
struct GameLog {
    int64_t StartTimeEpoch = 0;  // names the duel
    int64_t EndTimeEpoch = 0;    // 0 while it runs
    ::MatchResult MatchResult = ::MatchResult::Draw;
    std::string ArenaId;
    int RankChange = 0;  // trophies
    ShortUserInfo PlayerInfo;
    ShortUserInfo OpponentInfo;
    std::optional<int> OpponentRankChange;  // of a person who has lost it
    bool WasNeverPlayed = false;            // a draw that leaves the row of wins as it was
    std::optional<::Stakes> Stakes;         // as it began; none in one that an older version has begun

    BOOST_DESCRIBE_CLASS(GameLog, (),
                         (StartTimeEpoch, EndTimeEpoch, MatchResult, ArenaId, RankChange, PlayerInfo,
                          OpponentInfo, OpponentRankChange, WasNeverPlayed, Stakes),
                         (), ())
};

// What a duel has added to a statistic.
struct StatisticsChange {
    std::string StatisticName;
    int Value = 0;

    StatisticsChange() = default;
    StatisticsChange(std::string statisticName, int value)
        : StatisticName(std::move(statisticName)), Value(value) {
        if (StatisticName.empty()) throw std::invalid_argument("statisticName");
    }

    BOOST_DESCRIBE_CLASS(StatisticsChange, (), (StatisticName, Value), (), ())
};
