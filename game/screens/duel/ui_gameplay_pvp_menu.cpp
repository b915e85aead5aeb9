/*
 * Sets up the surroundings of the board and opens the settings by button or back key. The duel is
 * remembered when it starts, and until then the settings stay shut.
 */
#include "screens/duel/ui_gameplay_pvp_menu.h"
#include "base/register.h"
#include "core/game_state.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "screens/duel/ui_pvp_settings_popup.h"

void UIGameplayPVPMenu::Awake() {
    GameState::OnBackButtonPressed.Add(this, &UIGameplayPVPMenu::OnSettingsButton);
    GameplayController::onGameStarted.Add(this, [this](GameplayController* duel) { _duel = duel; });
}

void UIGameplayPVPMenu::Start() {
    // In Start and not in Awake, so that the handlers above are already in place when the object
    // is switched off.
    if (!UIMenuGroup::IsOpen(DataModelType())) object->SetActive(false);
}

void UIGameplayPVPMenu::OnUpdateView() {
    // A rotated match turns the trees over by a negative height.
    _treesContainer->SetLocalScale({1, MatchMode::isRotated ? -1.0f : 1.0f, 1});
    _settingsButton->SetActive(!GameplayController::Tutorial());
}

// Not after the duel's end either: nothing would close the popup before the results.
void UIGameplayPVPMenu::OnSettingsButton() {
    if (!_duel || _duel->HasEnded() || UIPopupGroup::IsPopupOpen()) return;
    // The back key is heard even while another menu is open, and must do nothing then.
    if (!UIMenuGroup::IsOpen(DataModelType())) return;
    UIPopupGroup::Open(std::make_shared<UIPVPSettingsPopupDM>());
}

REGISTER(UIGameplayPVPMenuDM);
REGISTER(UIGameplayPVPMenu);
