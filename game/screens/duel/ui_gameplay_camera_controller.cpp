/*
 * Sets the strength of the colour grading from the local player's share of health, anew at each
 * turn, at sudden death and at the end of the game. One handler serves all three events and works
 * from the controller's present state, so it doesn't matter which one called.
 */
#include "screens/duel/ui_gameplay_camera_controller.h"
#include <algorithm>
#include "base/register.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "ui/widgets/color_grading.h"
#include "ui/widgets/scene_dissolve.h"

namespace {
constexpr float gradeTime = 1;  // seconds
}

void UIGameplayCameraController::Start() {
    // In test mode nothing is subscribed, so the picture keeps its colours.
    if (MatchMode::inTestMode) return;
    for (auto* event : {&GameplayController::onTurnChanged, &GameplayController::onSuddenDeathStateEntered,
                        &GameplayController::onGameEnded})
        event->Add(this, &UIGameplayCameraController::Grade);
}

void UIGameplayCameraController::Grade(GameplayController* controller) {
    // The end takes the effect off at once, with no fade.
    if (controller->HasEnded()) return _lutPostProcess->SetLutVisibility(0, 0);
    const PlayerController* local = controller->LocalPlayerController();
    // 30 of 120 gives 0.25. The lower bound of 1 keeps a maximum of 0 from dividing by zero.
    float share = float(local->Health()) / float(std::max(1, local->MaxHealth()));
    float strength = _lutVisibilityPerLocalLife.At(share);
    // Both events of a turn ask for the same, and the second would cut the first one's fade short.
    if (strength != _lutPostProcess->lutVisibility) _lutPostProcess->SetLutVisibility(strength, gradeTime);
}

void UIGameplayCameraController::DissolveScene() {
    if (_sceneDissolvePostprocess) _sceneDissolvePostprocess->Dissolve(0, 1, _sceneDissolveTime, true);
}

REGISTER(UIGameplayCameraController);
