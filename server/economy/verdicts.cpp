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

// What the server knows of a duel beside its player's word.
struct Witness {
    bool sawItsEnd;  // it was there until somebody told that, or until both had left for good
    std::optional<GameLog> opponentsEnd;  // in his books
    std::optional<MatchResult> verdict;   // none while the opponent is there
    UnixTime verdictFrom;
    bool wouldOpponentHaveWon;  // by his verdict, if he had waited for it
};

Witness WitnessOf(const Account& account, const GameLog& duel) {
    Rows row = account.Db().Query(R"(SELECT own.run IS coalesce(his.run, ?3)
                                         OR (own.verdict IS NOT NULL AND own.verdict_from = 0),
                                     his.log, own.verdict, own.verdict_from, his.verdict FROM duels AS own
                                     LEFT JOIN accounts ON accounts.id = own.opponent
                                     LEFT JOIN duels AS his ON his.account = accounts.row
                                         AND his.started_at = own.opponents_start
                                         AND his.end_order IS NOT NULL
                                     WHERE own.account = ?1 AND own.started_at = ?2)",
                                  account.Row(), duel.StartTimeEpoch, account.ServerRun());
    if (!row.Next()) throw DatabaseError("a duel has gone");
    Witness witness{.sawItsEnd = row.Number(0) == 1,
                    .verdictFrom = row.Number(3),
                    .wouldOpponentHaveWon = !row.IsNull(4) && MatchResult(row.Number(4)) == MatchResult::Win};
    if (!row.IsNull(1) && !FromJson(row.Text(1), witness.opponentsEnd))
        throw DatabaseError("a stored duel can't be read");
    if (!row.IsNull(2)) witness.verdict = MatchResult(row.Number(2));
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

// A game's word counts, but there are never two losers. One whose line was dead for too long can't know that
// he has won, or that nobody has.
MatchResult ResultOf(const Account& account, const cloud::EndGame& report, const GameLog& duel) {
    const bool isUndecided = report.IsUndecided.value_or(false);
    const auto told = MatchResult(report.MatchResult);
    if (!isUndecided && told != MatchResult::Lose) return told;
    if (!account.Other(duel.OpponentInfo.Id)) return MatchResult::Lose;  // the bot needs no server

    const Witness witness = WitnessOf(account, duel);
    // While it was away, it may have cut the two off from each other.
    if (isUndecided && !witness.sawItsEnd) return MatchResult::Draw;
    if (witness.opponentsEnd) {
        const auto result = MatchResult(-int(witness.opponentsEnd->MatchResult));
        // He has given up while this one was away. Who never came back hasn't won by it.
        const bool isGift = result == MatchResult::Win && witness.wouldOpponentHaveWon;
        return isGift ? witness.verdict.value_or(result) : result;
    }
    if (!isUndecided || !witness.verdict) return MatchResult::Lose;
    if (account.Uptime() >= witness.verdictFrom || report.WasCutOff == true) return *witness.verdict;
    if (report.WasCutOff == false) return MatchResult::Lose;  // he has given up by himself
    throw Refusal("The other player may still come back to this duel", ErrorCode::ServerFailed);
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
