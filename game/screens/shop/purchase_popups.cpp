/*
 * Asks the player to confirm a purchase and passes a yes on to the callback in the popup's data
 * model. The popups don't buy anything themselves.
 */
#include "screens/shop/purchase_popups.h"
#include "base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "screens/shop/shop_texts.h"

namespace {
// A second tap finds the popup on its way out.
void CloseAndAccept(UIPopup* popup, std::function<void()> onAccept) {
    // The callback came by value, so it can still be called after the popup has closed. It may be
    // empty, and then the popup just closes.
    if (!UIPopupGroup::IsPopupOpen(popup->DataModelType())) return;
    popup->Close();
    if (onAccept) onAccept();
}
}  // namespace

void UIPurchaseConfirmationPopup::OnAcceptClick() { CloseAndAccept(this, DataModel()->onAccept); }

void UIShopItemPopup::OnAcceptClick() { CloseAndAccept(this, DataModel()->onAccept); }

void UIShopItemPopup::OnPrepare() {
    _itemNameText->SetText(GuiText(PackNameKey(DataModel()->ItemId)));
    _price->SetText(DataModel()->price);
    _priceText->SetText(DataModel()->priceText);
    _itemIcon->sprite = DataModel()->itemIcon;
}

REGISTER(UIPurchaseConfirmationPopupDM);
REGISTER(UIPurchaseConfirmationPopup);
REGISTER(UIShopItemPopupDM);
REGISTER(UIShopItemPopup);
