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

    // Until he sees what has become of the rematch that both wanted.
    static void AgreeToARematch(int seat) {
        Launch();
        WaitForMenu();
        MenuDriver::SearchDuel();
        PlayToTheResults();
        if (seat == 1) WaitFor("Rematch?", 20);
        AskForRematch();
        TwoGames::Note("asks", "yes");
        for (;; Wait(0.1)) {
            if (TwoGames::Told("goes home") == ToText(seat) && CanTap("QuitResults")) Tap("QuitResults");
            for (const char* end : {"Match/Player", "Gotta go!", lineDown, "Duel!"})
                if (Sees(end)) return TwoGames::Note("sees", end);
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
    EXPECT_EQ(games.NoteOf(hasFirstWon ? 0 : 1, "trophies"), "50 against 30");
    EXPECT_EQ(games.NoteOf(hasFirstWon ? 1 : 0, "trophies"), "30 against 50");
}

// The second one says yes, and the first one's line falls silent before he hears it.
TEST(ResultsOfTwo, ARematchThatOneOfThemHasYetToHearOfWaitsForHim) {
    struct Case {
        double seconds;        // of silence
        const char* goesHome;  // the seat of one who does meanwhile
        std::string sees[2];
    } cases[] = {{15, "", {"Match/Player", "Match/Player"}},
                 {60, "", {lineDown, "Gotta go!"}},
                 {15, "0", {"Duel!", "Gotta go!"}},
                 {15, "1", {"Gotta go!", "Duel!"}}};
    for (const Case& each : cases) {
        SCOPED_TRACE(Concat(each.seconds, " s, goes home: ", each.goesHome));
        TwoGames games(Player::AgreeToARematch);
        for (int seat : {0, 1}) games.SetDelay(seat, 0.5);
        games.RunUntil([&] { return !games.NoteOf(1, "asks").empty(); }, 200);
        games.RunFor(0.6);
        games.Cut(0, each.seconds, TwoGames::Silent);
        games.RunFor(3);
        games.Tell("goes home", each.goesHome);
        EXPECT_NO_THROW(games.RunToEnd(70));
        for (int seat : {0, 1}) EXPECT_EQ(games.NoteOf(seat, "sees"), each.sees[seat]) << seat;
        EXPECT_EQ(games.Server().Count("StartGame"), each.sees[0] == each.sees[1] ? 4 : 2);
    }
}
}  // namespace
