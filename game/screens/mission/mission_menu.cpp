/*
 * Ties a mission's events to the pause button and to the warning of a near loss. The menu gets its
 * controller when the game starts; until then RefreshLosingWarning and OnBackButtonPressed do
 * nothing. Turn changes, blocks moving backward, life savers and finished skills lead to a new
 * look at the grid, and ShowWarning displays the result.
 */
#include "screens/mission/mission_menu.h"
#include <algorithm>
#include "base/register.h"
#include "core/game_state.h"
#include "engine/ui/image.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "match/states/move_objects_pve.h"
#include "pve/gameplay_controller_pve.h"
#include "screens/mission/end_popups.h"
#include "ui/elements/interactable_element.h"

namespace {
constexpr float pulseTime = 1;  // seconds
}

void UIGameplayPVEMenu::Awake() {
    GameplayController::onGameStarted.Add(this, &UIGameplayPVEMenu::OnGameStarted);
    GameplayController::onGameEnded.Add(this, [this](GameplayController*) { ShowWarning(false); });
    GameplayController::onTurnChanged.Add(this, [this](GameplayController*) { RefreshLosingWarning(); });
    GameplayStateMoveObjectsPVE::OnBlocksStartMovingBackward.Add(this,
                                                                 &UIGameplayPVEMenu::RefreshLosingWarning);
    GameplayControllerPVE::OnUseLifeSaver.Add(this, &UIGameplayPVEMenu::RefreshLosingWarning);
    SkillPVE::OnSkillUsed.Add(this, [this](SkillPVE* skill) {
        // Removed before it is added, so a skill used repeatedly keeps one subscription. The check
        // waits for the effect to complete and so reads the board as the skill left it.
        skill->onEffectComplete.RemoveAll(this);
        skill->onEffectComplete.Add(this, &UIGameplayPVEMenu::RefreshLosingWarning);
    });
    GameState::OnBackButtonPressed.Add(this, &UIGameplayPVEMenu::OnBackButtonPressed);
    _pauseButton->pointerClick.Add(this, [this](PointerEventData*, bool) { OnBackButtonPressed(); });
}

void UIGameplayPVEMenu::OnGameStarted(GameplayController* controller) {
    // Set first, because ShowWarning reaches the player through it.
    _gameplayController = controller;
    ShowWarning(false);
}

void UIGameplayPVEMenu::OnBackButtonPressed() {
    if (!_gameplayController || UIPopupGroup::IsPopupOpen()) return;
    if (MatchMode::inTestMode) return GameplayControllerPVE::onTestGameEnded(false);
    UIPopupGroup::Open(std::make_shared<UIPVEQuitConfirmationPopupDM>());
}

void UIGameplayPVEMenu::RefreshLosingWarning() {
    // After the end a late event must not bring back the warning that onGameEnded has hidden.
    if (!_gameplayController || _gameplayController->HasEnded()) return;
    LogInfo("RefreshLosingWarning");
    GridController* grid = _gameplayController->Grid();
    bool isClose = std::ranges::any_of(grid->GetHorizontalLine(grid->Height() - 2),
                                       [](GridCell* cell) { return cell->ContainsBrick(); });
    LogInfo("RefreshLosingWarning: ", isClose ? "Show" : "Hide");
    ShowWarning(isClose);
}

void UIGameplayPVEMenu::ShowWarning(bool isShown) {
    _losingWarning->SetActive(isShown);
    // Stands before the early returns, so the player's alert follows the sign in each case.
    _gameplayController->LocalPlayerController()->SetIsAlerted(isShown);
    if (!isShown) return _losingWarningAnimation.Cancel();
    // A refresh while the pulse is running leaves it alone; otherwise each event would start it
    // over.
    if (!_losingWarningAnimation.IsDone()) return;
    _losingWarningAnimation = ValueTo(this, 0, 1, pulseTime, [this](float share) {
                                  _losingWarningIMG->SetAlpha(_losingWarningAnimationCurve.At(share));
                              }).Repeat();
}

REGISTER(UIPVEMenuGroup);
REGISTER(UIGameplayPVEMenu);
