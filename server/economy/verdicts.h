#pragma once
#include <vector>
#include "protocol/functions/duels.h"
#include "server/backend/account.h"
#include "server/rooms/member.h"

struct ServerTransaction;

// Who has won a duel between two people when a game can't tell, or when the two tell different things.

// At its start: finds the same duel in the opponent's books, if he has begun it already.
void JoinWithOpponents(const Account& account, const GameLog& duel);

// The duel's end in the opponent's books, if it stands there already.
std::optional<GameLog> EndForOpponent(const Account& account, const GameLog& duel);

// Refuses a report that comes too early: the other player may still come back, and then he wins.
MatchResult ResultOf(const Account& account, const cloud::EndGame& report, const GameLog& duel);

// How the two players of a room are there or away. `now` is the lobby's time.
void NotePresence(ServerTransaction& transaction, const std::vector<rooms::Member>& members, int64_t now);
