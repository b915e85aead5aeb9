/*
 * Two bots play whole online duels against a test server, and the tests check that both sides
 * agree on the outcome even when links are slow or cut or the server goes down. A test fills in
 * TwoBots::Options, whose prepare callback gets the seat number and sets up the game data and
 * listeners. It then steers by phases and seconds, cuts one seat or both, and lets the games run
 * to their end. What happened is read back from notes kept per seat and from counters of the games
 * and the server, so the exact text of a key matters.
 */
#include <gmock/gmock.h>
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "protocol/config/arena_data.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/online_duel.h"
#include "pvp/online/reconnect.h"
#include "pvp/room/zelmot_game_client.h"
#include "pvp/shoot_pvp.h"
#include "testing/test_server.h"
#include "testing/two_bots.h"

namespace {
using testing::AnyOf, testing::IsEmpty;
constexpr auto Closed = TwoGames::Closed, Silent = TwoGames::Silent;

// Duels with numbers of their own, so that no tuning of the game touches these tests: a wall of light bricks,
// a turret in every row unless the duel shall last, and skills that charge in a few volleys.
void UseOwnNumbers(bool hasTurrets, int shootTime = 20) {
    // The asset is changed in place through a reference, while the arena settings are edited in a
    // copy that takes effect only with Fill below.
    auto& data = *Resources::FindAsset<InitData>("InitData");
    ArenaConfigs configs = data.ArenaConfig;
    for (ArenaData& arena : configs.ArenaData) {
        arena.BricksWeightsData = "1:100,1:50,1|2:40";
        arena.BonusesWeightsData = "7:100,7:100,4|5:80,6:15";
        arena.SpecialBrickChance = 0;
        arena.InitialBrickHealth = 6;
        arena.BrickHealthIncrement = 1;
        arena.MustToHappen = hasTurrets ? 1 : 9999;
        arena.KnightMustToHappen = arena.TankMustToHappen = 9999;
        arena.BaseGameplayMaxTurns = hasTurrets ? 18 : 40;
        arena.ShootTime = arena.SuddenDeathShootTime = shootTime;
        arena.SuddenDeathMaxTurns = 12;
        arena.SuddenDeathHealthDrop = {6, 10, 14};
    }
    auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
    // The id is copied into a string of its own before Fill, so it stays usable whatever becomes
    // of the old arenas, and the same arena is selected again afterwards.
    const std::string selected = arenas->SelectedArena()->Id();
    arenas->Fill(configs);
    arenas->SelectArena(selected);
    data.PVPFormations.PVPFormations = {{"Wall", {4, 4, 4, 4, 4, 4, 4, 4, 4, 0, 3, 0, 3, 0, 3, 0, 3, 0}}};
    for (SkillDataPVP& skill : data.SkillsPVP.SkillsPVP) skill.DamageRequired = 80;
}

// The seats run at 20 and 27 frames per second, so the two games step at different moments and
// can't agree merely by moving in lockstep.
TwoBots::Options Short(int matches = 1) {
    return {.players = {{.avatar = 2, .frameTime = 1.0 / 20}, {.avatar = 5, .frameTime = 1.0 / 27}},
            .matches = matches,
            .health = 8,
            .prepare = [](int) { UseOwnNumbers(true); }};
}

// Nobody shoots, and the host gives them 90 seconds for it.
TwoBots::Options LongTurns() {
    TwoBots::Options options = Short();
    options.idleChance = 100;
    // This replaces the callback from Short instead of adding to it, so the turrets have to be
    // asked for again.
    options.prepare = [](int) { UseOwnNumbers(true, 90); };
    return options;
}

// Seat 0 comes first: "LoseWin" means that seat 0 lost. A seat without a result adds nothing, so
// "" says that neither has one, and a lone "Win" doesn't tell whose it is.
std::string Results(const TwoBots& games, int match = 0) {
    const std::string key = Concat("result ", match);
    return games.NoteOf(0, key) + games.NoteOf(1, key);
}

// A pair such as "WinWin" fails here, and so does a match that only one seat has finished.
auto AreOpposite() { return AnyOf("WinLose", "LoseWin", "DrawDraw"); }

TEST(TwoPlayers, SeeTheSameMatchAndTheSameRematch) {
    TwoBots::Options options = Short(2);
    // A few idle turns among the shots let turns also end by the clock.
    options.idleChance = 10;
    TwoBots games(options);
    games.SetDelay(1, 0.3);
    games.RunToEnd();
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_THAT(Results(games, 0), AreOpposite());
    EXPECT_THAT(Results(games, 1), AreOpposite());
    EXPECT_GT(games.Count("skills"), 0);
    EXPECT_EQ(games.Count("resumes"), 0);
    // The opening turn passes to the other player in the rematch: player 1 begins match 0, and
    // player 2 begins match 1.
    EXPECT_THAT(games.NoteOf(0, "board of match 0, turn 1, resume 0"),
                testing::HasSubstr("\"CurrentPlayer\":1"));
    EXPECT_THAT(games.NoteOf(0, "board of match 1, turn 1, resume 0"),
                testing::HasSubstr("\"CurrentPlayer\":2"));
}

TEST(TwoPlayers, MayUseTheirWholeTurnsHoweverLongAHostMakesThem) {
    TwoBots games(LongTurns());
    // 18 turns and 12 more of sudden death, at 90 seconds each, come to 2700 seconds, which the
    // limit of 3600 leaves room for.
    games.RunToEnd(3600);
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_GT(games.Count("turns"), 4);
    EXPECT_THAT(Results(games), AreOpposite());
}

TEST(TwoPlayers, MayUseALongTurnAnewAfterACutNearItsEnd) {
    for (int seat : {0, 1}) {  // one of them has the first turn
        TwoBots games(LongTurns());
        games.RunUntilPhase(seat, "aiming");
        // After 85 of the 90 seconds only 5 are left, so the cut of 12 outlasts what remains of
        // the turn.
        games.RunFor(85);
        games.Cut(seat, 12, Silent);
        games.RunToEnd(3600);
        EXPECT_THAT(games.Faults(), IsEmpty()) << "seat " << seat;
    }
}

TEST(TwoPlayers, WinAgainstOneWhoOnlySendsWhatIsRefused) {
    TwoBots::Options options = Short();
    options.idleChance = 100;
    options.prepare = [](int seat) {
        // Seat 0 gets a turn of 9999 seconds, so its own clock won't end the turn while it keeps
        // sending. Seat 1 keeps the usual 20.
        UseOwnNumbers(true, seat == 0 ? 9999 : 20);
        // The event is given this object's address and fires long after prepare has returned,
        // hence static.
        static Referable listener;
        if (seat == 0)
            GameplayStateShootPVP::onTimer.Add(&listener, [](PlayerController* player, float, float) {
                auto* duel = static_cast<GameplayControllerPVP*>(player->Controller());
                // The timer reports players of both kinds, and only the local one may send in this
                // game's name.
                if (player->IsLocal()) duel->Online()->Client().SendSkill({"not his"});
            });
    };
    TwoBots games(options);
    // Only seat 1's result is awaited, because the win must not depend on what the other game
    // does.
    games.RunUntil([&] { return !games.NoteOf(1, "result 0").empty(); }, 200);
    EXPECT_EQ(games.NoteOf(1, "result 0"), "Win");
}

TEST(TwoPlayers, SeeTheFirstShotThoughOneHearsOfItTogetherWithTheStart) {
    TwoBots games(Short());
    for (int seat : {0, 1}) games.SetDelay(seat, 0.3);
    games.RunUntil([&] { return games.Server().Count("StartGame") == 2; });
    games.RunFor(1);  // the room knows that he is ready
    // What is held back for nine seconds arrives in one go, so seat 1 gets the start and the first
    // shot together. The link itself must survive, which is why no resume is expected below.
    games.Cut(1, 9, Silent);
    games.RunToEnd();
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_THAT(Results(games), AreOpposite());
    EXPECT_EQ(games.Count("resumes"), 0);
}

TEST(TwoPlayers, GoOnWithEqualBoardsAfterCutsInEveryPhase) {
    struct Case {
        const char* phase;
        double first, second;  // seconds for which each is cut
        TwoGames::Manner manner;
    } cases[] = {{"handshake", 6, 0, Closed}, {"aiming", 0, 25, Silent},  {"volley", 2, 0, Closed},
                 {"volley", 0, 2, Closed},    {"volley", 14, 20, Silent}, {"skill", 3, 9, Closed},
                 {"moving", 0, 1, Closed}};
    TwoBots::Options options = Short();
    options.health = 0;
    options.prepare = [](int) { UseOwnNumbers(false); };  // it must last for all cases
    TwoBots games(options);
    // The loop waits for seat 0's phases only, so seat 1 has to be brought to the first case's
    // phase beforehand.
    games.RunUntilPhase(1, "handshake");
    for (const Case& c : cases) {
        games.RunUntilPhase(0, c.phase);
        games.Cut(0, c.first, c.manner);
        games.Cut(1, c.second, c.manner);
        // The count is captured once, when the lambda is made. Both seats must resume in each
        // case, even if only one was cut, so the sum rises by two.
        games.RunUntil([&, before = games.Count("resumes")] { return games.Count("resumes") == before + 2; });
    }
    games.RunToEnd();
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_THAT(Results(games), AreOpposite());
    EXPECT_EQ(games.NoteOf(0, "quit 0") + games.NoteOf(1, "quit 0"), "");
}

TEST(TwoPlayers, WhoeverIsCutWhileTheOtherEndsTheMatchLearnsItsResultFromTheRoom) {
    TwoBots::Options options = Short();
    options.prepare = [](int seat) {
        UseOwnNumbers(true);
        static Referable listener;
        // It takes any arguments because the two events pass different ones. Seat 0 may be playing
        // or waiting for its opponent when the word comes, so it listens to both timers.
        auto giveUp = [seat](auto...) {
            if (seat == 0 && !TwoGames::Told("surrender").empty()) GameplayControllerPVP::onSurrender();
        };
        GameplayStateShootPVP::onTimer.Add(&listener, giveUp);
        GameplayStateReconnect::onOpponentDisconnectedTimer.Add(&listener, giveUp);
    };
    for (auto [phase, cut] : {std::pair("aiming", 5), {"handshake", 15}}) {
        TwoBots games(options);
        for (int seat : {0, 1}) games.RunUntilPhase(seat, phase);
        games.Cut(1, cut, Closed);
        // Seat 1 is already cut, so it can't see the surrender happen and must hear of it on its
        // return.
        games.Tell("surrender", "now");
        games.RunToEnd(30);
        EXPECT_THAT(games.Faults(), IsEmpty());
        EXPECT_EQ(Results(games), "LoseWin") << phase;
    }
}

TEST(TwoPlayers, WhoeverStaysWinsWhenTheOtherIsAwayForFortySeconds) {
    TwoBots games(Short());
    games.RunUntilPhase(0, "aiming");
    games.Cut(0, 50, Closed);
    // The win has to fall between second 39 and second 42. The cut lasts 50, so the loser comes
    // back about eight seconds later and gets his result too.
    games.RunFor(39);
    EXPECT_EQ(Results(games), "");
    games.RunFor(3);
    EXPECT_EQ(Results(games), "Win") << "and the other one can't know yet";
    games.RunToEnd();
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_EQ(Results(games), "LoseWin");
}

TEST(TwoPlayers, OneWhoIsLostBeforeTheStartPaysNothing) {
    TwoBots games(Short());
    for (int seat : {0, 1}) games.RunUntilPhase(seat, "handshake");
    // 45 seconds are more than the forty that a room waits, so seat 1 is out before it could
    // start, and the server counts one StartGame instead of two.
    games.Cut(1, 45, Closed);
    games.RunToEnd(60);
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_EQ(games.NoteOf(0, "result 0"), "Win");
    EXPECT_EQ(games.NoteOf(1, "phase"), "gone");
    EXPECT_EQ(games.Server().Count("StartGame"), 1);
}

TEST(TwoPlayers, OneWhoGivesUpWhileHeIsCutBeforeTheStartGoesHomeAndPaysNothing) {
    TwoBots::Options options = Short();
    options.prepare = [](int) {
        static Referable listener;
        // Both seats get this listener, but seat 1 is the one whose connection is cut.
        GameplayStateReconnect::onDisconnected.Add(&listener, [] { GameplayControllerPVP::onSurrender(); });
    };
    TwoBots games(options);
    for (int seat : {0, 1}) games.RunUntilPhase(seat, "handshake");
    games.Cut(1, 5, Closed);
    // Ten seconds are twice the length of the cut, so seat 1 could have come back by now and still
    // has to be gone.
    games.RunFor(10);
    ASSERT_EQ(games.NoteOf(1, "phase"), "gone");
    games.RunToEnd(60);
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_EQ(games.NoteOf(0, "result 0"), "Win");
    EXPECT_EQ(games.Server().Count("StartGame"), 1);
}

// A match that had started ends as a draw, which returns the fee and counts as one game. In the
// handshake nothing was booked yet, so there is no result and no game, and the coins are 100000 in
// each case.
TEST(TwoPlayers, GetTheirFeeBackWhenTheServerHasLostTheirRoom) {
    struct Case {
        const char* phase;
        double seconds;  // until the server is back
        const char* results;
        int games;
    } cases[] = {{"volley", 1, "DrawDraw", 1}, {"handshake", 5, "", 0}, {"aiming", 42, "DrawDraw", 1}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.phase);
        TwoBots games(Short());
        for (int seat : {0, 1}) games.RunUntilPhase(seat, each.phase);
        games.Server().Kill();
        games.RunFor(each.seconds);
        games.Server().Restart();
        games.RunToEnd(20);
        EXPECT_THAT(games.Faults(), IsEmpty());
        EXPECT_EQ(Results(games), each.results);
        EXPECT_THAT(games.NoteOf(0, "books"),
                    testing::StartsWith(Concat("100000 coins, ", each.games, " games")));
    }
}

TEST(TwoPlayers, PayForNoRematchThatOnlyOneOfThemHasHeardOf) {
    TwoBots::Options options = Short(2);
    options.players[1].timeInResults = 5;
    TwoBots games(options);
    for (int seat : {0, 1}) games.RunUntilPhase(seat, "results");
    games.RunFor(3);  // the first has asked, and the second will do so on a dead line
    // Seat 1 asks after five seconds in the results, two seconds from now, and so in the midst of
    // the cut.
    games.Cut(1, 14, Silent);
    games.RunToEnd(60);
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_EQ(Results(games, 1), "");
    EXPECT_EQ(games.Server().Count("StartGame"), 2);
}

// The second one's yes reaches the room after 0.3 s, and whatever follows takes as long each way.
TEST(TwoPlayers, BeginARematchTogetherOrNotAtAll) {
    // The room decides at 0.3 s and its word arrives at 0.6 s. A cut at 0.4 s therefore loses the
    // word but not the rematch, one at 1 s comes after it was heard, and one at 0.2 s stops the
    // yes itself.
    struct Case {
        double later;          // seconds after the yes
        double first, second;  // seconds for which each is cut
        TwoGames::Manner manner;
        bool begins;
    } cases[] = {{0.4, 15, 0, Silent, true},         {0.4, 15, 0, TwoGames::Deaf, true},
                 {0.4, 15, 0, TwoGames::Mute, true}, {0.4, 12, 25, Silent, true},
                 {1, 0, 15, Silent, true},           {0.2, 0, 3, Closed, false}};
    TwoBots::Options options = Short(2);
    options.players[1].timeInResults = 5;
    for (const Case& each : cases) {
        SCOPED_TRACE(Concat("cut ", each.later, " s after the yes, for ", each.first, " s and ", each.second,
                            " s, manner ", int(each.manner)));
        TwoBots games(options);
        for (int seat : {0, 1}) games.SetDelay(seat, 0.3);
        games.RunUntil([&] { return !games.NoteOf(1, "asks 0").empty(); }, 300);
        games.RunFor(each.later);
        games.Cut(0, each.first, each.manner);
        games.Cut(1, each.second, each.manner);
        auto isDecided = [&] {
            return games.Count("resumes") == 2 || (games.HasEnded(0) && games.HasEnded(1));
        };
        // Running out of time fails this case alone, and the counts below still get checked.
        EXPECT_NO_THROW(games.RunUntil(isDecided));
        EXPECT_EQ(games.Count("resumes"), each.begins ? 2 : 0);
        // Each match takes one StartGame from each seat: four with the rematch, two without.
        EXPECT_EQ(games.Server().Count("StartGame"), each.begins ? 4 : 2);
    }
}

TEST(TwoPlayers, FriendsMeetInTheirRoomWhateverTheirLevelsAndACutInTheResultsCostsTheRematch) {
    TwoBots::Options options = Short(2);
    options.challenge = "ours";
    options.players[1].level = 6;
    TwoBots games(options);
    for (int seat : {0, 1}) games.RunUntilPhase(seat, "results");
    // One second is enough, since there is no match to resume in the results; two matches were
    // planned, but the server sees the starts of one.
    games.Cut(1, 1, Closed);
    games.RunToEnd(10);
    EXPECT_THAT(games.Faults(), IsEmpty());
    EXPECT_THAT(Results(games), AreOpposite());
    EXPECT_EQ(games.Server().Count("StartGame"), 2);
}
}  // namespace
