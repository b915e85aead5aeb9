/*
 * Offers a pack of coins to a player who can't pay an entry fee, and tells the opener how it went
 * through a callback. OnUpdateView chooses _pack, on which CanHelp and the button then rely. The
 * data model's isAnswered is shared by Answer and OnCloseEnd, so that the opener hears one answer.
 */
#include "screens/duel/results/ui_buy_gold_popup.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/shop_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/shop/purchase.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_throbber.h"
#include "ui/kit/goods.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

int64_t UIBuyGoldPopup::MissingCoins() const {
    // A fee of 500 with 320 coins in hand gives 180. With enough coins the result is 0 or less.
    return int64_t(DataModel()->EntryFee) - _userProfile->Inventory->SoftCurrency();
}

bool UIBuyGoldPopup::CanHelp() const {
    // A pack that was found may still be too small or too expensive, so both are checked.
    return _pack && _pack->ScQuantity >= MissingCoins() && _userProfile->Inventory->HasEnoughCurrency(*_pack);
}

void UIBuyGoldPopup::OnUpdateView() {
    _pack = BundleItem::FindPack(_baseItemSet->SoftCurrencyPacks, &BundleItem::ScQuantity, MissingCoins());
    _text->SetText(GuiText(CanHelp() ? "BUYGOLD_TEXT" : "BUYGOLD_TOO_DEAR"));
    if (!_pack) return;
    _packImage->sprite = _pack->Icon();
    _amountLabel->SetText(Format("{0}{1:n0}", TMPSpriteStrings::SoftCurrency, _pack->ScQuantity));
    _restartButton->SetPrice(_pack->Currency(), _pack->Price(), CanHelp());
}

void UIBuyGoldPopup::OnRestartButtonClicked() {
    if (DataModel()->isAnswered || !UIPopupGroup::IsPopupOpen(DataModelType())) return;
    // Also the way out when no pack was found, so _pack is set below this.
    if (!CanHelp()) {
        FloatingTextController::Show(GuiText("NOT_ENOUGH_CURRENCY"));
        return Answer(DataModel()->onNotEnoughtHC);
    }
    // The popup closes before the purchase need be over. The result callbacks and the throbber
    // therefore share this flag by value and don't touch the popup.
    auto isOver = std::make_shared<bool>(false);
    auto ends = [isOver, id = _pack->ItemId()](bool isBought) {
        return [=](Transaction*) {
            LogInfo(isBought ? "Success buy promotion with " : "Failed to buy promotion with ", id);
            if (isBought) PlayBoughtSound();
            *isOver = true;
        };
    };
    GlobalLoadingThrobber::Show(this, [isOver] { return *isOver; });
    _shopData->Buy(*_pack, ends(true), ends(false));
    Answer(DataModel()->onAccept);
}

// Also when something else has closed it: whoever opened it is waiting.
void UIBuyGoldPopup::OnCloseEnd() {
    // A popup that is merely covered hasn't ended and gives no answer yet.
    if (!IsCovered() && DataModel() && !std::exchange(DataModel()->isAnswered, true) && DataModel()->onClose)
        DataModel()->onClose();
}

void UIBuyGoldPopup::Answer(std::function<void()> tell) {
    // Marked before Close, or OnCloseEnd would send onClose as well. The callback is a copy, so it
    // doesn't depend on the data model after closing.
    if (std::exchange(DataModel()->isAnswered, true)) return;
    if (UIPopupGroup::IsPopupOpen(DataModelType())) Close();
    if (tell) tell();
}

REGISTER(UIBuyGoldPopupDM);
REGISTER(UIBuyGoldPopup);
