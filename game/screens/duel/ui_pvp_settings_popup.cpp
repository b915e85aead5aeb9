/*
 * Takes the popup away when the duel's end is requested or the player gives up. Several paths may
 * ask for that after one tap, so they share a close that checks first.
 */
#include "screens/duel/ui_pvp_settings_popup.h"
#include "base/register.h"
#include "pvp/gameplay_controller_pvp.h"

void UIPVPSettingsPopup::OnInit() {
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController*) { CloseIfOpen(); });
}

void UIPVPSettingsPopup::OnDeInit() { GameplayControllerPVP::OnEndGameRequestCall.RemoveAll(this); }

void UIPVPSettingsPopup::OnSurrenderButtonClick() {
    if (!UIPopupGroup::IsPopupOpen(DataModelType())) return;  // a tap while it leaves
    GameplayControllerPVP::onSurrender();
    CloseIfOpen();  // the duel's end has mostly done so
}

void UIPVPSettingsPopup::CloseIfOpen() {
    // A second request finds it closed and does nothing.
    if (UIPopupGroup::IsPopupOpen(DataModelType())) Close();
}

REGISTER(UIPVPSettingsPopupDM);
REGISTER(UIPVPSettingsPopup);
