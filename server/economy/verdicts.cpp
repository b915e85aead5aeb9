#include "server/economy/verdicts.h"
#include "server/backend/calls.h"
#include "server/backend/transaction.h"
#include "server/economy/books.h"
#include "server/storage/database.h"

namespace {
constexpr UnixTime longestHandshake = minute;  // between the two starts of one duel

// Milliseconds.
constexpr int64_t timeToReturn = 45'000;  // a game tries for 40 s, and a line may be slow
// Lines that share a router die together, though each is heard once a second.
constexpr int64_t sameMoment = 3'000;

// The other one is away. Whoever left first has lost, and of two lines that died together nobody knows it.
MatchResult ResultOfLeaving(const rooms::Member& own, const rooms::Member& other) {
    if (!own.awaySince) return MatchResult::Win;  // he is about to leave
    const int64_t later = *own.awaySince - *other.awaySince;
    const rooms::Member& first = later > 0 ? other : own;
    if (std::abs(later) <= (first.mayReturn ? sameMoment : 0)) return MatchResult::Draw;
    return later > 0 ? MatchResult::Win : MatchResult::Lose;
}

// The bot needs no server, so whoever leaves it has lost. While the server was away, it may have cut two
// players off from each other, and nobody has won.
MatchResult Judge(const Account& account, const cloud::EndGame& report, const GameLog& duel) {
    if (!account.Other(duel.OpponentInfo.Id)) return MatchResult::Lose;
    Rows row = account.Db().Query(
        "SELECT run IS ?3, verdict, verdict_from FROM duels WHERE account = ?1 AND started_at = ?2",
        account.Row(), duel.StartTimeEpoch, account.ServerRun());
    if (!row.Next()) throw DatabaseError("a duel has gone");
    const bool isOfThisRun = row.Number(0) == 1, hasVerdict = !row.IsNull(1);
    const auto verdict = hasVerdict ? MatchResult(row.Number(1)) : MatchResult::Lose;
    const UnixTime from = row.Number(2);
    if (hasVerdict && from == 0) return verdict;
    if (!isOfThisRun) return MatchResult::Draw;
    if (account.Uptime() >= from || report.WasCutOff == true) return verdict;
    if (report.WasCutOff == false) return MatchResult::Lose;  // he has given up by himself
    throw Refusal("The other player may still come back to this duel", ErrorCode::ServerFailed);
}
}  // namespace

void JoinWithOpponents(const Account& account, const GameLog& duel) {
    const std::optional<Account> opponent = account.Other(duel.OpponentInfo.Id);
    if (!opponent) return;
    const auto his = account.Db().Number(R"(SELECT started_at FROM duels WHERE account = ? AND opponent = ?
                                            AND end_order IS NULL AND opponents_start IS NULL AND run = ?
                                            AND abs(started_at - ?) <= ? ORDER BY rowid DESC LIMIT 1)",
                                         opponent->Row(), account.Id(), account.ServerRun(),
                                         duel.StartTimeEpoch, longestHandshake);
    if (!his) return;
    constexpr Sql join = "UPDATE duels SET opponents_start = ? WHERE account = ? AND started_at = ?";
    account.Db().Run(join, *his, account.Row(), duel.StartTimeEpoch);
    account.Db().Run(join, duel.StartTimeEpoch, opponent->Row(), *his);
}

std::optional<GameLog> EndForOpponent(const Account& account, const GameLog& duel) {
    const auto text = account.Db().Text(R"(SELECT his.log FROM duels AS own
                                           JOIN accounts ON accounts.id = own.opponent
                                           JOIN duels AS his ON his.account = accounts.row
                                               AND his.started_at = own.opponents_start
                                           WHERE own.account = ? AND own.started_at = ?
                                           AND his.end_order IS NOT NULL)",
                                        account.Row(), duel.StartTimeEpoch);
    GameLog end;
    if (!text) return {};
    if (!FromJson(*text, end)) throw DatabaseError("a stored duel can't be read");
    return end;
}

// A game's word counts, but there are never two losers. One whose line was dead for too long can't know that
// he has won, or that nobody has.
MatchResult ResultOf(const Account& account, const cloud::EndGame& report, const GameLog& duel) {
    const bool isUndecided = report.IsUndecided.value_or(false);
    const auto told = MatchResult(report.MatchResult);
    if (!isUndecided && told != MatchResult::Lose) return told;
    if (const auto end = EndForOpponent(account, duel)) return MatchResult(-int(end->MatchResult));
    return isUndecided ? Judge(account, report, duel) : told;
}

void NotePresence(ServerTransaction& transaction, const std::vector<rooms::Member>& members, int64_t now) {
    auto note = [&](const rooms::Member& own, const rooms::Member& other) {
        std::optional<int64_t> verdict;
        UnixTime from = 0;
        if (other.awaySince) {
            const MatchResult result = ResultOfLeaving(own, other);
            const bool hasLost = result == MatchResult::Lose, mayStillLose = !hasLost && other.mayReturn,
                       isFinal = own.awaySince && !(hasLost ? own : other).mayReturn;
            verdict = int64_t(result);
            if (!isFinal)
                from = transaction.uptime + (mayStillLose ? *other.awaySince + timeToReturn - now : 0);
        }
        transaction.db.Run(R"(UPDATE duels SET verdict = ?, verdict_from = ? WHERE end_order IS NULL
                              AND rowid = (SELECT max(rowid) FROM duels WHERE account = ?
                                           AND opponent = (SELECT id FROM accounts WHERE row = ?)))",
                           verdict, from, own.account, other.account);
    };
    note(members[0], members[1]);
    note(members[1], members[0]);
}
