/*
 * Keeps one board of won coins per season and reads stretches of it. CountForLeaderboards gives a
 * winner a new rank and moves him between the block tallies; both tables must change together,
 * since PositionOf adds them up. The four calls share Answer, which checks the request and turns
 * the Stretch from its reading function into public entries. Boards among friends are sorted in
 * memory, the global ones come from the index.
 */
#include "server/social/leaderboards.h"
#include <algorithm>
#include "protocol/functions/leaderboards.h"
#include "protocol/player/currency.h"
#include "server/backend/calls.h"
#include "server/social/friendship.h"
#include "server/social/public_player.h"
#include "server/social/seasons.h"
#include "server/storage/schema.h"

// An index can't tell how many stand before a row, only walk past them. The tallies let it skip whole blocks
// of ranks.
REGISTER_TABLES("leaderboards", R"(
    CREATE TABLE standings (
        season INTEGER NOT NULL,
        account INTEGER NOT NULL REFERENCES accounts,
        rank INTEGER NOT NULL, -- see Standing
        PRIMARY KEY (season, account)
    ) STRICT, WITHOUT ROWID;
    CREATE UNIQUE INDEX standings_in_order ON standings (season, rank);
    CREATE TABLE standing_tallies (
        season INTEGER NOT NULL,
        coins INTEGER NOT NULL,
        players INTEGER NOT NULL,
        PRIMARY KEY (season, coins)
    ) STRICT, WITHOUT ROWID;)",
                R"(
    DROP TABLE standing_tallies;
    CREATE TABLE standing_tallies (
        season INTEGER NOT NULL,
        block INTEGER NOT NULL,
        players INTEGER NOT NULL,
        PRIMARY KEY (season, block)
    ) STRICT, WITHOUT ROWID;
    INSERT INTO standing_tallies SELECT season, rank >> 10, count(*) FROM standings GROUP BY 1, 2;)");

namespace {
// One number sorts a board, the lowest first: the coins that a player lacks to the most possible, and below
// them the order in which players came to that sum.
struct Standing {
    // A block is 1024 neighbouring ranks, all of one sum of coins. The tables' script has the same
    // 10 written out, so another blockBits needs the tallies built anew.
    static constexpr int orderBits = 32, blockBits = 10;
    int64_t account;
    int64_t rank;

    // The first to reach 100 coins gets (2147483647 - 100) << 32, the next one that plus 1.
    // Coins() shifts the order away and gets 100 back from both.
    static int64_t FirstRankOf(int coins) { return int64_t(INT32_MAX - coins) << orderBits; }
    int64_t Block() const { return rank >> blockBits; }
    int Coins() const { return INT32_MAX - int(rank >> orderBits); }
};
using Standings = std::vector<Standing>;

Standings StandingsOf(Rows rows) {
    Standings standings;
    while (rows.Next()) standings.push_back({rows.Number(0), rows.Number(1)});
    return standings;
}

// Without a row he has 0 coins and a rank behind every stored one, since rows are written only for
// sums above 0.
Standing StandingOf(const Account& account, int season) {
    auto rank = account.Db().Number("SELECT rank FROM standings WHERE season = ? AND account = ?", season,
                                    account.Row());
    return {account.Row(), rank.value_or(Standing::FirstRankOf(0))};
}

// Counts from 0 how many stand before him. With order 2500 within his sum, the tallies answer for
// all higher sums and for two whole blocks of his own (2048 ranks), and at most 452 rows are
// walked. sum() over no blocks is NULL, hence the value_or.
int PositionOf(Database& db, int season, const Standing& standing) {
    auto inBlocksBefore = db.Number(
        "SELECT sum(players) FROM standing_tallies WHERE season = ? AND block < ?", season, standing.Block());
    auto inHisBlock = db.Number("SELECT count(*) FROM standings WHERE season = ? AND rank >= ? AND rank < ?",
                                season, standing.Block() << Standing::blockBits, standing.rank);
    return int(inBlocksBefore.value_or(0) + inHisBlock.value());
}

// A stretch of a board.
struct Stretch {
    Standings standings;
    int firstPosition = 0;

    void KeepFrom(int first, int count) {
        // first may not exceed the size. firstPosition moves along, to stay the position of the
        // first standing kept.
        standings.erase(standings.begin(), standings.begin() + first);
        standings.resize(std::min(standings.size(), size_t(count)));
        firstPosition += first;
    }
    void KeepAround(const Account& player, int count) {
        int own = int(std::ranges::find(standings, player.Row(), &Standing::account) - standings.begin());
        // Puts count / 2 before him, shifted where the board ends: of 20 standings with count 10,
        // index 18 would start at 13 but starts at 10, and index 2 starts at 0. He must be among
        // the standings.
        KeepFrom(std::max(0, std::min(own - count / 2, int(standings.size()) - count)), count);
    }
};

Standings After(Database& db, int season, int64_t rank, int count) {
    return StandingsOf(
        db.Query("SELECT account, rank FROM standings WHERE season = ? AND rank > ? ORDER BY rank LIMIT ?",
                 season, rank, count));
}

Stretch GlobalTop(const Account& player, int season, int count) {
    // No rank is negative, so -1 begins with the very first.
    return {After(player.Db(), season, -1, count)};
}

Stretch GlobalAround(const Account& player, int season, int count) {
    Database& db = player.Db();
    Standing own = StandingOf(player, season);
    // Reads up to count on each side, as one side may have to make up for the other near an end of
    // the board. DESC finds the nearest before him, which are then turned round.
    Stretch stretch{StandingsOf(db.Query(
        "SELECT account, rank FROM standings WHERE season = ? AND rank < ? ORDER BY rank DESC LIMIT ?",
        season, own.rank, count))};
    std::ranges::reverse(stretch.standings);
    stretch.firstPosition = PositionOf(db, season, own) - int(stretch.standings.size());
    // Put in by hand, since he may have no row; After takes only greater ranks, so he isn't
    // doubled.
    stretch.standings.push_back(own);
    std::ranges::copy(After(db, season, own.rank, count), std::back_inserter(stretch.standings));
    stretch.KeepAround(player, count);
    return stretch;
}

// Of those who have won nothing he comes last.
Stretch WithFriends(const Account& player, int season) {
    Stretch board;
    for (const Account& other : FriendsOf(player)) board.standings.push_back(StandingOf(other, season));
    board.standings.push_back(StandingOf(player, season));
    // Stored ranks are unique in a season, so only those without a row tie, and they keep the
    // order in which they were added.
    std::ranges::stable_sort(board.standings, {}, &Standing::rank);
    return board;
}

Stretch FriendsTop(const Account& player, int season, int count) {
    Stretch board = WithFriends(player, season);
    board.KeepFrom(0, count);
    return board;
}

Stretch FriendsAround(const Account& player, int season, int count) {
    Stretch board = WithFriends(player, season);
    board.KeepAround(player, count);
    return board;
}

template <class Call, Stretch (*read)(const Account&, int season, int count)>
LeaderboardResult Answer(Account& account, const Call& call, UnixTime now) {
    int current = Seasons::At(account.Db(), now), season = call.Version.value_or(current);
    if (call.StatisticName != Call::coinsWon) throw Refusal("That statistic has no leaderboard");
    if (call.MaxResultsCount < 1 || call.MaxResultsCount > Call::mostEntries)
        throw Refusal("A count is 1 to 50");
    if (season < 0 || season > current) throw Refusal("There is no such version");

    LeaderboardResult result{
        .Version = season,
        .NextReset = DateTime::UnixEpoch().AddMilliseconds(double(Seasons::NextTurn(now)))};
    auto [standings, position] = read(account, season, call.MaxResultsCount);
    for (const Standing& standing : standings)
        result.Leaderboard.push_back(
            {PublicPlayerOf(account.Other(standing.account)), position++, standing.Coins()});
    return result;
}

void Tally(Database& db, int season, int64_t block, int players) {
    auto left = db.Number(
        "INSERT INTO standing_tallies VALUES (?1, ?2, ?3) "
        "ON CONFLICT DO UPDATE SET players = players + ?3 RETURNING players",
        season, block, players);
    // An emptied block leaves no row behind.
    if (left == 0) db.Run("DELETE FROM standing_tallies WHERE season = ? AND block = ?", season, block);
}
}  // namespace

void CountForLeaderboards(const Account& winner, int coins, UnixTime now) {
    Database& db = winner.Db();
    int season = Seasons::At(db, now);
    Standing old = StandingOf(winner, season);
    int before = old.Coins(), after = AddClamped(before, coins);
    // Without a gain his rank stays, and so does his place among equals.
    if (after <= before) return;

    // Finds the last rank taken at the new sum, to stand right behind it: with orders 0, 1 and 2
    // taken he gets 3.
    auto last = db.Number("SELECT max(rank) FROM standings WHERE season = ? AND rank >= ? AND rank < ?",
                          season, Standing::FirstRankOf(after), Standing::FirstRankOf(after - 1));
    Standing reached{winner.Row(), last ? *last + 1 : Standing::FirstRankOf(after)};
    db.Run("REPLACE INTO standings VALUES (?, ?, ?)", season, reached.account, reached.rank);
    // Only a player with coins had a row and was counted in a block.
    if (before > 0) Tally(db, season, old.Block(), -1);
    Tally(db, season, reached.Block(), 1);
}

REGISTER_CALL(Answer<direct::GetLeaderboard, GlobalTop>, Repeat::RunsAgain);
REGISTER_CALL(Answer<direct::GetLeaderboardAroundPlayer, GlobalAround>, Repeat::RunsAgain);
REGISTER_CALL(Answer<direct::GetFriendLeaderboard, FriendsTop>, Repeat::RunsAgain);
REGISTER_CALL(Answer<direct::GetFriendLeaderboardAroundPlayer, FriendsAround>, Repeat::RunsAgain);
