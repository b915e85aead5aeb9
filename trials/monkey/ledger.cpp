/*
 * Keeps a second set of books for one account and reports where the server's differ. An audit
 * reads a fresh page, then books onto the page of the last audit what the duels since then must
 * have brought, and turns what remains unequal into texts. The fresh page is the base of the next
 * audit, so the first one can compare nothing. Calls must be noted before the audit that covers
 * them, since some move coins without a duel.
 */
#include "trials/monkey/ledger.h"
#include <algorithm>
#include "protocol/config/look_ups.h"
#include "protocol/player/currency.h"
#include "protocol/player/record_keys.h"
#include "server/backend/account.h"
#include "server/config/configuration.h"
#include "server/economy/arenas.h"
#include "server/storage/database.h"

namespace Statistic = PlayerStatisticName;

namespace {
constexpr int newestDuels = 8;
constexpr int64_t hour = 3'600'000;  // milliseconds
// Parts of the calls that pay or cost something, duels apart.
constexpr const char* dealings[] = {"Buy",      "Claim",   "Open",   "PVE",
                                    "Purchase", "Recover", "Revive", "Upgrade"};

// What a duel adds to a subquest's progress, before the caller caps it at the target. A duel not
// won ends a streak by a negative gain: at progress 2 it yields -2. An id that the table lacks
// makes at() throw.
int GainOf(const DailySubquest& subquest, const GameLog& duel, int bricks, int prize, bool isUsualBall) {
    using namespace DailySubquestType;
    const bool won = duel.MatchResult == MatchResult::Win;
    const bool isNewArena = !std::ranges::count(subquest.ProgressHelpers, duel.ArenaId);
    const std::map<std::string, int> gains = {{PlayXTimes, 1},
                                              {DestroyXBlocks, bricks},
                                              {WinXTimes, won},
                                              {WinXTimesRow, won ? 1 : -subquest.Progress},
                                              {WinXTimesStarterBall, won && isUsualBall},
                                              {WinXTimesDifferentArenas, won && isNewArena},
                                              {CollectCoinsXTimes, won ? prize : 0}};
    return gains.at(subquest.Id);
}

std::string ProgressOf(const DailyQuest& quest) {
    std::string progress;
    for (const DailySubquest& subquest : quest.Subquests)
        progress += Concat(" ", subquest.Id, " ", subquest.Progress, "/", subquest.Target);
    return progress;
}

// One that was exchanged begins anew.
bool IsSameQuest(const DailyQuest& a, const DailyQuest& b) {
    return a.StartedAtEpoch == b.StartedAtEpoch &&
           std::ranges::equal(a.Subquests, b.Subquests, {}, &DailySubquest::Id, &DailySubquest::Id);
}
}  // namespace

void Ledger::NoteCall(const std::string& call) {
    // One such call clears the flag and later ones can't set it again; the next audit does.
    for (const char* dealing : dealings) _knowsCoins &= call.find(dealing) == call.npos;
}

Ledger::Page Ledger::Read(const Account& account) {
    Page page{.account = account.Id(),
              .coins = account.Balance(CurrencyCode::Coins),
              .trophies = account.Statistic(Statistic::Trophies),
              .bricks = account.Statistic(Statistic::BricksDestroyed),
              .quest = account.Record<DailyQuest>(PlayerDataType::DailyQuest)};
    for (const ArenaProgress& arena : ArenasOf(account)) page.points[arena.Id] = arena.RankingPoints;
    // Newest first, so that the limit cuts off the oldest. The map then orders them by their
    // start, and Audit books them in that order.
    Rows duels =
        account.Db().Query("SELECT log FROM duels WHERE account = ? ORDER BY started_at DESC LIMIT ?",
                           account.Row(), newestDuels);
    for (GameLog duel; duels.Next(); page.duels[duel.StartTimeEpoch] = duel)
        FromJson(duels.Text(0), duel = {});
    return page;
}

void Ledger::BookEnd(Page& page, const Account& account, const GameLog& duel, int bricks) {
    const Configuration& config = account.Config();
    const ArenaData& arena = *FindById(config.ArenaConfig.ArenaData, duel.ArenaId);
    int& points = page.points[arena.Id];
    int trophies = 0;
    switch (duel.MatchResult) {
        case MatchResult::Win:
            page.coins += duel.Stakes->Prize;
            trophies = arena.RatingWon;
            break;
        case MatchResult::Draw: page.coins += duel.Stakes->EntryFee; break;
        // Nobody loses more than he has in this arena: with 3 points and a RatingLost of 5 he
        // loses 3, in points and trophies alike.
        case MatchResult::Lose: trophies = -std::min(arena.RatingLost, points);
    }
    points += trophies;
    page.trophies += trophies;
    // Coins and trophies are booked by now; from here on it is the quest. A Length of 24 ends it
    // 24 * 3'600'000 = 86'400'000 ms after its start, and a duel that ends at exactly that time is
    // too late.
    if (duel.WasNeverPlayed || !page.quest ||
        duel.EndTimeEpoch >= page.quest->StartedAtEpoch + page.quest->Length * hour)
        return;
    for (DailySubquest& subquest : page.quest->Subquests) {
        if (subquest.IsDone()) continue;
        subquest.Progress =
            std::min(subquest.Target,
                     subquest.Progress + GainOf(subquest, duel, bricks, duel.Stakes->Prize,
                                                duel.PlayerInfo.BallId == config.GameConfigs.DefaultBallId));
        // After GainOf, which would otherwise take this arena for one already won in.
        if (duel.MatchResult == MatchResult::Win) subquest.ProgressHelpers.push_back(duel.ArenaId);
    }
}

std::vector<std::string> Ledger::Audit(Account& account) {
    const Page now = Read(account);
    const bool knowsCoins = std::exchange(_knowsCoins, true);
    // The fresh page becomes the base even if faults are found, so that one difference isn't
    // reported again by the next audit.
    std::optional<Page> expected = std::exchange(_last, now);
    if (!expected || expected->account != now.account) return {};

    // Known just as a sum since the last audit: the first duel found to have ended gets them, and
    // those after it get 0.
    int bricks = now.bricks - expected->bricks;
    for (const auto& [start, duel] : now.duels) {
        const GameLog& before = expected->duels[start];  // an empty one if it has just begun
        if (before.StartTimeEpoch == 0) expected->coins -= duel.Stakes->EntryFee;
        // If its end was booked before, BookEnd won't see it again, so the defeat is undone here:
        // a RankChange of -5 gives back 5 trophies and 5 points.
        if (before.MatchResult == MatchResult::Lose && duel.MatchResult == MatchResult::Draw) {
            expected->coins += duel.Stakes->EntryFee;  // the other player hasn't won either, as it turns out
            expected->trophies -= before.RankChange;
            expected->points[duel.ArenaId] -= before.RankChange;
        }
        if (duel.EndTimeEpoch == 0 || before.EndTimeEpoch != 0) continue;
        BookEnd(*expected, account, duel, std::exchange(bricks, 0));
    }
    std::vector<std::string> faults;
    auto compare = [&](const char* what, const auto& is, const auto& shouldBe) {
        if (is != shouldBe)
            faults.push_back(
                Concat("The server's books have ", what, " ", is, " and should have ", shouldBe));
    };
    if (knowsCoins) compare("coins", now.coins, expected->coins);
    compare("trophies", now.trophies, expected->trophies);
    if (now.quest && expected->quest && IsSameQuest(*now.quest, *expected->quest))
        compare("quests", ProgressOf(*now.quest), ProgressOf(*expected->quest));
    return faults;
}
