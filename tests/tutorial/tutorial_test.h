/*
 * Base for tests that play the game as a new player, from the launch as a guest to the menu after
 * the first duel. The fixture records completed steps and spoken lines, while the helpers wait for
 * a step or a button before they go on. WinFirstDuel calls BeginFirstDuel itself and comes before
 * LeaveResults.
 */
#pragma once
#include <algorithm>
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/player_controller.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/duel_driver.h"
#include "testing/game_test.h"

// The whole game, for a player who has never seen it.
class NewPlayerTest : public GameTest, public DuelDriver {
protected:
    using enum TutorialStep;

    std::vector<TutorialStep> steps;  // as they were completed
    std::vector<std::string> lines;   // that the avatars have said
    Referable listener;

    void SetUp() override {
        GameTest::SetUp();
        // Set after the base's own set-up, so that this has the last word, and before any launch.
        // The listeners below then miss nothing.
        TutorialController::isSkipped = false;
        TutorialController::onTutorialStepCompleted.Add(
            &listener, [this](TutorialStep step, const auto&) { steps.push_back(step); });
        TutorialEvents::onSay.Add(&listener,
                                  [this](const TutorialEvents::Line& line) { lines.push_back(line.text); });
    }

    void QuitAndComeBack() {
        Wait(0.1);  // what was sent arrives
        Relaunch();
        WaitForStartUp();
    }

    static bool IsDone(TutorialStep step) { return TutorialController::StepCompleted(step); }

    static void BeginFirstDuel() {
        Launch();
        WaitForStartUp();
        Tap("Buttons/Guest");
        WaitUntil([] { return IsDone(match_start); }, "the first duel");
    }

    // Without playing it.
    static void WinFirstDuel() {
        BeginFirstDuel();
        Wait(2);
        Duel()->EndWith(MatchResult::Win);
        // Returns with the results still open, so the caller can leave them or quit on them.
        WaitUntil([] { return IsDone(win_screen); }, "the results");
    }
    static void LeaveResults() {
        WaitFor("Continue", 20);
        Tap("Continue");
        WaitForMenu();
    }
};
