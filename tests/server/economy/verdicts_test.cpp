/*
 * Plays out the ways in which two players can leave a duel, and checks which result the server
 * gives to each. Typically both enter a room, each pays and starts the game, and then their lines
 * are closed, killed or silenced while the test moves the server's time by hand. After that the
 * players report an ending, and the results are read back from both accounts. A report can be
 * refused while the opponent may still return, so time often has to pass first. The start time
 * noted in Begin ties reports and results to the latest duel.
 */
#include "backend/line/server_route.h"
#include "protocol/player/record_keys.h"
#include "protocol/rooms/room_messages.h"
#include "server/backend/transaction.h"
#include "server/economy/arenas.h"
#include "server/storage/database.h"
#include "tests/server/economy/economy_test.h"

using namespace cloud;
using enum MatchResult;

namespace {
// Two players who meet in a room and begin a duel, and what becomes of it.
class LeftDuels : public EconomyTest {
protected:
    static constexpr auto Ada = 0, Bea = 1;
    const ArenaData& arena = config.ArenaConfig.ArenaData[0];

    // Plenty of coins, since one test pays the fee for dozens of duels in a row. Trophies and
    // ranking points start equal because Results expects them to stay so.
    void SetUp() override {
        for (TestPlayer& each : players)
            server.WithAccount(each.id, [](Account& account) {
                account.AddBalance("SC", 10'000);
                account.SetStatistic(PlayerStatisticName::Trophies, 500);
                auto arenas = ArenasOf(account);
                arenas.at(0).RankingPoints = 500;
                account.SetRecord(PlayerDataType::ArenasProgress, arenas);
            });
    }

    void Meet() {
        FindEachOther();
        for (int who : {Ada, Bea}) Begin(who);
    }
    void FindEachOther() {
        // A new name each time, so that nobody lands in the room of an earlier duel.
        room = Concat("duel ", ++meetings);
        for (int who : {Ada, Bea}) {
            TestPlayer& player = players[who];  // the server may have restarted since his last login
            player.ticket = player.Call(direct::LoginWithDeviceId{player.deviceId}).SessionTicket;
            Enter(who);
        }
    }
    void Begin(int who) {
        // Noted before StartGame, so that the fee is part of the gain that Results computes.
        coins[who] = InfoOf(players[who]).Balances["SC"];
        trophies[who] = InfoOf(players[who]).Statistics[PlayerStatisticName::Trophies];
        starts[who] = players[who]
                          .Call(StartGame{"arena_1", {}, {.Id = players[1 - who].id}})
                          .GameLog.value()
                          .StartTimeEpoch;
        Pass(1);
    }
    void Enter(int who) {
        // Replaces the line he had. After Silence the old one lives on in silent, so the server
        // may then see two lines of the same player.
        lines[who] = server.Route()->Open(rooms::serviceName);
        Say(who, {.op = rooms::Operation::Login,
                  .username = players[who].id,
                  .token = players[who].Call(direct::GetRoomToken{}).Token,
                  .appId = "game"});
        Say(who, {.op = rooms::Operation::Join,
                  .name = room,
                  .options = rooms::RoomOptions{.playerTtl = 100, .emptyRoomTtl = 60'000}});
    }
    // Steps the server at once, so that the request is dealt with before the test goes on. It
    // needs a line: after Kill or Silence, Enter has to come first.
    void Say(int who, const rooms::Request& request) {
        lines[who]->Send(rooms::Write(request));
        server.Step();
    }
    // Time in which the server runs, and whoever is there tells so.
    void Pass(int seconds) {
        // Goes second by second, so that present players are heard regularly and silenced ones
        // fall behind. One long Skip would make everybody silent.
        for (; seconds > 0; --seconds) {
            for (auto& line : lines)
                if (line) line->Send("{}");
            server.Skip(1);
            server.Step();
        }
    }
    // Less than a second, in which nobody happens to be heard.
    void Wait(double seconds) {
        server.Skip(seconds);
        server.Step();
    }

    // A deliberate exit: the server is told of it before the line goes, whereas Kill alone drops
    // the line without a word.
    void Close(int who) {  // his game
        Say(who, {.op = rooms::Operation::Leave});
        Kill(who);
    }
    void CloseRoomAndGame(int who) {  // he has won, or gives up on the other one
        Say(who, {.op = rooms::Operation::SetProperties, .close = true});
        Close(who);
    }
    void Kill(int who) {
        lines[who].reset();
        server.Step();
    }
    // Nobody learns of it yet.
    void Silence(int who) { silent.push_back(std::move(lines[who])); }

    // The three endings claim the same loss and differ in the last field: Closed leaves it unset,
    // CutOff sets it to true and GaveUp to false. The 0 holds the place of the start time, which
    // Report fills in.
    static EndGame Closed() { return {0, int(Lose), {}, true}; }
    static EndGame CutOff() { return {0, int(Lose), {}, true, true}; }
    static EndGame GaveUp() { return {0, int(Lose), {}, true, false}; }
    static EndGame Says(MatchResult result) { return {.MatchResult = int(result)}; }
    // Tells whether the server accepted the report. A refusal isn't final: the same report may be
    // accepted later, when the duel can be judged.
    bool Report(int who, EndGame report) {
        report.StartTimeEpoch = starts[who];
        return !players[who].Try(report).error;
    }

    // In both books: "Lose Win".
    std::string Results() {
        std::string all;
        for (int who : {Ada, Bea}) {
            const CombinedInfo info = InfoOf(players[who]);
            const auto duels = RecordOf<std::vector<GameLog>>(info, "GameQueue");
            const GameLog* duel = nullptr;
            for (const GameLog& each : duels)
                if (each.StartTimeEpoch == starts[who]) duel = &each;
            if (!duel) return "none";
            const int gain = info.Balances.at("SC") - coins[who];
            EXPECT_EQ(gain, duel->MatchResult == Win    ? arena.Prize - arena.EntryFee
                            : duel->MatchResult == Draw ? 0
                                                        : -arena.EntryFee);
            const int points = info.Statistics.at(PlayerStatisticName::Trophies);
            EXPECT_EQ(points - trophies[who], duel->RankChange);
            EXPECT_EQ(RecordOf<std::vector<ArenaProgress>>(info, "ArenasProgress").at(0).RankingPoints,
                      points);
            // Coins can be recovered after a loss only. This is tried after the balance was read,
            // so whatever it pays can't disturb the gain above.
            EXPECT_EQ(players[who].Call(WatchAdRecoverCoins{}).Status == 0, duel->MatchResult == Lose);
            all += duel->MatchResult == Win ? "Win " : duel->MatchResult == Draw ? "Draw " : "Lose ";
        }
        return all;
    }

    TestPlayer players[2] = {TestPlayer(server), TestPlayer(server)};
    std::unique_ptr<Line> lines[2];
    std::vector<std::unique_ptr<Line>> silent;
    std::string room;
    int meetings = 0, coins[2] = {}, trophies[2] = {};
    int64_t starts[2] = {};
};
}  // namespace

TEST_F(LeftDuels, HaveOneWinnerOrNoneHoweverTheyAreLeft) {
    struct Case {
        const char* name;
        std::function<void()> leave;
        std::string results;
        EndGame ada = Closed(), bea = Closed();
        std::string ifBeaIsFirst = {};  // when her report tells more than Ada's could
    } cases[] = {
        {"Ada closes her game, and then Bea hers", [&] { Close(Ada), Pass(5), Close(Bea); }, "Lose Win "},
        {"and the server goes down with them", [&] { Close(Ada), Pass(5), Close(Bea), server.Restart(); },
         "Lose Win "},
        {"and both come back hours later",
         [&] {
             Close(Ada), Pass(5), Close(Bea);
             // Hours pass, 8700 seconds in all, but in steps of 29. A single jump of 35 is how
             // other cases make the server sleep, and that ends in a draw.
             for (int i = 0; i < 300; ++i) server.Skip(29), server.Step();
         },
         "Lose Win "},
        {"Ada closes hers, and Bea a second later", [&] { Close(Ada), Pass(1), Close(Bea); }, "Lose Win "},
        {"Ada's is killed, and she never comes back", [&] { Kill(Ada), Pass(5), Close(Bea), Pass(60); },
         "Lose Win "},
        {"Ada's is killed, and Bea gives up at once", [&] { Kill(Ada), Pass(1), Close(Bea), Pass(60); },
         "Lose Win ", Closed(), GaveUp()},
        {"Ada's is killed, and the server goes down before it is known whether she comes back",
         [&] { Kill(Ada), Pass(5), Close(Bea), server.Restart(); }, "Lose Win "},
        {"Ada's line dies, and Bea doesn't wait for her",
         [&] { Silence(Ada), Pass(15), Close(Bea), Pass(60); }, "Lose Win ", CutOff()},
        {"Ada's line dies, and Bea closes her game before that is found out",
         [&] { Silence(Ada), Pass(5), Close(Bea), Pass(60); }, "Lose Win ", CutOff()},
        {"Ada's game is killed on a dead line, and the server hears of it after Bea has gone",
         [&] { Silence(Ada), Pass(5), Close(Bea), Pass(2), silent.clear(), Pass(60); }, "Lose Win "},
        {"Ada is back for a moment, and Bea has gone",
         [&] { Kill(Ada), Pass(5), Close(Bea), Pass(5), Enter(Ada), Pass(5), Close(Ada); }, "Win Lose "},
        {"Ada's line dies, Bea gives up on her, and Ada is back to read that she has won",
         [&] { Kill(Ada), Pass(2), CloseRoomAndGame(Bea), Pass(5), Enter(Ada), Kill(Ada), Pass(60); },
         "Win Lose ", Says(Win), GaveUp()},
        {"Ada's line dies, Bea wins, and Ada's line dies again before she has read it",
         [&] { Kill(Ada), Pass(2), CloseRoomAndGame(Bea), Pass(5), Enter(Ada), Kill(Ada), Pass(60); },
         "Lose Win ", CutOff(), Says(Win)},
        {"they share a router, which dies", [&] { Silence(Ada), Silence(Bea), Pass(60); }, "Draw Draw ",
         CutOff(), CutOff()},
        {"and Ada closes her game in the meantime", [&] { Silence(Ada), Silence(Bea), Pass(60); },
         "Draw Draw ", Closed(), CutOff()},
        {"Ada closes her game, and Bea's line is down a moment later",
         [&] { Close(Ada), Pass(1), Silence(Bea), Pass(60); }, "Lose Win ", Closed(), CutOff()},
        {"Ada closes her game, and the server goes down before Bea has won",
         [&] { Close(Ada), Pass(5), server.Restart(); }, "Draw Draw ", Closed(), CutOff()},
        {"Ada closes her game, and the server sleeps until Bea has gone, too",
         [&] { Close(Ada), Pass(5), server.Skip(35), server.Step(), Close(Bea); }, "Draw Draw "},
        {"Ada gives up, and the server goes down before Bea has heard of it", [&] { server.Restart(); },
         "Lose Win ", Says(Lose), CutOff(), "Draw Draw "},
        {"Ada closes her game, and the server goes down with Bea's last shot", [&] { server.Restart(); },
         "Draw Win ", Closed(), Says(Win), "Lose Win "},
        {"Ada closes her game, and Bea gives up at the news", [&] { Close(Ada), Pass(5), Close(Bea); },
         "Lose Win ", Closed(), GaveUp()},
        {"Ada closes her game, and Bea wins in time", [&] { Close(Ada), Pass(45); }, "Lose Win ", Closed(),
         Says(Win)},
        {"Ada closes her game before it has begun, and Bea waits for her", [&] { Close(Ada), Pass(45); },
         "Draw Win ", Says(Draw), Says(Win)},
        {"the server goes down, and both close their games", [&] { server.Restart(); }, "Draw Draw "},
        {"the server has slept, and closes their next room when Ada's line dies",
         [&] {
             // The jump comes during the first duel. Meet then begins another and overwrites the
             // noted starts, so the reports and results belong to the second one.
             server.Skip(35), server.Step(), Meet(), Kill(Ada), Pass(5), Enter(Ada), Enter(Bea), Pass(60);
         },
         "Draw Draw ", CutOff(), CutOff()}};
    // Each case is played twice, as the order of the reports mustn't change the results unless
    // ifBeaIsFirst says so.
    for (const Case& each : cases)
        for (bool isAdaFirst : {true, false}) {
            SCOPED_TRACE(Concat(each.name, isAdaFirst ? "; Ada" : "; Bea", " reports first"));
            Meet();
            each.leave();
            const EndGame reports[] = {each.ada, each.bea};
            for (int who : {isAdaFirst ? Ada : Bea, isAdaFirst ? Bea : Ada})
                EXPECT_TRUE(Report(who, reports[who])) << who;
            // A result once given stands, so the first report can fix it before the second tells
            // more. If Ada first says that she lost, Bea wins; if Bea's CutOff comes first,
            // nothing is known of that yet, and both get a draw.
            EXPECT_EQ(Results(), isAdaFirst || each.ifBeaIsFirst.empty() ? each.results : each.ifBeaIsFirst);
        }
}

// A line that closes tells when. One that falls silent may have died before the other player left, or after.
TEST_F(LeftDuels, AreWonByTheSecondToLeaveHoweverClose) {
    struct Way {
        const char* name;
        std::function<void(int)> leave;
        // The columns follow the order of ways itself, which the index &second - ways relies on.
        // For example, if Ada is killed and Bea closes her game, the first column of the second
        // row applies: Ada loses.
        const char* results[3];  // when the other one leaves in each of these ways, half a second later
    } ways[] = {{"closes the game", [&](int who) { Close(who); }, {"Lose Win ", "Lose Win ", "Draw Draw "}},
                {"is killed", [&](int who) { Kill(who); }, {"Lose Win ", "Draw Draw ", "Draw Draw "}},
                {"falls silent", [&](int who) { Silence(who); }, {"Draw Draw ", "Draw Draw ", "Draw Draw "}}};
    for (const Way& first : ways)
        for (const Way& second : ways)
            for (bool isClose : {true, false}) {
                SCOPED_TRACE(
                    Concat("Ada ", first.name, ", Bea ", second.name, isClose ? " at once" : " later"));
                Meet();
                // Counted from the last Pass, 0.3 + 0.5 = 0.8 seconds, so times in whole seconds
                // couldn't tell who left first.
                Wait(0.3);
                first.leave(Ada);
                // Pass lets Bea's line be heard after Ada has gone, which gives the server an
                // order to go by. Wait sends nothing for either.
                isClose ? Wait(0.5) : Pass(4);
                second.leave(Bea);
                Pass(60);
                for (int who : {Ada, Bea}) EXPECT_TRUE(Report(who, Closed()));
                EXPECT_EQ(Results(), isClose ? first.results[&second - ways] : "Lose Win ");
            }
}

// She is about to lose, the other's line hangs for a moment, and her game starts again in no time.
TEST_F(LeftDuels, AreNotJudgedWhileTheOtherPlayerMayComeBackAndWin) {
    Meet();
    Silence(Ada);
    Pass(12);
    Close(Bea);
    // Ada has been silent for 12 seconds but may still come back, so there is no verdict yet, and
    // asking again doesn't force one.
    EXPECT_FALSE(Report(Bea, Closed()));
    EXPECT_FALSE(Report(Bea, Closed()));
    Enter(Ada);
    EXPECT_TRUE(Report(Bea, Closed()));
    Pass(40);
    EXPECT_TRUE(Report(Ada, Says(Win)));
    EXPECT_EQ(Results(), "Win Lose ");

    Meet();
    Kill(Ada);
    Pass(5);
    Close(Bea);
    const EndGame early{starts[Bea], int(Lose), {}, true};
    // The refusal mustn't be kept as the answer to the message "early": sent again under that id
    // after the wait, it gets a result.
    EXPECT_TRUE(players[Bea].Try(early, "early").error);
    Pass(60);
    EXPECT_EQ(players[Bea].Call(early).GameLog.value().MatchResult, Win);
    EXPECT_TRUE(players[Bea].Try(early, "early").result) << "the same message may come again";
}

// As one would who is about to lose. The other one doesn't wait, and taps "Surrender".
TEST_F(LeftDuels, ArentWonByAPlayerWhoHasKilledHisGame) {
    Meet();
    Kill(Ada);
    Pass(5);
    EXPECT_FALSE(Report(Bea, GaveUp())) << "Ada's line may come back";
    Close(Bea);
    Pass(60);
    EXPECT_TRUE(Report(Bea, GaveUp()));
    EXPECT_TRUE(Report(Ada, Closed()));
    EXPECT_EQ(Results(), "Lose Win ");

    Meet();
    Silence(Ada);
    Pass(5);
    EXPECT_TRUE(Report(Bea, Says(Lose))) << "by the bricks, which Ada's game sees as well";
    Close(Bea);
    Pass(60);
    EXPECT_TRUE(Report(Ada, CutOff()));
    EXPECT_EQ(Results(), "Win Lose ");

    Meet();
    Silence(Ada);  // and she gives up before her game notices it
    Pass(15);
    EXPECT_FALSE(Report(Bea, GaveUp()));
    Close(Bea);
    Pass(20);
    // Ada's own word that she lost settles the duel, and Bea's report, refused before, now brings
    // her the win.
    EXPECT_TRUE(Report(Ada, Says(Lose)));
    EXPECT_TRUE(Report(Bea, GaveUp()));
    EXPECT_EQ(Results(), "Lose Win ");
}

// Ada closes her game when she sees her opponent, and Bea gives up at the news.
TEST_F(LeftDuels, ArentLostToOneWhoHasNeverBegun) {
    FindEachOther();
    Close(Ada);
    Begin(Bea);
    EndGame report = GaveUp();
    report.StartTimeEpoch = starts[Bea];
    // Taken from the answer and not from Results, which would find no duel in Ada's books and
    // return "none".
    EXPECT_EQ(players[Bea].Call(report).GameLog.value().MatchResult, Win);
}

// Both were gone before their fees, and have never seen the board.
TEST_F(LeftDuels, ArentLostIfNobodyHasPlayedThem) {
    const EndGame neverPlayed{0, int(Draw), {}, true, true};
    FindEachOther();
    // Both leave before either has paid, so neither has waited for the other, and the draw gives
    // both fees back.
    for (int who : {Ada, Bea}) Close(who);
    for (int who : {Ada, Bea}) Begin(who);
    for (int who : {Ada, Bea}) EXPECT_TRUE(Report(who, neverPlayed));
    EXPECT_EQ(Results(), "Draw Draw ");

    FindEachOther();
    for (int who : {Ada, Bea}) Begin(who);
    Silence(Ada);  // while Bea goes on
    Pass(50);
    EXPECT_TRUE(Report(Ada, neverPlayed));
    EXPECT_TRUE(Report(Bea, Says(Win)));
    EXPECT_EQ(Results(), "Lose Win ") << "the other one has waited for her";
}

TEST_F(LeftDuels, AreNotMixedUpWithTheOneBefore) {
    Meet();
    Report(Ada, Says(Win)), Report(Bea, Says(Lose));
    // The old line stays open and is dropped during the next duel, which mustn't count as Bea
    // leaving that one.
    Silence(Bea);
    Meet();
    Pass(12);  // the server drops the old line
    Close(Ada);
    EXPECT_TRUE(Report(Ada, Closed()));
    EXPECT_TRUE(Report(Bea, Says(Win)));
    EXPECT_EQ(Results(), "Lose Win ");
}

TEST_F(LeftDuels, AreNotMixedUpWithOneThatOnlyOnePlayerBegan) {
    FindEachOther();
    Begin(Ada);  // Bea has gone before her fee
    Pass(8);
    FindEachOther();
    // Bea begins first this time, when the duel that Ada began alone is still unreported. Bea's
    // must be paired with Ada's new one and not with that.
    for (int who : {Bea, Ada}) Begin(who);
    Report(Ada, Says(Lose)), Report(Bea, Says(Lose));
    EXPECT_EQ(Results(), "Lose Win ");
}

TEST_F(LeftDuels, OfTwoWhoGiveUpAtOnceOneHasWon) {
    Meet();
    // Ada's report comes first and makes her the loser, so Bea's can't be a second loss.
    Report(Ada, Says(Lose)), Report(Bea, Says(Lose));
    EXPECT_EQ(Results(), "Lose Win ");
}

// The server started while the machine's clock was ahead, and then that is set right.
TEST_F(LeftDuels, DontGoByTheClockOfTheWall) {
    for (double hours : {2.0, -2.0}) {
        SCOPED_TRACE(hours);
        // The server starts by the wrong clock, which is then set right in mid-duel: two hours
        // back in the first round, two hours forward in the second. Neither jump may change who
        // left first.
        server.SetClock(hours * 3600);
        server.Restart();
        Meet();
        server.SetClock(0);
        Close(Ada);
        EXPECT_TRUE(Report(Ada, Closed()));
        EXPECT_TRUE(Report(Bea, Closed()));
        EXPECT_EQ(Results(), "Lose Win ");

        Meet();
        Close(Ada);
        EXPECT_TRUE(Report(Ada, Closed()));
        Pass(40);
        EXPECT_TRUE(Report(Bea, Says(Win)));
        EXPECT_EQ(Results(), "Lose Win ");
    }
}

TEST_F(LeftDuels, OfAnOlderServerAreDraws) {
    Meet();
    // Gives the table the columns of version 4 while a duel is running. After the restart nothing
    // is known of how that duel went, so both get a draw.
    server.Transact([](ServerTransaction& transaction) {
        transaction.db.RunScript(R"(
            ALTER TABLE duels DROP COLUMN ball;
            ALTER TABLE duels DROP COLUMN run;
            ALTER TABLE duels DROP COLUMN opponents_start;
            ALTER TABLE duels DROP COLUMN verdict;
            ALTER TABLE duels DROP COLUMN verdict_from;
            ALTER TABLE duels ADD COLUMN is_judged INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE duels ADD COLUMN is_deserted INTEGER NOT NULL DEFAULT 0;
            UPDATE schema_versions SET version = 4 WHERE theme = 'duels';)");
    });
    server.Restart();
    EXPECT_TRUE(Report(Ada, Closed()));
    EXPECT_TRUE(Report(Bea, Closed()));
    EXPECT_EQ(Results(), "Draw Draw ");
}
