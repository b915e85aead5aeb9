/*
 * Turns requests from the profile into chest popups and passes rewards and failures on to them.
 * Awake subscribes to the requests and to the closing of popups. A slot's info gets a model made
 * here, while the opening of chests goes through the static functions of UIOpenChestPopup.
 */
#include "screens/chests/chest_request_listener.h"
#include "base/register.h"
#include "profile/screen_requests.h"
#include "screens/chests/chest_info_popup.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/menu/outgame_scene.h"

void ChestRequestListener::Awake() {
    ScreenRequests::onOpenChestInfo.Add(this, &ChestRequestListener::OpenInfo);
    ScreenRequests::onOpenChest.Add(this, &ChestRequestListener::OpenChest);
    ScreenRequests::onChestReward.Add(this, &ChestRequestListener::HandOver);
    ScreenRequests::onChestFailed.Add(this, &ChestRequestListener::Fail);
    UIPopupGroup::onPopupClosed.Add(this, &ChestRequestListener::OnPopupClosed);
}

// The queue is reached through a static function and belongs to no single popup, so it is emptied
// when the menu goes.
void ChestRequestListener::OnDestroy() { UIOpenChestPopup::ClearQueue(); }

void ChestRequestListener::OpenInfo(ChestSlotViewModel* slot) {
    auto info = std::make_shared<UIChestSlotInfoPopupDM>();
    info->ChestSlot = slot;
    UIPopupGroup::Open(info);
}

void ChestRequestListener::OpenChest(const std::string& lootboxId) {
    UIOpenChestPopup::CustomOpen(lootboxId);
}

void ChestRequestListener::HandOver(const ChestReward& reward) {
    if (auto chest = UIOpenChestPopup::GetLastDataModel()) chest->TriggerChestRewardReceived(reward);
}

void ChestRequestListener::Fail() { UIOpenChestPopup::FailOldest(); }

// Not the popup's own hook: a chest that is refused at once may be closed before it was ever seen.
void ChestRequestListener::OnPopupClosed(const Type& dataModelType) {
    // Types are compared by address; the closing of other popups doesn't touch the music.
    if (&dataModelType != &TypeOf<UIOpenChestPopupDM>()) return;
    // While another chest is covered or open, the music waits for the last one to close.
    if (_openChestPopup->IsCovered() || UIPopupGroup::IsPopupOpen(dataModelType)) return;
    UIOutgameSceneController::ResumeMusic();
}

REGISTER(ChestRequestListener);
