#pragma once
#include "protocol/functions/function.h"
#include "protocol/player/chests.h"
#include "protocol/player/duels.h"

// What a duel costs and brings.
namespace cloud {

struct StartGame {
    static constexpr const char* name = "StartGame";
    std::string ArenaId;
    ShortUserInfo PlayerInfo;
    ShortUserInfo OpponentInfo;

    struct Response {
        int Status = 0;
        std::optional<::GameLog> GameLog;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, GameLog), (), ())
    };
    BOOST_DESCRIBE_CLASS(StartGame, (), (ArenaId, PlayerInfo, OpponentInfo), (), ())
};

struct EndGame {
    static constexpr const char* name = "EndGame";
    int64_t StartTimeEpoch = 0;  // as StartGame answered it
    int MatchResult = 0;         // -1, 0 or 1
    std::vector<StatisticsChange> StatisticsList;
    // The game can't know who has won: it was closed in the duel, or one of the two had no line. The server
    // judges, and goes by the MatchResult only where it knows nothing: a defeat, or a draw if the two have
    // never played.
    std::optional<bool> IsUndecided = {};
    // Of a game that was not closed: whether its player has waited until his time was over, or has given up.
    std::optional<bool> WasCutOff = {};
    // The message of a StartGame whose answer has never come, in place of the StartTimeEpoch. One that
    // arrives after this is refused.
    std::optional<std::string> StartId = {};
    // Nobody has played it: with the fee of a draw the ball comes back, too.
    std::optional<bool> WasNeverPlayed = {};

    struct Response {
        int Status = 0;
        std::optional<::GameLog> GameLog;
        std::optional<ChestSlotData> Lootbox;     // the chest won
        int LootboxStatus = 0;                    // 1: the slots were full
        std::optional<std::string> ReturnedBall;  // its id: the start had used it up, and nobody has played

        BOOST_DESCRIBE_CLASS(Response, (), (Status, GameLog, Lootbox, LootboxStatus, ReturnedBall), (), ())
    };
    BOOST_DESCRIBE_CLASS(EndGame, (),
                         (StartTimeEpoch, MatchResult, StatisticsList, IsUndecided, WasCutOff, StartId,
                          WasNeverPlayed),
                         (), ())
};

// Gives a part of the fee back after a defeat.
struct WatchAdRecoverCoins {
    static constexpr const char* name = "WatchAdRecoverCoins";

    struct Response {
        int Status = 0;
        int RecoveredCoins = 0;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, RecoveredCoins), (), ())
    };
    BOOST_DESCRIBE_CLASS(WatchAdRecoverCoins, (), (), (), ())
};

}  // namespace cloud
