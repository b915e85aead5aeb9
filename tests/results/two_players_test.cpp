/*
 * Lets two games play each other on one test server and follows them into the rematch. Each seat
 * runs the same function and branches on its number, with seat 0 asking first. The games report
 * through notes, while the test steers them with Tell, changes their delays, cuts their lines or
 * puts one machine to sleep. In the end it compares what each seat saw and how many duels were
 * started.
 */
#include <gtest/gtest.h>
#include "core/game_state_manager.h"
#include "engine/scenes/scene.h"
#include "match/player_controller.h"
#include "profile/user_profile.h"
#include "protocol/player/record_keys.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"
#include "testing/menu_driver.h"
#include "testing/test_server.h"
#include "testing/two_games.h"

namespace {
constexpr const char* lineDown = "Your connection is down, so there is no rematch.";

struct Player : GameDriver {
    static void PlayToTheResults() {
        WaitFor("Match/Player", 30);
        Wait(1.5);
        // Both seats run this line, and neither knows here whether it wins. The test learns that
        // from their notes.
        Scenes::FindFirst<GameplayControllerPVP>()->TopPlayer()->DealDamage(1000, DamageSourceType::Other,
                                                                            true);
        WaitFor("Results/Rematch", 90);
    }
    static void AskForRematch() {
        Tap("Results/Rematch");
        Tap("Take this ball");
    }

    static void Play(int seat) {
        Launch();
        WaitForMenu();
        TwoGames::Note("id", UserProfile::Current()->PlayFabId);
        TwoGames::Meet("the books are ready");
        // While both wait at the meeting point the test changes their trophies on the server. The
        // reload brings the new figures into the game.
        GameStateManager::ReloadGame();
        WaitForMenu();
        Tap("Duel!");
        Wait(0.6);
        Tap("Arena Panel(Clone) (0)/Body");
        PlayToTheResults();
        TwoGames::Note("result", Sees("Victory") ? "won" : "lost");
        TwoGames::Note("trophies", Concat(TextOf("Results/Player/Card/Trophies"), " against ",
                                          TextOf("Results/Opponent/Card/Trophies")));
        if (seat == 1) WaitFor("Rematch?");
        if (seat == 0) Wait(2.5);  // the winner's chest takes longer
        AskForRematch();

        PlayToTheResults();
        // In the second round seat 0 asks and waits, and seat 1 leaves after 4 s without an
        // answer.
        if (seat == 0) {
            AskForRematch();
            WaitFor("Waiting for your opponent…");
            WaitFor("Gotta go!");
            Tap("Continue");
        } else {
            Wait(4);
            Tap("QuitResults");
        }
        WaitForMenu();
    }

    // Until he sees what has become of the rematch that the first one wants, and mostly also the second.
    static void AskForOneRematch(int seat) {
        Launch();
        WaitForMenu();
        MenuDriver::SearchDuel();
        PlayToTheResults();
        if (seat == 1) WaitFor("Rematch?", 20);
        // Seat 0 has asked before seat 1 gets here, as it waits for "Rematch?" first. Seat 1 then
        // agrees, unless it was told to leave the question open.
        if (seat == 0 || TwoGames::Told("leaves it open").empty()) AskForRematch();
        TwoGames::Note("has chosen", "yes");
        for (;; Wait(0.1)) {
            if (TwoGames::Told("goes home") == ToText(seat) && CanTap("QuitResults")) Tap("QuitResults");
            // A game closed this way leaves no "sees" behind, hence the empty texts in the tables
            // below.
            if (TwoGames::Told("goes home") == Concat("closes ", seat)) return TwoGames::Quit();
            for (const char* end : {"Match/Player", "Gotta go!", lineDown, "Duel!"})
                if (Sees(end)) {
                    TwoGames::Note("sees", end);
                    // The string_view makes this compare the text. Two plain pointers would be
                    // compared by address.
                    if (end == std::string_view("Gotta go!")) Tap("Continue"), WaitForMenu();
                    return;
                }
        }
    }
};

TEST(ResultsOfTwo, OneRematchIsTakenAndTheNextIsWalkedAwayFrom) {
    TwoGames games(Player::Play);
    games.RunTo("the books are ready");
    for (int seat : {0, 1})  // won elsewhere, so the loser has none to lose in this arena
        games.Server().WithAccount(games.NoteOf(seat, "id"), [](Account& account) {
            account.SetStatistic(PlayerStatisticName::Trophies, 30);
        });
    games.RunTo("the end");
    const bool hasFirstWon = games.NoteOf(0, "result") == "won";
    EXPECT_EQ(games.NoteOf(hasFirstWon ? 1 : 0, "result"), "lost");
    // Both came with 30. The win adds 20, and the loser keeps his 30.
    EXPECT_EQ(games.NoteOf(hasFirstWon ? 0 : 1, "trophies"), "50 against 30");
    EXPECT_EQ(games.NoteOf(hasFirstWon ? 1 : 0, "trophies"), "30 against 50");
}

// What befalls the first one, who has asked, once the second has said yes or left it open.
struct Mishap {
    // The order counts: Befall cuts the first line for every kind up to SilentLines.
    enum { SilentLine, SilentLines, SlowLine, Sleep } kind;
    double seconds;        // for which his line is silent, or both are, or his machine sleeps
    const char* goesHome;  // the seat of one who does meanwhile, or "closes 1" when he closes his game
    double after;          // so many seconds
    std::string sees[2];
};

void Befall(const Mishap& mishap, bool isAnswered) {
    SCOPED_TRACE(Concat("mishap ", int(mishap.kind), " for ", mishap.seconds,
                        " s, goes home: ", mishap.goesHome, " after ", mishap.after, " s"));
    TwoGames games(Player::AskForOneRematch);
    if (!isAnswered) games.Tell("leaves it open", "yes");
    for (int seat : {0, 1}) games.SetDelay(seat, 0.5);
    games.RunUntil([&] { return !games.NoteOf(1, "has chosen").empty(); }, 200);
    if (mishap.kind == Mishap::SlowLine) games.SetDelay(0, 1), games.SetDelay(1, 0.1);
    // By now 0.6 s have passed since the second one chose. That is more than the 0.5 of his own
    // line but less than the 1.0 of both together, or 1.1 with the slow one, so the first can't
    // have heard yet.
    games.RunFor(0.6);
    if (mishap.kind <= Mishap::SilentLines) games.Cut(0, mishap.seconds, TwoGames::Silent);
    if (mishap.kind == Mishap::SilentLines) games.Cut(1, mishap.seconds, TwoGames::Silent);
    if (mishap.kind == Mishap::Sleep) games.SleepAlone(0, mishap.seconds);
    games.RunFor(mishap.after);
    // An empty text matches neither a seat nor "closes", so then nobody leaves.
    games.Tell("goes home", mishap.goesHome);
    EXPECT_NO_THROW(games.RunToEnd(70));
    for (int seat : {0, 1}) EXPECT_EQ(games.NoteOf(seat, "sees"), mishap.sees[seat]) << seat;
    // Each duel takes a start from both games: 2 for the first, 4 once the rematch is on. A
    // rematch that fell through must have started nothing.
    EXPECT_EQ(games.Server().Count("StartGame"), mishap.sees[0] == "Match/Player" ? 4 : 2);
}

TEST(ResultsOfTwo, ARematchThatOneOfThemHasYetToHearOfWaitsForHim) {
    // After a yes, 15 s of silence are waited out and the duel begins, but 60 s are too long. If
    // either goes home meanwhile, the other reads of it, even if he was cut off or asleep at the
    // time.
    for (const Mishap& mishap : {Mishap{Mishap::SilentLine, 15, "", 0, {"Match/Player", "Match/Player"}},
                                 {Mishap::SilentLine, 60, "", 0, {lineDown, "Gotta go!"}},
                                 {Mishap::SilentLine, 15, "0", 3, {"Duel!", "Gotta go!"}},
                                 {Mishap::SilentLine, 15, "1", 3, {"Gotta go!", "Duel!"}},
                                 {Mishap::Sleep, 8, "1", 3, {"Gotta go!", "Duel!"}},
                                 {Mishap::Sleep, 25, "1", 15, {"Gotta go!", "Duel!"}},
                                 {Mishap::SlowLine, 0, "1", 0.5, {"Gotta go!", "Duel!"}},
                                 {Mishap::SlowLine, 0, "closes 1", 0.5, {"Gotta go!", ""}},
                                 {Mishap::SlowLine, 0, "closes 1", 3, {"Gotta go!", ""}},
                                 {Mishap::SlowLine, 0, "closes 0", 3, {"", "Gotta go!"}}})
        Befall(mishap, true);
}

TEST(ResultsOfTwo, WhoseOwnLineFailsBeforeTheAnswerReadsSoUnlessTheOtherOneHasLeftFirst) {
    // With the question still open, 12 s of silence already end it, though an agreed rematch
    // outlasts 15. If the second one leaves after 3 s, the first reads that instead of the state
    // of his own line.
    for (const Mishap& mishap : {Mishap{Mishap::SilentLine, 12, "", 0, {lineDown, "Gotta go!"}},
                                 {Mishap::SilentLines, 12, "", 0, {lineDown, lineDown}},
                                 {Mishap::SilentLine, 12, "1", 3, {"Gotta go!", "Duel!"}},
                                 {Mishap::Sleep, 15, "1", 3, {"Gotta go!", "Duel!"}}})
        Befall(mishap, false);
}
}  // namespace
