/*
 * Sells a promotion's bundle in a popup. Offer drops a promotion that has no bundle in the
 * catalogue and opens the popup for the rest; OnPrepare then looks the bundle up again, and
 * OnUpdateView fills in rewards, title, price, chest and countdown from it. The countdown's end, a
 * chest that starts to open and a missing bundle all lead to CloseIfCurrent, which acts only while
 * this popup is the current one. A purchase closes the popup first, and its result is shown as an
 * opened chest.
 */
#include "screens/shop/special_offer_popup.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/scenes/resources.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/promotion.h"
#include "profile/shop/reward_lines.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/chests/single_reward_panel.h"
#include "screens/chests/timer_panel.h"
#include "screens/shop/purchase.h"

// The caller must check for null: the cast gives it both for an id that the set doesn't find and
// for an item that isn't a bundle.
BundleItem* BundleOf(const BasePromotion& promotion) {
    BaseItem* item = Resources::FindAsset<BaseItemSet>("BaseItemSet")->Find(promotion.BundleId);
    auto* bundle = dynamic_cast<BundleItem*>(item);
    if (!bundle)
        LogWarning("Promotion ", promotion.Id, " has no bundle in the catalogue: ", promotion.BundleId);
    return bundle;
}

void ShowCountdown(UITMPTimerPanel* timer, const BasePromotion& promotion, std::function<void()> onFinished) {
    auto* timed = dynamic_cast<const ITimebasedPromotion*>(&promotion);
    timer->object->SetActive(timed);
    if (!timed) return;
    const TimeSpan length = TimeSpan::Minutes(promotion.Length);  // all of it is left until it begins
    // The cap keeps the time left within the full length: with a length of 60 minutes and 90 left
    // on the clock, it counts down 60 of 60.
    timer->CountDown(std::min(timed->TimeLeft(), length), length, std::move(onFinished));
}

void UISpecialOfferPopup::Offer(std::shared_ptr<BasePromotion> promotion) {
    if (!promotion || !BundleOf(*promotion)) return;
    auto offer = std::make_shared<UISpecialOfferPopupDM>();
    offer->Promotion = std::move(promotion);
    UIPopupGroup::Open(offer);
}

void UISpecialOfferPopup::OnInit() {
    _timerPanel->Init(this);
    ChestSlotsSystem::onChestOpeningStartedResponse.Add(this, [this](bool) { CloseIfCurrent(); });
}

void UISpecialOfferPopup::OnPrepare() { _bundleItem = Shared(BundleOf(*DataModel()->Promotion)); }

void UISpecialOfferPopup::OnSeen() {
    // Begins here rather than in OnPrepare, so that a popup which is prepared but not yet seen
    // uses up none of the offer's time.
    if (_bundleItem) DataModel()->Promotion->TryToStartPromotion();
}

void UISpecialOfferPopup::OnUpdateView() {
    if (!_bundleItem) return CloseIfCurrent();
    const BasePromotion& promotion = *DataModel()->Promotion;
    ShowRewards();
    _promotionTitleTMP->SetText(promotion.Title());
    _buyButtonPriceTMP->SetText(_bundleItem->PriceText());
    _chestIcon->sprite = SpritesManager::GetSprite(SpriteType::Chest, _lootboxId);

    auto* timed = dynamic_cast<const ITimebasedPromotion*>(&promotion);
    if (timed && timed->TimeLeft() < TimeSpan()) CloseIfCurrent();
    ShowCountdown(_timerPanel, promotion, [this] { CloseIfCurrent(); });
}

// Panels are added when there are too few and never removed. After five rewards, a bundle of three
// reuses the first three panels and hides the other two.
void UISpecialOfferPopup::ShowRewards() {
    auto rewards = BundleItemExtension::GetSingleRewards(*_bundleItem, *_baseItemSet);
    while (_singleRewardPanels.size() < rewards.size()) {
        _singleRewardPanels.push_back(
            _singleRewardPanelTemplate->Copy(_singleRewardParent)->Get<UISingleRewardPanel>());
        _singleRewardPanels.back()->Init(this);
    }
    for (size_t i = 0; i < _singleRewardPanels.size(); ++i) {
        _singleRewardPanels[i]->object->SetActive(i < rewards.size());
        if (i >= rewards.size()) continue;
        auto line = std::make_shared<UISingleRewardPanelDM>();
        line->Description = rewards[i];
        _singleRewardPanels[i]->Prepare(line);
        _singleRewardPanels[i]->UpdateView();
    }
}

void UISpecialOfferPopup::CloseIfCurrent() {
    // The callbacks can come while another popup is on top, and Close must not run then.
    if (IsCurrent()) Close();
}

void UISpecialOfferPopup::OnBuyButtonClick() {
    // A shared pointer of its own, because the promotion is still needed after Close().
    std::shared_ptr<BasePromotion> promotion = DataModel()->Promotion;
    if (!IsCurrent() || !promotion->IsRunning()) return;  // it is still coming up, and can't be bought yet
    LogInfo("Try to open bundleItem ", promotion->BundleId, ".");
    // Takes a copy of the chest's id instead of the popup, which is already closing when the
    // purchase begins.
    auto onBought = [lootboxId = _lootboxId](Transaction* purchase) {
        UIOpenChestPopup::OpenWithReward(lootboxId, purchase->Brought());
    };
    Close();
    BuyBehindThrobber(_shopData, *promotion, "bundleItem with " + promotion->BundleId, onBought);
}

REGISTER(UISpecialOfferPopupDM);
REGISTER(UISpecialOfferPopup);
