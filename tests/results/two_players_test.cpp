#include <gtest/gtest.h>
#include "core/game_state_manager.h"
#include "engine/scenes/scene.h"
#include "match/player_controller.h"
#include "profile/user_profile.h"
#include "protocol/player/record_keys.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"
#include "testing/test_server.h"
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
}  // namespace
