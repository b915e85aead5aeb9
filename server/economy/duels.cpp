// What a duel costs and brings. Who has won is the game's word: the server sees no board.
#include "protocol/functions/duels.h"
#include <set>
#include "protocol/wire/messages.h"
#include "server/backend/calls.h"
#include "server/backend/dispatch.h"
#include "server/economy/arenas.h"
#include "server/economy/books.h"
#include "server/economy/chests.h"
#include "server/economy/economy_config.h"
#include "server/economy/quests.h"
#include "server/economy/verdicts.h"
#include "server/social/challenges.h"
#include "server/social/friendship.h"
#include "server/social/leaderboards.h"
#include "server/storage/schema.h"

namespace Statistic = PlayerStatisticName;

REGISTER_TABLES("duels", R"(
    CREATE TABLE duels (
        account INTEGER NOT NULL REFERENCES accounts,
        started_at INTEGER NOT NULL,
        opponent TEXT NOT NULL, -- the id that the game named
        log TEXT NOT NULL, -- a GameLog
        end_order INTEGER, -- rises with each duel that the account ends; NULL until then
        chest TEXT, -- the ChestSlotData won
        recovery INTEGER NOT NULL DEFAULT 0 CHECK (recovery >= 0), -- coins that an advert still brings back
        PRIMARY KEY (account, started_at)
    ) STRICT;
    CREATE UNIQUE INDEX duels_by_end ON duels (account, end_order);)",
                // The account has said no to this opponent's invitation.
                "ALTER TABLE duels ADD COLUMN is_declined INTEGER NOT NULL DEFAULT 0;",
                // The server has judged it, for the game couldn't tell.
                "ALTER TABLE duels ADD COLUMN is_judged INTEGER NOT NULL DEFAULT 0;",
                // Neither player is in its room.
                "ALTER TABLE duels ADD COLUMN is_deserted INTEGER NOT NULL DEFAULT 0;", R"(
    ALTER TABLE duels DROP COLUMN is_judged;
    ALTER TABLE duels DROP COLUMN is_deserted;
    ALTER TABLE duels ADD COLUMN run TEXT; -- the server's, in which it began
    ALTER TABLE duels ADD COLUMN opponents_start INTEGER; -- names the same duel in the opponent's books
    -- The MatchResult if the game can't tell it, from that uptime of the run on: none while the opponent is there.
    ALTER TABLE duels ADD COLUMN verdict INTEGER;
    ALTER TABLE duels ADD COLUMN verdict_from INTEGER NOT NULL DEFAULT 0; -- 0 while nobody was seen to leave)",
                // What the start has used up. Once the duel has ended, only one that was given back.
                "ALTER TABLE duels ADD COLUMN ball TEXT;");

namespace {
constexpr int keptDuels = 200;      // the newest of an account
constexpr int newestDuels = 20;     // of them, in any case in the combined info
constexpr int reportedDuels = 50;   // there at the most
constexpr int mostBricks = 10'000;  // of one duel
// Bytes in JSON of what the game says of a player, which is stored with every duel.
constexpr size_t longestInfo = 320;
constexpr int slotsWereFull = 1;  // LootboxStatus

const ArenaData* EnabledArena(const Account& account, const std::string& id) {
    const ArenaData* arena = FindById(account.Config().ArenaConfig.ArenaData, id);
    return arena && arena->IsEnabled ? arena : nullptr;
}

// The tutorial is free, so it pays once.
bool IsTutorialWon(const ArenaProgress& progress) {
    return progress.Id == tutorialArena && progress.GamesWon > 0;
}

bool IsShort(const ShortUserInfo& player) { return ToJson(player).size() <= longestInfo; }

// Answers the ball, unless it costs none.
std::optional<std::string> UseBall(Account& account, const std::string& id) {
    const Configuration& config = account.Config();
    if (id == config.GameConfigs.DefaultBallId || ClassOf(FindItem(config, id)) != ItemClass::Ball ||
        account.ItemCount(id) == 0)
        return {};
    account.AddItem(id, -1);
    return id;
}

cloud::StartGame::Response StartGame(Account& account, const cloud::StartGame& call, UnixTime now) {
    const ArenaData* arena = EnabledArena(account, call.ArenaId);
    if (!arena || !IsShort(call.PlayerInfo) || !IsShort(call.OpponentInfo)) return {.Status = refused};
    auto arenas = ArenasOf(account);
    const ArenaProgress& progress = *FindById(arenas, arena->Id);
    if (IsTutorialWon(progress)) return {.Status = refused};
    if (!progress.Unlocked && !AreFriends(account, call.OpponentInfo.Id)) return {.Status = refused};
    if (!account.Spend(CurrencyCode::Coins, arena->EntryFee)) return {.Status = refused};
    const std::optional<std::string> ball = UseBall(account, call.PlayerInfo.BallId);
    account.AddStatistic(Statistic::TotalGames, 1);
    RemoveChallenge(account, call.OpponentInfo.Id);

    Database& db = account.Db();
    // A clock that was ahead may have left later ones.
    UnixTime start = now;
    while (db.Number("SELECT 1 FROM duels WHERE account = ? AND started_at = ?", account.Row(), start))
        ++start;
    GameLog log{.StartTimeEpoch = start,
                .ArenaId = arena->Id,
                .PlayerInfo = call.PlayerInfo,
                .OpponentInfo = call.OpponentInfo,
                .Stakes = *arena};
    log.PlayerInfo.Id = account.Id();
    db.Run("INSERT INTO duels (account, started_at, opponent, log, run, ball) VALUES (?, ?, ?, ?, ?, ?)",
           account.Row(), log.StartTimeEpoch, log.OpponentInfo.Id, ToJson(log), account.ServerRun(), ball);
    JoinWithOpponents(account, log);
    db.Run(R"(DELETE FROM duels WHERE account = ?1 AND rowid <=
              (SELECT rowid FROM duels WHERE account = ?1 ORDER BY rowid DESC LIMIT 1 OFFSET ?2))",
           account.Row(), keptDuels);
    return {.GameLog = log};
}

// None for a list that holds anything else.
std::optional<int> BricksOf(const std::vector<StatisticsChange>& changes) {
    if (changes.empty()) return 0;
    const auto& [name, bricks] = changes.front();
    if (changes.size() > 1 || name != Statistic::BricksDestroyed || bricks < 0 || bricks > mostBricks)
        return {};
    return bricks;
}

// Coins and statistics. Answers the change of trophies.
int BookResult(Account& account, const ArenaData& arena, const GameLog& duel, int pointsInArena) {
    if (duel.MatchResult != MatchResult::Win) {
        if (duel.WasNeverPlayed)
            account.AddStatistic(Statistic::TotalGames, -1);
        else
            account.SetStatistic(Statistic::WinStreak, 0);
        if (duel.MatchResult == MatchResult::Lose) return -std::min(arena.RatingLost, pointsInArena);
        account.AddBalance(CurrencyCode::Coins, duel.Stakes->EntryFee);
        return 0;
    }
    account.AddBalance(CurrencyCode::Coins, duel.Stakes->Prize);
    account.AddStatistic(Statistic::TotalWins, 1);
    account.AddStatistic(Statistic::WinStreak, 1);
    account.AddStatistic(Statistic::TotalCoinsWon, duel.Stakes->Prize);
    account.AddStatistic(Statistic::MaxRank, arena.RatingWon);
    return arena.RatingWon;
}

void UnlockArenas(const Account& account, std::vector<ArenaProgress>& arenas) {
    int trophies = account.Statistic(Statistic::Trophies);
    for (ArenaProgress& progress : arenas)
        if (const ArenaData* arena = EnabledArena(account, progress.Id);
            arena && trophies >= arena->UnlockAtRating)
            progress.Unlocked = true;
}

// The duel as it is stored, in the form of the answer to its end.
cloud::EndGame::Response StoredDuel(const Account& account, UnixTime startedAt) {
    Rows duel = account.Db().Query("SELECT log, chest, ball FROM duels WHERE account = ? AND started_at = ?",
                                   account.Row(), startedAt);
    if (!duel.Next()) return {.Status = refused};
    cloud::EndGame::Response stored;
    if (!FromJson(duel.Text(0), stored.GameLog) ||
        (!duel.IsNull(1) && !FromJson(duel.Text(1), stored.Lootbox)))
        throw DatabaseError("a stored duel can't be read");
    if (stored.GameLog->MatchResult == MatchResult::Win && !stored.Lootbox)
        stored.LootboxStatus = slotsWereFull;
    if (stored.GameLog->EndTimeEpoch && !duel.IsNull(2)) stored.ReturnedBall = duel.Text(2);
    return stored;
}

// What the duel costs the other player. His own report may have been booked already, or be on its way.
std::optional<int> LossOfOpponent(const Account& winner, const GameLog& duel, const ArenaData& arena) {
    std::optional<Account> loser = winner.Other(duel.OpponentInfo.Id);
    if (!loser) return {};
    if (const auto end = EndForOpponent(winner, duel)) return end->RankChange;
    const auto arenas = ArenasOf(*loser);
    return -std::min(arena.RatingLost, FindById(arenas, arena.Id)->RankingPoints);
}

std::optional<std::string> AnswerToStart(const Account& account, const std::string& id) {
    return account.Db().Text("SELECT answer FROM answers WHERE account = ? AND id = ? AND call = ?",
                             account.Row(), id, cloud::StartGame::name);
}

// 0 when there was none.
UnixTime StartOf(const Account& account, const cloud::EndGame& call) {
    if (!call.StartId) return call.StartTimeEpoch;
    cloud::StartGame::Response start;
    if (auto answer = AnswerToStart(account, *call.StartId))
        FromJson(wire::ReadFromServer(*answer)->result.value.value_or(""), start);
    return start.GameLog ? start.GameLog->StartTimeEpoch : 0;
}

bool WasNeverPlayed(const cloud::EndGame& call) {
    if (call.WasNeverPlayed) return *call.WasNeverPlayed;
    // Older games tell it by a draw without a list of bricks, or by one that they aren't sure of.
    return call.MatchResult == int(MatchResult::Draw) &&
           (call.StatisticsList.empty() || call.IsUndecided.value_or(false));
}

cloud::EndGame::Response EndGame(Account& account, const cloud::EndGame& call, UnixTime now) {
    if (call.StartId && !AnswerToStart(account, *call.StartId)) {
        // A dead line may still bring it, and nobody would play for its fee.
        const wire::Result refusal{ToJson(cloud::StartGame::Response{.Status = refused}), {}, {}};
        StoreAnswer(account.Db(), account.Row(), *call.StartId, cloud::StartGame::name,
                    wire::WriteAnswer(*call.StartId, refusal));
        return {};
    }
    cloud::EndGame::Response stored = StoredDuel(account, StartOf(account, call));
    if (!stored.GameLog || stored.GameLog->EndTimeEpoch) return stored;

    GameLog log = *stored.GameLog;
    auto bricks = BricksOf(call.StatisticsList);
    if (!bricks || call.MatchResult < -1 || call.MatchResult > 1) return {.Status = refused};
    // The host may have closed its arena since: then nobody wins.
    const ArenaData* known = FindById(account.Config().ArenaConfig.ArenaData, log.ArenaId);
    const bool isOpen = known && known->IsEnabled;
    const ArenaData arena = known ? *known : ArenaData();
    auto arenas = ArenasOf(account);
    ArenaProgress none, &progress = isOpen ? *FindById(arenas, arena.Id) : none;
    if (IsTutorialWon(progress)) return {.Status = refused};

    log.EndTimeEpoch = std::max(now, log.StartTimeEpoch);
    log.MatchResult = isOpen ? ResultOf(account, call, log) : MatchResult::Draw;
    log.WasNeverPlayed = log.MatchResult == MatchResult::Draw && *bricks == 0 && WasNeverPlayed(call);
    if (!log.Stakes) log.Stakes = arena;  // an older version has begun it
    log.RankChange = BookResult(account, arena, log, progress.RankingPoints);
    bool won = log.MatchResult == MatchResult::Win;
    if (won) log.OpponentRankChange = LossOfOpponent(account, log, arena);
    account.AddStatistic(Statistic::Trophies, log.RankChange);
    account.AddStatistic(Statistic::BricksDestroyed, *bricks);
    progress.RankingPoints = AddClamped(progress.RankingPoints, log.RankChange);
    progress.GamesPlayed = AddClamped(progress.GamesPlayed, !log.WasNeverPlayed);
    progress.GamesWon = AddClamped(progress.GamesWon, won);
    UnlockArenas(account, arenas);
    account.SetRecord(PlayerDataType::ArenasProgress, arenas);
    CountForBrickChest(account, *bricks, log.EndTimeEpoch);
    if (!log.WasNeverPlayed) CountForQuest(account, log, *bricks, won ? log.Stakes->Prize : 0);
    if (won) CountForLeaderboards(account, log.Stakes->Prize, now);
    auto chest = won ? AwardChest(account, arena) : std::nullopt;

    account.Db().Run(
        R"(UPDATE duels SET log = ?3, chest = ?4, recovery = ?5,
           ball = CASE WHEN ?6 THEN ball END,
           end_order = (SELECT coalesce(max(end_order), 0) + 1 FROM duels WHERE account = ?1)
           WHERE account = ?1 AND started_at = ?2)",
        account.Row(), log.StartTimeEpoch, ToJson(log), chest ? std::optional(ToJson(*chest)) : std::nullopt,
        log.MatchResult == MatchResult::Lose ? log.Stakes->Recovery : 0, log.WasNeverPlayed);
    const auto answer = StoredDuel(account, log.StartTimeEpoch);
    if (answer.ReturnedBall) account.AddItem(*answer.ReturnedBall, 1);
    return answer;
}

cloud::WatchAdRecoverCoins::Response WatchAdRecoverCoins(Account& account, const cloud::WatchAdRecoverCoins&,
                                                         UnixTime) {
    Database& db = account.Db();
    // Not by their ends: that of an earlier one may have been settled since.
    auto coins = db.Number(R"(SELECT recovery FROM duels WHERE account = ? AND end_order IS NOT NULL
                              ORDER BY rowid DESC LIMIT 1)",
                           account.Row());
    if (coins.value_or(0) == 0) return {.Status = refused};
    db.Run("UPDATE duels SET recovery = 0 WHERE account = ? AND recovery > 0", account.Row());
    account.AddBalance(CurrencyCode::Coins, *coins);
    return {.RecoveredCoins = int(*coins)};
}

// The newest, and the last with each opponent whatever came after it: only from there can he be invited.
void ReportGameQueue(Account& account, CombinedInfo& info, UnixTime) {
    Rows duels = account.Db().Query(
        "SELECT log, opponent FROM duels WHERE account = ? AND end_order IS NOT NULL ORDER BY end_order DESC",
        account.Row());
    std::set<std::string> opponents;
    std::string logs;
    for (int age = 0, reported = 0; reported < reportedDuels && duels.Next(); ++age) {
        if (!opponents.insert(duels.Text(1)).second && age >= newestDuels) continue;
        logs = duels.Text(0) + (logs.empty() ? "" : ",") + logs;
        ++reported;
    }
    info.ReadOnlyData[PlayerDataType::GameQueue] = "[" + logs + "]";
}
}  // namespace

REGISTER_CALL(StartGame);
REGISTER_CALL(EndGame);
REGISTER_CALL(WatchAdRecoverCoins);
REGISTER_COMBINED_INFO(ReportGameQueue);
