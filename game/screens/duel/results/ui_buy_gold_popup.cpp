#include "screens/duel/results/ui_buy_gold_popup.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/shop_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/shop/purchase.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_throbber.h"
#include "ui/kit/goods.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"

void UIBuyGoldPopup::OnUpdateView() {
    if (_baseItemSet->SoftCurrencyPacks.empty()) return;
    const BundleItem& pack = *_baseItemSet->SoftCurrencyPacks.front();
    _amountLabel->SetText(Format("{0}{1:n0}", TMPSpriteStrings::SoftCurrency, pack.ScQuantity));
    _restartButton->SetPrice(pack.Currency(), pack.Price(), _userProfile->Inventory->HasEnoughCurrency(pack));
}

void UIBuyGoldPopup::OnRestartButtonClicked() {
    if (DataModel()->isAnswered || !UIPopupGroup::IsPopupOpen(DataModelType())) return;
    const std::vector<BundleItem*>& packs = _baseItemSet->SoftCurrencyPacks;
    if (packs.empty() || !_userProfile->Inventory->HasEnoughCurrency(*packs.front())) {
        FloatingTextController::Show(
            LocalizationService::Instance()->GetFromFile("GUI", "NOT_ENOUGH_CURRENCY"));
        return Answer(DataModel()->onNotEnoughtHC);
    }
    auto isOver = std::make_shared<bool>(false);
    auto ends = [isOver, id = packs.front()->ItemId()](bool isBought) {
        return [=](Transaction*) {
            LogInfo(isBought ? "Success buy promotion with " : "Failed to buy promotion with ", id);
            if (isBought) PlayBoughtSound();
            *isOver = true;
        };
    };
    GlobalLoadingThrobber::Show(this, [isOver] { return *isOver; });
    _shopData->Buy(*packs.front(), ends(true), ends(false));
    Answer(DataModel()->onAccept);
}

// Also when something else has closed it: whoever opened it is waiting.
void UIBuyGoldPopup::OnCloseEnd() {
    if (!IsCovered() && DataModel() && !std::exchange(DataModel()->isAnswered, true) && DataModel()->onClose)
        DataModel()->onClose();
}

void UIBuyGoldPopup::Answer(std::function<void()> tell) {
    if (std::exchange(DataModel()->isAnswered, true)) return;
    if (UIPopupGroup::IsPopupOpen(DataModelType())) Close();
    if (tell) tell();
}

REGISTER(UIBuyGoldPopupDM);
REGISTER(UIBuyGoldPopup);
