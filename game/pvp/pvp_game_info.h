#pragma once
#include "base/describe.h"
#include "config/arena_set.h"
#include "profile/player_props.h"
#include "protocol/player/chests.h"
#include "protocol/player/match_result.h"

enum class PlayerQuitReason { Disconnected, Surrendered };
BOOST_DESCRIBE_ENUM(PlayerQuitReason, Disconnected, Surrendered)

// What a duel there brings whom it ends like this. A draw gives back the fee.
inline int CoinsFor(MatchResult end, const Arena& arena) {
    return end == MatchResult::Win ? arena.Prize() : end == MatchResult::Draw ? arena.EntryFee() : 0;
}
inline int TrophiesFor(MatchResult end, const Arena& arena) {
    return end == MatchResult::Win    ? arena.TrophiesWon()
           : end == MatchResult::Lose ? -arena.TrophiesLost()
                                      : 0;
}

// The record of a duel and its rematches: who plays where, and how it ended for the player of this device.
struct PVPGameInfo {
    ArenaPointer Arena;
    PlayerProps LocalPlayer, RemotePlayer;
    bool BotGame = false;
    MatchResult LocalPlayerMatchResult = MatchResult::Draw;
    bool IsUndecided = false;  // he can't know the result: the server tells it
    bool PlayerQuit = false;   // it ended by a surrender or a lost connection
    ::PlayerQuitReason PlayerQuitReason = ::PlayerQuitReason::Disconnected;
    int TrophiesChange = 0;
    int CoinsBrought = 0;                       // the prize, or the fee that a draw gives back
    std::optional<int> OpponentTrophiesChange;  // of a person who has lost, by his own books
    std::optional<ChestSlotData> ChestData;     // the chest won
    bool AreChestsFull = false;                 // none was, for want of a slot
    std::string ReportId;                       // of the message that has reported its end

    // What the duel has brought him, or cost him.
    int CoinsForOpponent() const { return CoinsFor(OpponentsResult(), *Arena); }
    int TrophiesForOpponent() const {
        return OpponentTrophiesChange.value_or(TrophiesFor(OpponentsResult(), *Arena));
    }
    MatchResult OpponentsResult() const { return MatchResult(-int(LocalPlayerMatchResult)); }
};
