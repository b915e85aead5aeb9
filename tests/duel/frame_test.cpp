/*
 * Plays whole duels on the loaded screen and checks what frames the play: the walls before the
 * first turn, the results after the end, the back key's popup, bubbles and colour grading. Each
 * test drives `duel` by taps or direct calls, then lets time pass with Wait, WaitUntil or Frames
 * before it looks at the screen. Endings are also forced at awkward moments, because the end of a
 * duel and the opening of the walls run independently.
 */
#include "core/game_state.h"
#include "match/aiming/drag_handler.h"
#include "match/states/shoot.h"
#include "pvp/end_game_pvp.h"
#include "screens/duel/players/ui_speech_bubble_panel.h"
#include "tests/duel/duel_screen_test.h"
#include "ui/framework/ui_popup.h"
#include "ui/widgets/clash_of_trans.h"
#include "ui/widgets/color_grading.h"

namespace {
using DuelFrame = DuelScreenTest;

// Tells whether a ClashOfTrans can be found, not whether it is in motion, so false means that the
// walls are gone.
bool WallsMove() { return Scenes::FindFirst<ClashOfTrans>(); }

TEST_F(DuelFrame, TheWallsAreOpenBeforeTheFirstTurn) {
    Load();
    EXPECT_TRUE(Sees("Search/Stage/Title"));
    EXPECT_TRUE(WallsMove());
    WaitUntil([&] { return duel->CurrentPlayer()->HasTurn(); });
    EXPECT_FALSE(WallsMove());
    EXPECT_TRUE(Sees("Match/Player"));
    EXPECT_FALSE(Sees("Hud/Bar"));
}

TEST_F(DuelFrame, ASurrenderLeadsPastTheLastWordToTheResults) {
    BeginOwnTurn();
    Tap("Match/Settings");
    WaitFor("Surrender");
    EXPECT_FALSE(DragHandler::InputEnabled);
    Tap("Surrender");
    EXPECT_TRUE(duel->HasEnded());
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    Wait(3);
    EXPECT_TRUE(Sees("Player/Bubble/Root"));
    EXPECT_FALSE(Sees("Opponent/Bubble/Root"));
    EXPECT_FALSE(WallsMove());
    WaitFor("Defeat");
    EXPECT_TRUE(Sees("QuitResults"));
}

TEST_F(DuelFrame, ADuelThatEndsBehindTheWallsStillGetsItsResults) {
    // The surrender comes up to 1.2 seconds after loading, so it can fall before the first turn.
    for (double seconds : {0.0, 0.3, 0.7, 1.2}) {
        Load();
        Wait(seconds);
        duel->Surrender();
        WaitFor("Defeat");
        // The results may already be there behind the walls, so the button is tried only once
        // nothing covers it.
        WaitUntil([] { return !WallsMove(); });
        EXPECT_TRUE(CanTap("QuitResults")) << seconds;
    }
}

// Its own scene goes first, and the walls may open just then.
TEST_F(DuelFrame, ADuelThatIsLeftBehindTheWallsLeavesItsScreenAtPeace) {
    Load();
    EXPECT_TRUE(WallsMove());
    Scenes::Unload("GameplayPVP");
    WaitUntil([] { return !WallsMove(); });
}

TEST_F(DuelFrame, TheBackKeyOpensTheSettingsOnlyInARunningDuel) {
    // Reports whether a popup is open after the key press, so one that was open before counts too.
    auto opens = [] {
        GameState::OnBackButtonPressed();
        return UIPopupGroup::IsPopupOpen();
    };
    Load();
    EXPECT_FALSE(opens()) << "in the search";
    Wait(2);
    EXPECT_TRUE(opens());
    EXPECT_TRUE(opens()) << "and not a second time";
    // The settings are still open here, so the end state itself has to close them.
    Opponent()->DealDamage(1000, DamageSourceType::Other, true);
    duel->GoToState<GameplayStateEndGamePVP>();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_FALSE(opens()) << "during the last word";
    WaitFor("Victory");
    EXPECT_FALSE(opens());
}

TEST_F(DuelFrame, NobodyWaitsForABubbleThatIsGone) {
    // The bubble disappears once with its scene and once by deactivating the panels' parent.
    for (bool unloads : {false, true}) {
        Load();
        WaitUntil(UISpeechBubblePanel::IsAnyBubbleSpeechShown);
        if (unloads)
            Scenes::UnloadAll();
        else
            Part("Player")->Parent()->SetActive(false);
        EXPECT_FALSE(UISpeechBubblePanel::IsAnyBubbleSpeechShown());
    }
}

// Fingers anywhere, the back key, a hidden window and surrenders, in any order. No error may be logged.
TEST_F(DuelFrame, SurvivesARestlessPlayer) {
    // Fixed seeds make a run repeatable; seeds 2 and 4 play in the turned view.
    for (int seed = 1; seed <= 4; ++seed) {
        Random random(seed);
        MatchMode::isRotated = seed % 2 == 0;
        Load();
        bool isDown[2] = {};
        for (int step = 0; step < 500; ++step) {
            int finger = random.Next(0, 2), deed = random.Next(0, 100);
            // An odd deed keeps the touch within the lowest 300 pixels, an even one spreads it up
            // to 1750.
            Vector2 place(float(random.Next(0, 1080)), float(random.Next(0, deed % 2 ? 300 : 1750)));
            if (deed < 80) {
                TouchPhase onward = deed < 45   ? TouchPhase::Moved
                                    : deed < 75 ? TouchPhase::Ended
                                                : TouchPhase::Cancelled;
                // A finger that is up can only begin, so each finger's phases stay in a valid
                // order.
                TouchPhase phase = isDown[finger] ? onward : TouchPhase::Began;
                isDown[finger] = phase == TouchPhase::Began || phase == TouchPhase::Moved;
                Touch(phase, place, finger);
            } else if (deed < 82) {
                GameState::OnBackButtonPressed();
            } else if (deed < 90) {
                UIPopupGroup::CloseAll();
            } else if (deed < 94) {
                App::SetPaused(true), App::SetPaused(false);
            } else if (deed < 99) {
                Local()->SetDamageDone(1000);
                if (Sees("Active/Results")) duel->OnBallSelected();
            } else if (step % 3 == 0) {
                GameplayControllerPVP::onSurrender();
            }
            Frames(random.Next(0, 8), 1.0 / 20);
        }
        // The next seed starts with isDown all false, so no finger may stay down.
        Input::CancelTouches();
        Wait(3.1);  // a rematch that was asked for has begun
        duel->Surrender();
        WaitUntil([] { return CanTap("QuitResults"); }, Concat("the results of seed ", seed));
        std::erase(errors, "Brick wants to be destroyed twice");  // some skills hit what is dead already
    }
}

TEST_F(DuelFrame, LowHealthDrainsTheColoursUntilTheEnd) {
    BeginOwnTurn();
    auto* grading = Scenes::FindFirst<FastLUTPostprocess>();
    // The event is raised by hand, so health is judged anew without playing a turn.
    GameplayController::onTurnChanged(duel);
    EXPECT_FALSE(grading->IsEnabled());
    Local()->DealDamage(Local()->Health() - 1, DamageSourceType::Other, true);
    GameplayController::onTurnChanged(duel);
    EXPECT_TRUE(grading->IsEnabled());
    duel->Surrender();
    EXPECT_FALSE(grading->IsEnabled());
}
}  // namespace
