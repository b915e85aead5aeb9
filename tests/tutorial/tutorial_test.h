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
#include "testing/game_test.h"

// The whole game, for a player who has never seen it.
class NewPlayerTest : public GameTest {
protected:
    using enum TutorialStep;

    std::vector<TutorialStep> steps;  // as they were completed
    std::vector<std::string> lines;   // that the avatars have said
    Referable listener;

    void SetUp() override {
        GameTest::SetUp();
        TutorialController::isSkipped = false;
        ForgetThisRun();
        TutorialController::onTutorialStepCompleted.Add(&listener,
                                                        [this](TutorialStep step) { steps.push_back(step); });
        TutorialEvents::onSay.Add(&listener,
                                  [this](const TutorialEvents::Line& line) { lines.push_back(line.text); });
    }

    static void ForgetThisRun() {
        TutorialEvents::TutorialPhaseEnded = TutorialController::FirstTimeBricksCollision = false;
    }
    void QuitAndComeBack() {
        Wait(0.1);  // what was sent arrives
        ForgetThisRun();
        Relaunch();
        WaitForStartUp();
    }

    static bool IsDone(TutorialStep step) { return TutorialController::StepCompleted(step); }
    static GameplayControllerPVP* Duel() { return Scenes::FindFirst<GameplayControllerPVP>(); }
    static bool CanShoot() {
        PlayerController* player = Duel() ? Duel()->LocalPlayerController() : nullptr;
        return player && player->HasTurn() && player->shootHandler->Status() == ShootState::CanShoot;
    }

    static void BeginFirstDuel() {
        Launch();
        WaitForStartUp();
        Tap("Buttons/Guest");
        WaitUntil([] { return IsDone(match_start); }, "the first duel");
    }

    // Does what the screen asks for: the skill when the hand points at it, else a shot by the slider.
    void PlayUntil(const std::function<bool()>& isSo, double seconds = 300) {
        constexpr float pulls[] = {45, -60, 80, -30, 110, -95};  // pixels
        for (double end = Time::SinceStart() + seconds; !isSo(); Wait(0.1)) {
            if (Time::SinceStart() > end) WaitUntil(isSo, "the duel to get on", 0);
            if (Sees("Skill/Hand")) Tap("Player/Skill");
            if (!CanShoot() || !CanTap("Slider/Area/Knob")) continue;
            Wait(0.5);
            Vector2 knob = PlaceOf(Find("Slider/Area/Knob"));
            Drag(knob, knob + Vector2{pulls[_shots++ % std::size(pulls)], 0});
        }
    }

    // Without playing it.
    static void WinFirstDuel() {
        BeginFirstDuel();
        Wait(2);
        Duel()->EndWith(MatchResult::Win);
        WaitUntil([] { return IsDone(win_screen); }, "the results");
    }
    static void LeaveResults() {
        WaitFor("Continue", 20);
        Tap("Continue");
        WaitForMenu();
    }

private:
    size_t _shots = 0;
};
