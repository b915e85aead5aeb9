#include <gtest/gtest.h>
#include "engine/scenes/scene.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"
#include "testing/two_games.h"

namespace {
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
        Tap("Duel!");
        Wait(0.6);
        Tap("Arena Panel(Clone) (0)/Body");
        PlayToTheResults();
        TwoGames::Note("result", Sees("Victory") ? "won" : "lost");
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
};

TEST(ResultsOfTwo, OneRematchIsTakenAndTheNextIsWalkedAwayFrom) {
    TwoGames games(Player::Play);
    games.RunToEnd(300);
    EXPECT_NE(games.NoteOf(0, "result"), games.NoteOf(1, "result"));
}
}  // namespace
