#include "server/economy/verdicts.h"
#include "server/backend/calls.h"
#include "server/backend/transaction.h"
#include "server/economy/books.h"
#include "server/storage/database.h"

namespace {
constexpr UnixTime longestHandshake = minute;  // between the two starts of one duel

// Lines that share a router die together, though each is heard once a second.
constexpr int64_t sameMoment = 3'000;  // milliseconds

// The other one is away. Whoever left first has lost. Nobody knows it of two lines that died together, nor of
// one that fell silent just when the other player left.
MatchResult ResultOfLeaving(const rooms::Member& own, const rooms::Member& other) {
    if (!own.awaySince) return MatchResult::Win;  // he is about to leave
    // The room has told the other one how it has ended. Whoever needs a verdict then had given up on him.
    if (other.wasBack) return MatchResult::Lose;
    const int64_t later = *own.awaySince - *other.awaySince;
    const rooms::Member& first = later > 0 ? other : own;
    const bool haveLinesDied = own.mayReturn && other.mayReturn;
    if (std::abs(later) <= (haveLinesDied ? sameMoment : first.doubt)) return MatchResult::Draw;
    return later > 0 ? MatchResult::Win : MatchResult::Lose;
}

// What the server knows of a duel beside its player's word.
struct Witness {
    std::optional<GameLog> opponentsEnd;  // in his books
    std::optional<MatchResult> verdict;   // none while nobody was seen to leave
    UnixTime verdictFrom;
};

Witness WitnessOf(const Account& account, const GameLog& duel) {
    Rows row = account.Db().Query(R"(SELECT CASE WHEN his.end_order IS NOT NULL THEN his.log END,
                                     own.verdict, own.verdict_from, own.run IS ?3, his.verdict IS NOT NULL
                                     FROM duels AS own
                                     LEFT JOIN accounts ON accounts.id = own.opponent
                                     LEFT JOIN duels AS his ON his.account = accounts.row
                                         AND his.started_at = own.opponents_start
                                     WHERE own.account = ?1 AND own.started_at = ?2)",
                                  account.Row(), duel.StartTimeEpoch, account.ServerRun());
    if (!row.Next()) throw DatabaseError("a duel has gone");
    Witness witness{.verdictFrom = row.Number(2)};
    if (!row.IsNull(0) && !FromJson(row.Text(0), witness.opponentsEnd))
        throw DatabaseError("a stored duel can't be read");
    const bool isOpponentThere = row.IsNull(1);
    if (witness.verdictFrom > 0)
        witness.verdict = isOpponentThere ? MatchResult::Lose : MatchResult(row.Number(1));
    if (row.Number(3) == 1) return witness;
    // The server was away since, and has cut off whoever was still there. Nobody can come back any more.
    const bool hadBothLeft = !isOpponentThere && row.Number(4) == 1;
    if (!hadBothLeft) witness.verdict = MatchResult::Draw;
    witness.verdictFrom = 0;
    return witness;
}
}  // namespace

void JoinWithOpponents(const Account& account, const GameLog& duel) {
    const std::optional<Account> opponent = account.Other(duel.OpponentInfo.Id);
    if (!opponent) return;
    // His may be joined with an earlier one, which only this player had begun. The closer start counts.
    const auto his = account.Db().Number(
        R"(SELECT started_at FROM duels WHERE account = ?1 AND opponent = ?2 AND end_order IS NULL AND run = ?3
           AND abs(started_at - ?4) <= ?5
           AND (opponents_start IS NULL OR abs(started_at - ?4) < abs(started_at - opponents_start))
           ORDER BY rowid DESC LIMIT 1)",
        opponent->Row(), account.Id(), account.ServerRun(), duel.StartTimeEpoch, longestHandshake);
    if (!his) return;
    account.Db().Run(
        "UPDATE duels SET opponents_start = NULL WHERE account = ? AND opponent = ? AND opponents_start = ?",
        account.Row(), opponent->Id(), *his);
    constexpr Sql join = "UPDATE duels SET opponents_start = ? WHERE account = ? AND started_at = ?";
    account.Db().Run(join, *his, account.Row(), duel.StartTimeEpoch);
    account.Db().Run(join, duel.StartTimeEpoch, opponent->Row(), *his);
}

std::optional<GameLog> EndForOpponent(const Account& account, const GameLog& duel) {
    return WitnessOf(account, duel).opponentsEnd;
}

// A duel has one end: whoever reports it first tells both. But a draw may only be the fee of a player for
// whom it never began.
MatchResult ResultOf(const Account& account, const cloud::EndGame& report, const GameLog& duel) {
    const bool isUndecided = report.IsUndecided.value_or(false);
    const auto told = MatchResult(report.MatchResult);
    if (!account.Other(duel.OpponentInfo.Id)) return isUndecided ? MatchResult::Lose : told;
    const Witness witness = WitnessOf(account, duel);
    const bool isHisWord = !isUndecided || !witness.verdict;
    if (isHisWord && told == MatchResult::Draw) return told;
    if (witness.opponentsEnd) {
        const MatchResult his = witness.opponentsEnd->MatchResult;
        return his == MatchResult::Draw && told == MatchResult::Win ? told : MatchResult(-int(his));
    }
    if (isHisWord) return told;
    if (account.Uptime() < witness.verdictFrom && !report.WasCutOff.value_or(false))
        throw Refusal("The other player may still come back to this duel", ErrorCode::ServerFailed);
    return *witness.verdict;
}

void NotePresence(ServerTransaction& transaction, const std::vector<rooms::Member>& members, int64_t now) {
    auto note = [&](const rooms::Member& own, const rooms::Member& other) {
        std::optional<int64_t> verdict;
        UnixTime from = transaction.uptime;
        if (other.awaySince) {
            const MatchResult result = ResultOfLeaving(own, other);
            const bool mayStillLose = result != MatchResult::Lose && other.mayReturn;
            verdict = int64_t(result);
            if (mayStillLose) from += *other.awaySince + rooms::timeToReturn - now;
        }
        transaction.db.Run(
            R"(UPDATE duels SET verdict = ?, verdict_from = ? WHERE end_order IS NULL AND run = ?
                              AND rowid = (SELECT max(rowid) FROM duels WHERE account = ?
                                           AND opponent = (SELECT id FROM accounts WHERE row = ?)))",
            verdict, from, transaction.run, own.account, other.account);
    };
    note(members[0], members[1]);
    note(members[1], members[0]);
}
