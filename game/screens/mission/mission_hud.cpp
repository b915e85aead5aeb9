/*
 * Shows the level number and the hard currency in a top panel that slides in while a selling popup
 * is open and out again after it. The events of UIPopupGroup decide the direction, and ScrollHUD
 * moves the panel with a single tween. What OnInit subscribes to, OnDeInit must give up.
 */
#include "screens/mission/mission_hud.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pve/mission_popups.h"
#include "pve/pve_data.h"
#include "screens/shop/shop_menu.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
// Compares the addresses of type descriptors, so a model derived from one of these two would not
// count.
bool Sells(const Type& popup) {
    return &popup == &TypeOf<UIMissionFailPopupDM>() || &popup == &TypeOf<UIBoosterSelectionPopupDM>();
}
}  // namespace

void UIPVEHUD::OnInit() {
    UserProfileInventory::onHardCurrencyChanged.Add(
        this, [this](int, int bucks) { _hcValueTMP->SetText(Format("{0:n0}", bucks)); });
    UIPopupGroup::onPopupOpened.Add(this, &UIPVEHUD::OnPopupOpened);
    UIPopupGroup::onPopupClosed.Add(this, &UIPVEHUD::OnPopupClosed);
    _topPanel->object->SetActive(false);
}

void UIPVEHUD::OnDeInit() {
    UserProfileInventory::onHardCurrencyChanged.RemoveAll(this);
    UIPopupGroup::onPopupOpened.RemoveAll(this);
    UIPopupGroup::onPopupClosed.RemoveAll(this);
    // The tween's steps use this view and its panel, so it must not run on after them.
    _scroll.Cancel();
}

void UIPVEHUD::OnUpdateView() {
    const auto& inventory = _userProfile->Inventory;  // none in a test run
    _hcValueTMP->SetText(Format("{0:n0}", inventory ? inventory->HardCurrency() : 0));
    _levelNumberValue->SetText(ToText(_pveData->SelectedLevel));
}

void UIPVEHUD::OnPopupOpened(const Type& popup) {
    if (!Sells(popup)) return;
    // Fresh numbers first, so that the panel does not slide in with old ones.
    UpdateView();
    ScrollHUD(true);
}

// It may be told after the next one has opened.
void UIPVEHUD::OnPopupClosed(const Type& popup) {
    auto current = UIPopupGroup::CurrentPopupDM();
    if (Sells(popup) && !(current && Sells(*TypeOfObject(*current)))) ScrollHUD(false);
}

void UIPVEHUD::ScrollHUD(bool down) {
    _scroll.Cancel();
    auto place = [this](float y) { _topPanel->SetAnchoredPosition({0, y}); };
    if (down) {
        // A slide down starts from the hidden place, 290 by default, and is placed there before
        // the panel becomes visible.
        place(_deltaY);
        _topPanel->object->SetActive(true);
    }
    // The way up starts wherever the panel is: broken off at 100, it turns back from 100 to 290
    // without a jump.
    _scroll = ValueTo(this, _topPanel->AnchoredPosition().y, down ? 0 : _deltaY, _hudAppearTimeSec, place);
    if (!down) _scroll.OnDone([this] { _topPanel->object->SetActive(false); });
}

void UIPVEHUD::OnSCClick() {
    UITivaneMenuGroup::Open(std::make_shared<UIShopMenuStartingCategoryDMOf<UIShopSoftCategoryDM>>());
}

void UIPVEHUD::OnHCClick() {
    UITivaneMenuGroup::Open(std::make_shared<UIShopMenuStartingCategoryDMOf<UIShopHardCategoryDM>>());
}

REGISTER(UIPVEHUD);
