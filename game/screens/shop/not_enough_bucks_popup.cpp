#include "screens/shop/not_enough_bucks_popup.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/screen_requests.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/shop/purchase.h"
#include "ui/localization/sprite_strings.h"

namespace {
// Canvas units from the middle.
constexpr float windowAbove = 300;
constexpr float lowestTap = -170;  // half way between the two places of "Buy"
}  // namespace

void UINotEnoughBucksPopup::OnPrepare() {
    // Whoever taps once more where he has found a price would buy this pack instead.
    Vector2 tap;
    RTransform()->ScreenToLocal(Input::PointerPosition(), tap);
    _window->SetAnchoredPosition({0, tap.y < lowestTap ? windowAbove : 0});

    int64_t missing = std::abs(int64_t(_userProfile->Inventory->HardCurrency()) - DataModel()->ItemPrice);
    _hrPack = BundleItem::FindPack(_itemSet->HardCurrencyPacks, &BundleItem::HcQuantity, missing);
}

void UINotEnoughBucksPopup::OnUpdateView() {
    _offer->SetActive(bool(_hrPack));
    if (!_hrPack) return;
    _packImage->sprite = _hrPack->Icon();
    _packRewardTMP->SetText(Format("{0}{1:n0}", TMPSpriteStrings::HardCurrency, _hrPack->HcQuantity));
    _packPriceTMP->SetText(_hrPack->PriceText());
}

// It closes first: a purchase that fails at once opens this popup again.
void UINotEnoughBucksPopup::OnBuyButtonClick() {
    if (UIPopupGroup::CurrentPopupDM().get() != DataModel()) return;
    std::shared_ptr<BundleItem> pack = _hrPack;
    Close();
    BuyBehindThrobber(_shopData, *pack, "item " + pack->ItemId());
}

void NotEnoughBucksListener::Awake() {
    ScreenRequests::onOpenNotEnoughBucks.Add(
        this, [](int price) { UIPopupGroup::Open(std::make_shared<UINotEnoughBucksPopupDM>(price)); });
}

REGISTER(UINotEnoughBucksPopupDM);
REGISTER(UINotEnoughBucksPopup);
REGISTER(NotEnoughBucksListener);
