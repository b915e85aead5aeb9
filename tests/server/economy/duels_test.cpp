/*
 * Plays duels and daily quests against a test server through the calls a game would send, then
 * compares the answers with the balances, statistics and records the server keeps. A start takes
 * the fee and answers with a time, and the end has to bring that time back, so it serves as the
 * name of the duel. Quests are moved forward here by ending duels, which is why their fixture
 * builds on the one for duels. Expected fees and prizes of a duel come from the configuration.
 * Between a start and its end a test may change that configuration, skip time or restart the
 * server.
 */
#include <set>
#include "protocol/functions/quests.h"
#include "protocol/functions/shop.h"
#include "server/storage/database.h"
#include "tests/server/economy/economy_test.h"

using namespace cloud;
using enum MatchResult;

namespace {
class ServerDuels : public EconomyTest {
protected:
    // Both refer into the fixture's own configuration, which Reconfigure doesn't read again. So
    // they keep the first figures even after the server has got new ones.
    const ArenaData& first = config.ArenaConfig.ArenaData[0];
    const ArenaData& next = config.ArenaConfig.ArenaData[1];

    // An index beyond the stored list makes at() throw, which fails the test instead of reading
    // past the end.
    ArenaProgress Progress(int index) {
        return Stored<std::vector<ArenaProgress>>("ArenasProgress").at(index);
    }
    // Expects a player without trophies, because it counts them from zero. The coins pay the fees
    // on the way.
    void UnlockNextArena() {
        SetBalance("SC", 100'000);
        // Each round checks that the arena is still locked before the win that may open it. With
        // 30 trophies a win and 100 needed, it would play at 0, 30, 60 and 90, which makes four
        // wins.
        for (int wins = 0; wins * first.RatingWon < next.UnlockAtRating; ++wins) {
            EXPECT_FALSE(Progress(1).Unlocked);
            Play(Win);
        }
    }
    // Its log didn't tell the stakes.
    void LetAnOlderVersionHaveBegun(int64_t start) {
        // Takes the stakes out of the log stored with this duel, so its end can't read them there
        // and has to use the configuration of that moment.
        server.WithAccount(player.id, [&](Account& account) {
            account.Db().Run("UPDATE duels SET log = json_remove(log, '$.Stakes') WHERE started_at = ?",
                             start);
        });
    }
};

class ServerQuests : public ServerDuels {
protected:
    // Reads the stored record without a call for a quest, which might give a new one.
    DailyQuest Quest() { return Stored<DailyQuest>("DailyQuest"); }
    // Replaces the quest by one that starts now, and lets a test choose kinds, progress and goals.
    // The prizes go by how many subquests are done, not by which: the first done pays 10 SC, the
    // second 20 SC, the third 3 HC.
    void SetQuest(std::vector<DailySubquest> subquests) {
        Store("DailyQuest",
              DailyQuest{subquests, {{1, 10, "SC"}, {2, 20, "SC"}, {3, 3, "HC"}}, server.Now(), 24});
    }
};
}  // namespace

TEST_F(ServerDuels, AStartTakesTheFeeAndABall) {
    int coins = Coins();
    Give("Ball_Yarn", 1);
    Give("PowerUp_StepBack", 1);
    // The call claims a foreign id for the player. The server has to put his own in its place,
    // while the name of the opponent is kept as sent.
    GameLog log =
        player.Call(StartGame{"arena_1", {.Id = "other", .BallId = "Ball_Yarn"}, {.DisplayName = "Bo"}})
            .GameLog.value();
    EXPECT_EQ(log.PlayerInfo.Id, player.id);
    EXPECT_EQ(log.OpponentInfo.DisplayName, "Bo");
    // The clock stands still, yet the four starts need four different times, or an end couldn't
    // tell which duel it means. The second one asks for the yarn ball that the first has used up,
    // and is begun all the same.
    std::set starts{log.StartTimeEpoch, Start("arena_1", "Ball_Yarn"), Start(),
                    Start("arena_1", "PowerUp_StepBack")};
    EXPECT_EQ(starts.size(), 4u);
    EXPECT_EQ(Coins(), coins - 4 * first.EntryFee);
    EXPECT_EQ(Statistic("GamesPlayed"), 4);
    // Only the yarn ball is used up, from 1 to 0 and not below. The white one stays however often
    // it is played, and a power-up named as the ball isn't taken.
    EXPECT_EQ((std::array{Count("Ball_Yarn"), Count("Ball_White"), Count("PowerUp_StepBack")}),
              (std::array{0, 1, 1}));

    // One coin short is already too little.
    SetBalance("SC", first.EntryFee - 1);
    ExpectRefused(StartGame{"arena_1"});
    ExpectRefused(StartGame{"arena_9"});
}

TEST_F(ServerDuels, ALockedArenaOpensForAFriendOrByTrophies) {
    SetBalance("SC", 100'000);
    TestPlayer other(server);
    StartGame withOther{"arena_2", {}, {.Id = other.id}};
    ExpectRefused(withOther);
    server.WithAccount(player.id, [&](Account& account) {
        // A friendship is two rows, one for each direction, so the same two numbers are inserted
        // in both orders.
        account.Db().Run("INSERT INTO friends (account, friend) VALUES (?1, ?2), (?2, ?1)", account.Row(),
                         account.Other(other.id)->Row());
    });
    EXPECT_EQ(player.Call(withOther).Status, 0);
    // The friend opens the arena only for duels with him; against the bot it stays locked until
    // the trophies suffice.
    ExpectRefused(StartGame{"arena_2", {}, {.Id = "BOT"}});

    UnlockNextArena();
    SetBalance("HC", 1000);
    EXPECT_EQ(player.Call(BuyChest{"Chest_Gold", 2}).Status, 0);
    EXPECT_EQ(Play(Lose, 0, "arena_2").GameLog.value().RankChange, 0);  // he has no points there
}

TEST_F(ServerDuels, AnEndBooksByItsResult) {
    // The cases run in this order on one account and build on each other. The first defeat costs
    // no trophies, as there are none to lose; the last costs RatingLost, as two wins came before.
    // The draw breaks the row of wins, so the win after it makes a streak of 1, not 2.
    struct Case {
        MatchResult result;
        int coins, trophies, streak;
    } cases[] = {{Lose, 0, 0, 0},
                 {Win, first.Prize, first.RatingWon, 1},
                 {Draw, first.EntryFee, 0, 0},
                 {Win, first.Prize, first.RatingWon, 1},
                 {Lose, 0, -first.RatingLost, 0}};
    for (auto [result, coins, trophies, streak] : cases) {
        int coinsBefore = Coins(), trophiesBefore = Statistic("RankingPoints");
        auto end = Play(result, 7);
        EXPECT_EQ(end.GameLog.value().MatchResult, result);
        EXPECT_EQ(end.GameLog->RankChange, trophies);
        EXPECT_EQ(end.Lootbox.has_value(), result == Win);
        // Play pays the fee at its start and gets the case's coins at its end. A draw therefore
        // leaves the balance as it was, and a win adds the prize less the fee.
        EXPECT_EQ(Coins(), coinsBefore - first.EntryFee + coins);
        EXPECT_EQ(Statistic("RankingPoints"), trophiesBefore + trophies);
        EXPECT_EQ(Statistic("WinStreak"), streak);
    }
    EXPECT_EQ(Statistic("GamesWon"), 2);
    EXPECT_EQ(Statistic("SoftCurrencyWon"), 2 * first.Prize);
    // This keeps the highest value reached, so the defeat at the end doesn't lower it.
    EXPECT_EQ(Statistic("MaxRank"), 2 * first.RatingWon);
    // Five duels with 7 bricks each, whatever their result.
    EXPECT_EQ(Statistic("BricksDestroyed"), 35);
    // All five were played in the first arena, so its trophies equal those of the whole account;
    // two of the five were won.
    EXPECT_EQ(ToJson(Progress(0)), ToJson(ArenaProgress{"arena_1", true, Statistic("RankingPoints"), 5, 2}));
}

// Not what the host has made of it since.
TEST_F(ServerDuels, EachPaysWhatItSaidWhenItBegan) {
    SetBalance("SC", 1000);
    TestPlayer rival(server);
    struct Case {
        const char* name;
        MatchResult result;
        std::string opponent;
        bool hasOlderBegunIt;
        Stakes stakes;
    };
    // Copies only the stakes out of the arena's data. Tripled, they can't be mistaken for the old
    // ones: a fee of 10 would become 30.
    Stakes today = first;
    for (int* coins : {&today.EntryFee, &today.Prize, &today.Recovery}) *coins *= 3;
    std::vector<Case> cases;
    // Three results in three situations make nine duels. Those with stakes in their log expect the
    // old figures, those without them the new ones.
    for (MatchResult result : {Win, Draw, Lose})
        cases.insert(cases.end(), {{"against the bot", result, "BOT", false, first},
                                   {"against a person", result, rival.id, false, first},
                                   {"begun by an older version", result, "BOT", true, today}});
    // All nine are begun before the configuration changes, so each has paid the old fee.
    std::vector<int64_t> starts;
    for (const Case& each : cases)
        starts.push_back(
            player.Call(StartGame{"arena_1", {}, {.Id = each.opponent}}).GameLog->StartTimeEpoch);
    for (size_t i = 0; i < cases.size(); ++i)
        if (cases[i].hasOlderBegunIt) LetAnOlderVersionHaveBegun(starts[i]);
    ArenaConfigs arenas = config.ArenaConfig;
    // Assigns through the base, which changes the stakes and leaves the rest of the arena as it
    // was.
    static_cast<Stakes&>(arenas.ArenaData[0]) = today;
    Reconfigure("ArenaConfig", arenas);

    for (size_t i = 0; i < cases.size(); ++i) {
        const auto& [name, result, opponent, hasOlderBegunIt, stakes] = cases[i];
        SCOPED_TRACE(Concat(name, " ", int(result)));
        // Read anew for each case, after the fee was taken, so the difference is what this one end
        // has paid.
        const int coins = Coins(), won = Statistic("SoftCurrencyWon");
        player.Call(End(starts[i], result));
        EXPECT_EQ(Coins() - coins, result == Win ? stakes.Prize : result == Draw ? stakes.EntryFee : 0);
        EXPECT_EQ(Statistic("SoftCurrencyWon") - won, result == Win ? stakes.Prize : 0);
        server.WithAccount(player.id, [&](Account& account) {
            // A defeat pays nothing at once, but the row of the duel notes what can be recovered
            // later. It must come from the same stakes as the prize, and stay 0 after a win or a
            // draw.
            EXPECT_EQ(account.Db().Number("SELECT recovery FROM duels WHERE started_at = ?", starts[i]),
                      result == Lose ? stakes.Recovery : 0);
        });
    }
    const int coins = Coins();
    Start();
    EXPECT_EQ(Coins(), coins - today.EntryFee) << "the next one costs what the host says now";
}

// The host may close or remove it while somebody plays there, also by the update of an older version.
TEST_F(ServerDuels, OneWhoseArenaHasGoneGivesBackItsFee) {
    const int coins = Coins();
    // Three fees are paid while the arena is still open.
    const int64_t older = Start(), closed = Start(), removed = Start();
    LetAnOlderVersionHaveBegun(older);
    // A win is reported, but the duel is booked as a draw, which returns the fee in place of the
    // prize.
    auto expectFeeOf = [&](int64_t start) {
        EXPECT_EQ(player.Call(End(start, Win)).GameLog.value().MatchResult, Draw);
    };
    ArenaConfigs arenas = config.ArenaConfig;
    arenas.ArenaData[0].IsEnabled = false;
    Reconfigure("ArenaConfig", arenas);
    // The arena is disabled but still listed here. The duel without stakes in its log has to end
    // now, while the configuration can still tell its fee.
    expectFeeOf(older);
    expectFeeOf(closed);
    arenas.ArenaData.erase(arenas.ArenaData.begin());
    Reconfigure("ArenaConfig", arenas);
    // The arena is no longer listed, so the fee has to come from the log of the duel itself.
    expectFeeOf(removed);
    // Three fees went out and three came back.
    EXPECT_EQ(Coins(), coins);
}

TEST_F(ServerDuels, AnEndNeedsItsOwnStartAndIsBookedOnce) {
    int64_t start = Start();
    // Wrong are, in this order: no start, a start that isn't his, a result of 2, a negative number
    // of bricks, too many of them, a statistic that a game may not report, and one that is given
    // twice. The two 9000 are each below the 10'001 refused above, but make 18'000 together. None
    // of these may use up the start, because the true end still has to succeed afterwards.
    for (const EndGame& wrong : {End(0, Win),
                                 End(start + 1, Win),
                                 End(start, MatchResult(2)),
                                 End(start, Win, -1),
                                 End(start, Win, 10'001),
                                 {start, 1, {{"RankingPoints", 5}}},
                                 {start, 1, {{"BricksDestroyed", 9000}, {"BricksDestroyed", 9000}}}})
        ExpectRefused(wrong);
    // The start belongs to the first player, so nobody else can end it.
    EXPECT_EQ(TestPlayer(server).Call(End(start, Win)).Status, 2);

    std::string answer = ToJson(player.Call(End(start, Win)));
    std::string books = ToJson(InfoOf(player));
    server.Restart();
    // The repeat tells another result and other bricks, but gets the first answer word for word.
    // The restart in between shows that the answer was stored and not just held in memory.
    EXPECT_EQ(ToJson(player.Call(End(start, Draw, 50))), answer);
    EXPECT_EQ(ToJson(InfoOf(player)), books);
}

TEST_F(ServerDuels, OneThatWasLeftIsJudgedByWhatTheServerKnows) {
    TestPlayer rival(server);
    // The start is 0 as a placeholder; the lambda below fills in the real one.
    const EndGame left{0, int(Lose), {}, true};
    // Takes the report by value, so one report can be sent for several duels without keeping the
    // time of the last.
    auto end = [](TestPlayer& player, int64_t start, EndGame report) {
        report.StartTimeEpoch = start;
        return player.Call(report).GameLog.value().MatchResult;
    };
    auto restart = [this] { server.Restart(); };
    auto sleep = [this](double seconds) { return [=, this] { server.Skip(seconds); }; };
    // The result is the one for the player, who leaves in each case. What the rival has told
    // decides first, even across a restart: his win is the player's defeat, and his defeat or
    // leaving is the player's win. Without his word the player loses, unless the server was away
    // or slept and may have missed it. A jump of 25 seconds still counts as being there, one of 55
    // as sleep.
    struct Case {
        const char* name;
        std::optional<EndGame> rivalsReport;
        std::function<void()> mishap;
        MatchResult result;
    } cases[] = {{"the rival has won", End(0, Win), restart, Lose},
                 {"he has surrendered", End(0, Lose), sleep(0), Win},
                 {"he has left it, and lost", left, sleep(0), Win},
                 {"nobody has told, and the server was there", {}, sleep(25), Lose},
                 {"it was away", {}, restart, Draw},
                 {"it has slept", {}, sleep(55), Draw}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // An hour lies between the cases, so their duels aren't close in time to those of the case
        // before.
        server.Skip(3600);
        int64_t own = player.Call(StartGame{"arena_1", {}, {.Id = rival.id}}).GameLog.value().StartTimeEpoch;
        server.Skip(2);
        // The two sides start separately, two seconds apart, and each gets a time of his own. The
        // server has to find out that both mean the same duel.
        int64_t his = rival.Call(StartGame{"arena_1", {}, {.Id = player.id}}).GameLog.value().StartTimeEpoch;
        server.Skip(2);
        if (each.rivalsReport) end(rival, his, *each.rivalsReport);
        each.mishap();
        EXPECT_EQ(end(player, own, left), each.result);
        // A win reported later doesn't change the judgement.
        EXPECT_EQ(end(player, own, End(0, Win)), each.result) << "it is judged once";
    }
    // The rival plays and loses a duel that the player hasn't started. If this defeat counted for
    // the player's start 20 seconds later, leaving that one would give him a win, as in the second
    // case above.
    end(rival, rival.Call(StartGame{"arena_1", {}, {.Id = player.id}}).GameLog.value().StartTimeEpoch,
        End(0, Lose));
    server.Skip(20);
    int64_t again = player.Call(StartGame{"arena_1", {}, {.Id = rival.id}}).GameLog.value().StartTimeEpoch;
    server.Skip(2);
    EXPECT_EQ(end(player, again, left), Lose) << "the rival has told the end of the duel before it";

    server.Skip(3600);
    again = player.Call(StartGame{"arena_1", {}, {.Id = rival.id}}).GameLog.value().StartTimeEpoch;
    int64_t his = rival.Call(StartGame{"arena_1", {}, {.Id = player.id}}).GameLog.value().StartTimeEpoch;
    server.Skip(2);
    server.Restart();
    // With the server away and no word from either, the first to report gets a draw. The other
    // must then get a draw too, even though he admits a defeat, or the two books would disagree.
    EXPECT_EQ(end(rival, his, left), Draw);
    EXPECT_EQ(end(player, again, End(0, Lose)), Draw) << "nobody has won it";

    int64_t againstBot = Start();
    server.Skip(2);
    server.Restart();
    EXPECT_EQ(end(player, againstBot, left), Lose) << "the bot needs no server";
}

TEST_F(ServerDuels, AStartWhoseAnswerWasLostIsNamedByItsMessage) {
    int coins = Coins();
    // The answer is dropped, so the player knows the name of his message but not the time of the
    // start. The fee is gone nevertheless.
    player.Try(StartGame{"arena_1", {}, {.Id = "BOT"}}, "lost");
    EXPECT_EQ(Coins(), coins - first.EntryFee);
    // Without a result the end is a draw and returns the fee. The second round gets the same
    // result and no second fee, which the balance below shows.
    for (int times = 0; times < 2; ++times)
        EXPECT_EQ(player.Call(EndGame{.StartId = "lost"}).GameLog.value().MatchResult, Draw);
    EXPECT_EQ(Coins(), coins);

    // Here the end overtakes its start. There is no duel to answer with yet, but the server has to
    // remember the name, so that the start arriving later costs nothing.
    EXPECT_FALSE(player.Call(EndGame{.StartId = "late"}).GameLog);
    player.Try(StartGame{"arena_1", {}, {.Id = "BOT"}}, "late");
    EXPECT_EQ(Coins(), coins) << "nobody plays that duel any more";

    player.Try(ClaimFreeChest{}, "another call");
    // Refused are the name of a call that began no duel, the name of the message itself, an empty
    // one and one of 65 characters. Each try has a message name of its own, so none is taken for a
    // repeat of another.
    for (auto [message, wrong] : {std::pair("1", std::string("another call")),
                                  {"2", std::string("2")},
                                  {"3", std::string()},
                                  {"4", std::string(65, 'x')}})
        EXPECT_EQ(player.Try(EndGame{.StartId = wrong}, message).error.value().Code,
                  ErrorCode::InvalidArguments)
            << wrong;
}

// Its fee comes back with any draw, the ball only if nobody has played with it. Then the row of wins goes on,
// and it counts as no duel.
TEST_F(ServerDuels, OneThatNeverBeganGivesBackTheBallThatItUsedUp) {
    // Above zero, so a row that is broken can be told from one that goes on.
    constexpr int streak = 3;
    // The number used stands for three things at once: balls gone, duels counted, and whether the
    // row of wins was broken. A draw without bricks counts as never begun if the player left it,
    // but as played if he didn't. With 30 bricks it was played, whatever the last flag claims.
    // Nothing is returned for a ball that isn't used up or that he didn't have.
    struct Case {
        const char* name;
        std::string ball;
        EndGame report;
        int used;
        const char* returned = nullptr;
    } cases[] = {{"it was left before it began", "Ball_Yarn", {.WasNeverPlayed = true}, 0, "Ball_Yarn"},
                 {"it began only to be ended",
                  "Ball_Yarn",
                  {0, int(Draw), {{"BricksDestroyed", 0}}, true, {}, {}, true},
                  0,
                  "Ball_Yarn"},
                 {"an older game has left it before it began", "Ball_Yarn", {}, 0, "Ball_Yarn"},
                 {"it began in an older game only to be ended",
                  "Ball_Yarn",
                  {0, int(Draw), {{"BricksDestroyed", 0}}, true},
                  0,
                  "Ball_Yarn"},
                 {"it was played", "Ball_Yarn", End(0, Draw), 1},
                 {"it was played, whatever a fake says",
                  "Ball_Yarn",
                  {0, int(Draw), {{"BricksDestroyed", 30}}, {}, {}, {}, true},
                  1},
                 {"it was lost", "Ball_Yarn", {0, int(Lose), {}, true}, 1},
                 {"he has that ball for ever", "Ball_White", {}, 0},
                 {"he had none of it", "Ball_Acorn", {}, 0}};
    TestPlayer rival(server);
    Give("Ball_Yarn", 10);
    for (Case& each : cases) {
        SCOPED_TRACE(each.name);
        // Has to be read before the start, which already takes the ball.
        const int before = Count(each.ball), games = Statistic("GamesPlayed");
        // Set again for each case, because one that was played leaves it at 0.
        server.WithAccount(player.id, [&](Account& account) { account.SetStatistic("WinStreak", streak); });
        each.report.StartTimeEpoch =
            player.Call(StartGame{"arena_1", {.BallId = each.ball}, {.Id = rival.id}})
                .GameLog.value()
                .StartTimeEpoch;
        // The second round repeats the report after a restart. It must name the same ball again
        // without adding another to the inventory.
        for (int times = 0; times < 2; ++times) {
            const auto end = player.Call(each.report);
            EXPECT_EQ(end.ReturnedBall.value_or("none"), each.returned ? each.returned : "none");
            EXPECT_EQ(Count(each.ball), before - each.used);
            EXPECT_EQ(Statistic("WinStreak"), each.used ? 0 : streak);
            EXPECT_EQ(Statistic("GamesPlayed"), games + each.used);
            server.Restart();
        }
    }
}

TEST_F(ServerDuels, WinsFillTheFreeSlotsAndTheLogKeepsTheNewest) {
    // Slot 0 is listed but empty, slot 1 is taken, and 2 and 3 aren't listed at all, which also
    // means free. So three wins fill 0, 2 and 3.
    Store("ChestSlotsData", std::vector<ChestSlotData>{{0}, {1, "Chest_Gold", 1}});
    for (int slot : {0, 2, 3}) EXPECT_EQ(Play(Win).Lootbox.value().Id, slot);
    int64_t slow = Start();
    for (int i = 0; i < 20; ++i) Play(Draw);
    // With no slot free the win still counts; only the chest is missing, and the status tells why.
    auto full = player.Call(End(slow, Win));
    EXPECT_FALSE(full.Lootbox);
    EXPECT_EQ(full.LootboxStatus, 1);

    // A duel that is still open doesn't appear in the log.
    Start();
    auto logs = Stored<std::vector<GameLog>>("GameQueue");
    ASSERT_EQ(logs.size(), 20u);
    // The log goes by the end and not by the start. After the slow one began, 20 draws got the
    // times slow + 1 to slow + 20, and the slow one ended last. That makes 21 for 20 places, so
    // slow + 1 drops out and slow stands at the back.
    EXPECT_EQ(logs.front().StartTimeEpoch, slow + 2);
    EXPECT_EQ(logs.back().StartTimeEpoch, slow);
}

// A person can be invited for as long as he stands there.
TEST_F(ServerDuels, TheLogKeepsTheLastDuelWithEachOpponentWhateverCameAfterIt) {
    SetBalance("SC", 100'000);
    auto playWith = [&](const std::string& id) {
        int64_t start = player.Call(StartGame{"arena_1", {}, {.Id = id}}).GameLog.value().StartTimeEpoch;
        player.Call(End(start, Draw));
        return start;
    };
    auto opponents = [&] {
        std::vector<std::string> ids;
        for (const GameLog& duel : Stored<std::vector<GameLog>>("GameQueue"))
            ids.push_back(duel.OpponentInfo.Id);
        return ids;
    };
    playWith("ada");
    playWith("bob");
    int64_t last = playWith("ada");
    for (int i = 0; i < 100; ++i) Play(Draw);
    // The 20 newest are all against the bot. Before them stand the last duels with bob and with
    // ada, in the order they were played; the first one with ada is gone.
    std::vector<std::string> expected(22, "BOT");
    expected[0] = "bob", expected[1] = "ada";
    EXPECT_EQ(opponents(), expected);
    EXPECT_EQ(Stored<std::vector<GameLog>>("GameQueue")[1].StartTimeEpoch, last);

    for (int i = 0; i < 60; ++i) playWith(std::to_string(i));
    // Sixty more opponents would each keep a duel, but the whole log ends at 50 and drops the
    // oldest.
    EXPECT_EQ(opponents().size(), 50u);
    EXPECT_EQ(opponents().back(), "59");
}

TEST_F(ServerDuels, TheTutorialPaysOnceAndItsChestPaysAnUpgrade) {
    EXPECT_FALSE(Play(Lose, 0, "arena_tutorial").Lootbox);
    // Begun before the win, so it is still open when the tutorial closes.
    int64_t spare = Start("arena_tutorial");
    EXPECT_EQ(ToJson(Play(Win, 0, "arena_tutorial").Lootbox), ToJson(ChestSlotData{0, "Chest_Tutorial", 1}));
    ExpectRefused(StartGame{"arena_tutorial"});
    // The first win also closes duels begun earlier, or each spare start would bring another
    // chest.
    ExpectRefused(End(spare, Win));

    // With no coins left, the upgrade below can be paid only from what the chest gives.
    SetBalance("SC", 0);
    player.Call(StartOpeningSlotChest{0});
    server.Skip(5);
    player.Call(ClaimSlotChest{0});
    EXPECT_EQ(player.Call(UpgradeAvatar{"wolvane"}).Status, 0);
}

TEST_F(ServerDuels, OnlyTheLastDefeatIsRecoveredAndOnlyOnce) {
    ExpectRefused(WatchAdRecoverCoins{});
    Play(Lose);
    Play(Win);
    // The defeat is no longer the last duel, so its coins are lost for good.
    ExpectRefused(WatchAdRecoverCoins{});
    // Here the order of the starts decides, unlike in the log. The slow duel began before the
    // defeat, so its win, though told later, doesn't take the defeat's place. Neither does the
    // open duel begun after it.
    const int64_t slow = Start();
    Play(Lose);
    player.Call(End(slow, Win));  // its end is known only now
    Start();
    int coins = Coins();
    EXPECT_EQ(player.Call(WatchAdRecoverCoins{}).RecoveredCoins, first.Recovery);
    EXPECT_EQ(Coins(), coins + first.Recovery);
    ExpectRefused(WatchAdRecoverCoins{});
}

// He plays at about eight: half an hour sooner on one evening, and half an hour later on the next.
TEST_F(ServerQuests, EachEveningHasThreeDifferentSubquestsThatThePlayerCanFulfil) {
    // A quest lasts less than a day, so a player who comes an hour earlier than the day before
    // still finds a new one.
    constexpr double hour = 3600, length = 20 * hour;
    std::set<std::string> given;
    for (int evening = 0; evening < 20; ++evening) {
        const std::string unanswered = Concat("evening ", evening);
        // The quest is given although its answer is dropped. The next call then has to return that
        // quest.
        player.Try(GetNewDailyQuest{}, unanswered);
        DailyQuest quest = player.Call(GetNewDailyQuest{}).Quest.value();
        EXPECT_EQ(quest.StartedAtEpoch, server.Now());
        EXPECT_EQ(quest.Prizes.size(), 3u);
        std::set<std::string> kinds;
        for (const DailySubquest& subquest : quest.Subquests) kinds.insert(subquest.Id);
        ASSERT_EQ(kinds.size(), 3u);

        DailyQuest changed = player.Call(RerollDailySubquest{quest.Subquests[1].Id}).Quest.value();
        // The new kind must differ from all three, also from the one it replaces.
        EXPECT_TRUE(kinds.insert(changed.Subquests[1].Id).second);
        given.merge(kinds);
        // Repeating the evening's first message brings the quest as it is now, with the exchanged
        // subquest, and not as it was first given.
        EXPECT_THAT(player.Try(GetNewDailyQuest{}, unanswered).result.value_or(""),
                    testing::HasSubstr(ToJson(changed)));
        server.Skip(length - 2);
        EXPECT_EQ(ToJson(player.Call(GetNewDailyQuest{}).Quest), ToJson(changed));
        // Together with the skip above this makes a day and an hour after even evenings, and a day
        // less an hour after odd ones. So the gaps are 25 and 23 hours, both longer than the 20 of
        // a quest.
        server.Skip(day + (evening % 2 ? -hour : hour) - length + 2);
    }
    // Twenty evenings are enough to see six kinds. The one that needs different arenas is missing,
    // because this player has only the first one open.
    EXPECT_EQ(given.size(), 6u);
    EXPECT_FALSE(given.contains("WinXTimesDifferentArenas"));
}

TEST_F(ServerQuests, DuelsCountForEachKind) {
    // Has to come before the quest is set, or the wins that open the arena would count for it.
    UnlockNextArena();
    SetQuest({{"WinXTimes", 0, 9},
              {"WinXTimesRow", 0, 9},
              {"WinXTimesRow", 0, 2},
              {"WinXTimesStarterBall", 0, 9},
              {"WinXTimesDifferentArenas", 0, 9},
              {"PlayXTimes", 0, 9},
              {"CollectCoinsXTimes", 0, 9999},
              {"DestroyXBlocks", 0, 35}});
    Play(Win, 10);
    Play(Win, 10, "arena_1", "Ball_Yarn");
    Play(Draw, 10);
    Play(Win, 10, "arena_2");
    // The quest is over after a day, so the win that follows adds nothing.
    server.Skip(day);
    Play(Win, 10);
    std::vector<int> progress;
    for (const DailySubquest& subquest : Quest().Subquests) progress.push_back(subquest.Progress);
    // Of four duels three were won. The draw ends the first row at 2, and the win after it makes
    // 1; the row with a goal of 2 was fulfilled before and keeps it. One win was with the yarn
    // ball, which leaves 2 for the starter ball. Both arenas saw a win. The 40 bricks are cut to
    // the goal of 35.
    EXPECT_THAT(progress, testing::ElementsAre(3, 1, 2, 2, 2, 4, 2 * first.Prize + next.Prize, 35));
}

TEST_F(ServerQuests, ADuelThatWasNeverPlayedCountsForNone) {
    // The row stands at 2 of 3, so both a step forward and a reset would show.
    SetQuest({{"WinXTimesRow", 2, 3}, {"PlayXTimes", 0, 9}});
    player.Call(EndGame{.StartTimeEpoch = Start(), .WasNeverPlayed = true});
    EXPECT_EQ(Quest().Subquests[0].Progress, 2);
    EXPECT_EQ(Quest().Subquests[1].Progress, 0);
    // A draw that was played does break the row, in contrast to the duel before.
    Play(Draw);
    EXPECT_EQ(Quest().Subquests[0].Progress, 0);
}

TEST_F(ServerQuests, PrizesAreClaimedOnceAlsoAfterTheEnd) {
    ExpectRefused(ClaimDailyQuestReward{});
    SetQuest({{"DestroyXBlocks", 0, 10}, {"WinXTimes", 0, 1}, {"PlayXTimes", 0, 1}});
    ExpectRefused(ClaimDailyQuestReward{});
    // A draw without bricks fulfils only the subquest for playing, so just the first prize is due.
    Play(Draw);
    EXPECT_EQ(player.Call(ClaimDailyQuestReward{}).SCReward, 10);
    ExpectRefused(ClaimDailyQuestReward{});

    // This win with 10 bricks fulfils the other two, and both prizes are left unclaimed.
    Play(Win, 10);
    server.Skip(2 * day);
    // Two days later the old quest is still answered, because a new one would take the waiting
    // prizes away.
    EXPECT_LT(player.Call(GetNewDailyQuest{}).Quest->StartedAtEpoch, server.Now());
    int coins = Coins(), bucks = Bucks();
    auto claim = player.Call(ClaimDailyQuestReward{});
    EXPECT_EQ((std::array{claim.SCReward, claim.HCReward, Coins() - coins, Bucks() - bucks}),
              (std::array{20, 3, 20, 3}));
    // Nothing waits any more, so now a new quest begins.
    EXPECT_EQ(player.Call(GetNewDailyQuest{}).Quest->StartedAtEpoch, server.Now());
}

TEST_F(ServerQuests, OneOpenSubquestOfARunningQuestCanBeExchanged) {
    ExpectRefused(RerollDailySubquest{"WinXTimes"});
    // One is open at 9 of 10, one is done, and one is untouched.
    SetQuest({{"DestroyXBlocks", 9, 10}, {"PlayXTimes", 1, 1}, {"WinXTimes", 0, 1}});
    for (const char* kind : {"PlayXTimes", "WinXTimesRow"})
        ExpectRefused(RerollDailySubquest{kind});  // done, and none of his
    const DailyQuest quest = player.Call(RerollDailySubquest{"DestroyXBlocks"}).Quest.value();
    EXPECT_TRUE(quest.RerollUsed);
    // The progress of 9 isn't carried over to the new kind.
    EXPECT_EQ(quest.Subquests[0].Progress, 0);
    // This one is open too, but the quest allows a single exchange.
    ExpectRefused(RerollDailySubquest{"WinXTimes"});

    // A new quest whose exchange is unused, so the refusal below comes from its end alone.
    SetQuest({{"DestroyXBlocks", 0, 10}});
    server.Skip(day);
    ExpectRefused(RerollDailySubquest{"DestroyXBlocks"});
}
