/*
 * Shows what a chest may hold and offers the fitting action: to start or hurry the opening of one
 * in a slot, or to buy one from the shop. The type of the data model decides which, through casts
 * that give null for the other kind. Preparing for a slot subscribes to the changes of all slots,
 * a change refreshes the view, and the end of closing unsubscribes. The handlers here close the
 * popup through CloseIfCurrent, since timers and answers may arrive while another popup is on top.
 */
#include "screens/chests/chest_info_popup.h"
#include <boost/algorithm/string/case_conv.hpp>
#include "base/date_conversions.h"
#include "base/log.h"
#include "base/register.h"
#include "base/text.h"
#include "config/sprites_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/screen_requests.h"
#include "profile/shop/shop_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/chests/single_reward_panel.h"
#include "screens/chests/timer_panel.h"
#include "services/ads/ad_system.h"
#include "ui/framework/loading_throbber.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"
#include "ui/widgets/grayscale_helper.h"

using SlotState = ChestSlotViewModel::SlotState;

std::vector<SingleRewardDescription> UIChestSlotInfoPopupDM::Rewards() const {
    // A model whose slot is gone gives an empty list.
    return ChestSlot ? ChestSlot->Rewards() : std::vector<SingleRewardDescription>();
}

std::vector<SingleRewardDescription> UIChestShopInfoPopupDM::Rewards() const {
    return LootboxExtension::GetSingleRewards(Lootbox);
}

void UIChestInfoPopup::OnEnable() {
    _adSystem->onAdReady.Add(this, &UIChestInfoPopup::OnAdReady);
    ChestSlotsSystem::onChestOpeningStartedResponse.Add(this,
                                                        &UIChestInfoPopup::OnChestOpeningStartedResponse);
}

void UIChestInfoPopup::OnDisable() {
    if (_adSystem) _adSystem->onAdReady.Remove(this, &UIChestInfoPopup::OnAdReady);
    ChestSlotsSystem::onChestOpeningStartedResponse.Remove(this,
                                                           &UIChestInfoPopup::OnChestOpeningStartedResponse);
}

void UIChestInfoPopup::OnInit() {
    _timerPanel->Init(this);
    // The template is only a source of copies and stays hidden itself.
    _singleRewardPanelTemplate->SetActive(false);
}

void UIChestInfoPopup::OnDeInit() {
    if (_timerPanel) _timerPanel->DeInit();
}

// Null for an offer of the shop, and also for a slot model without a slot, so callers must test
// it.
ChestSlotViewModel* UIChestInfoPopup::Slot() const {
    auto* inSlot = CastDataModel<UIChestSlotInfoPopupDM>();
    return inSlot ? inSlot->ChestSlot.Get() : nullptr;
}

void UIChestInfoPopup::OnPrepare() {
    ChestSlotViewModel* slot = Slot();
    _timerTransform->SetActive(slot != nullptr);
    if (!slot) return;
    // Of the others, too: this one can't be started before they are open.
    for (const auto& any : _chestSlotsSystem->ChestSlotViewModel())
        any->onChanged.Add(this, &UIChestInfoPopup::OnUpdateView);
    // The wait has ended while the popup was covered, and no timer runs that would close it.
    if (slot->State() == SlotState::ToOpen) CloseIfCurrent();
}

void UIChestInfoPopup::OnCloseEnd() {
    _timerPanel->Stop();
    // The handlers were put on all slots, not just the one shown, so they are taken off all.
    for (const auto& any : _chestSlotsSystem->ChestSlotViewModel())
        any->onChanged.Remove(this, &UIChestInfoPopup::OnUpdateView);
}

void UIChestInfoPopup::CloseIfCurrent() {
    // Compares the models themselves, not their types, so a popup for another chest on top stays
    // open.
    if (DataModel() && UIPopupGroup::CurrentPopupDM().get() == DataModel()) Close();
}

void UIChestInfoPopup::OnUpdateView() {
    // A chest that is opened at once empties its slot while the popup is still leaving.
    if (Slot() && Slot()->State() == SlotState::Empty) return CloseIfCurrent();
    RefreshRewardPanels();
    auto* offer = CastDataModel<UIChestShopInfoPopupDM>();
    // At most one of the three buttons shows: a locked slot can be started, a waiting one opened
    // now, and an offer bought.
    _openButtonTransform->SetActive(Slot() && Slot()->State() == SlotState::Locked);
    _openNowButtonTransform->SetActive(Slot() && Slot()->State() == SlotState::Waiting);
    _buyButtonTransform->SetActive(offer != nullptr);
    if (Slot()) ShowSlot(*Slot());
    if (offer) ShowOffer(offer->Lootbox);
}

// Panels are reused, and their number only grows. With 5 panels and 3 rewards the last 2 are
// hidden; with 6 rewards one more is copied.
void UIChestInfoPopup::RefreshRewardPanels() {
    std::vector<SingleRewardDescription> rewards = DataModel()->Rewards();
    while (_singleRewardPanels.size() < rewards.size()) {
        Object* copy = _singleRewardPanelTemplate->Copy(_singleRewardPanelTemplate->Parent());
        _singleRewardPanels.push_back(copy->Get<UISingleRewardPanel>());
        _singleRewardPanels.back()->Init(this);
    }
    for (size_t i = 0; i < _singleRewardPanels.size(); ++i) {
        UISingleRewardPanel* panel = _singleRewardPanels[i];
        panel->object->SetActive(i < rewards.size());
        // A hidden panel keeps its old model, which is replaced when the panel is needed again.
        if (i >= rewards.size()) continue;
        auto line = std::make_shared<UISingleRewardPanelDM>();
        line->Description = rewards[i];
        panel->Prepare(line);
        panel->UpdateView();
    }
}

// Takes the arena by value because it strips the spaces: "Arena 3" becomes "Arena3" and then the
// key PVP_ARENASELECT_ARENA3_TITLE. The chest's id is put in upper case for its text, but used as
// it is for the sprite.
void UIChestInfoPopup::ShowChest(const std::string& id, std::string arena) {
    std::erase(arena, ' ');
    auto texts = LocalizationService::Instance();
    _chestNameTMP->SetText(texts->GetFromFile("Items", boost::to_upper_copy(id)));
    _arenaTierTMP->SetText(GuiText("PVP_ARENASELECT_" + boost::to_upper_copy(arena) + "_TITLE"));
    _chestIcon->sprite = SpritesManager::GetSprite(SpriteType::Chest, id);
}

void UIChestInfoPopup::ShowSlot(const ChestSlotViewModel& slot) {
    ShowChest(slot.Name(), slot.ArenaTier());
    _adGrayscale->SetGrayscale(true);
    if (slot.State() == SlotState::Locked) {
        _openingTimeTMP->SetText(ToTimeString(slot.OpeningTime(), 2));
        _openingTimeButtonTMP->SetText(ToTimeString(slot.OpeningTime(), 2));
        // Only the colour tells that another chest is opening; the button itself stays active.
        _openButtonTransform->Get<Image>()->sprite =
            Sprite::Find(_chestSlotsSystem->IsAnyOpening() ? "kit/button_navy" : "kit/button_gold");
    } else if (slot.State() == SlotState::Waiting) {
        _timerPanel->CountDown(slot.TimeLeft(), slot.OpeningTime(),
                               [popup = Ref(this)] { popup->CloseIfCurrent(); });
        // A wait that is already over closes the popup at once, without relying on the countdown.
        if (slot.TimeLeft() < TimeSpan()) CloseIfCurrent();
    }
}

void UIChestInfoPopup::ShowOffer(const Lootbox& lootbox) {
    // Builds the name that ShowChest turns into a key: tier 3 gives "Arena 3".
    ShowChest(lootbox.Id, Concat("Arena ", lootbox.Tier));
    _buyButtonPriceTMP->SetText(TMPSpriteStrings::GetPrice(lootbox.Currency, lootbox.Price));
}

// The popup stays open here; OnChestOpeningStartedResponse closes it when the answer comes.
void UIChestInfoPopup::OnStartOpeningClick() {
    if (Slot()) Slot()->StartOpening();
}

void UIChestInfoPopup::OnInstantOpenClick() {
    ChestSlotViewModel* slot = Slot();
    // The slot may have changed its state since the button was drawn.
    if (!slot || slot->State() != SlotState::Waiting) return;
    // The price depends on the time left, so it is worked out at the tap.
    int price = ChestSlotsSystem::SecondsToHardCurrency(int(slot->TimeLeft().TotalSeconds()));
    // Closes first, so that the request for more currency doesn't meet this popup still open. The
    // slot was fetched before, as Slot() relies on the data model.
    CloseIfCurrent();
    if (!_userProfile->Inventory->HasEnoughCurrency(CurrencyCode::Bucks, price))
        return ScreenRequests::onOpenNotEnoughBucks(price);
    LogInfo("Try to instant open chest slot ", slot->SlotId(), ".");
    slot->InstantOpenWithHC();
}

void UIChestInfoPopup::OnAdReady() { _adGrayscale->SetGrayscale(false); }

void UIChestInfoPopup::OnAdSkipClick() {
    if (!Slot()) return;
    // Gray again until OnAdReady reports an ad.
    _adGrayscale->SetGrayscale(true);
    Slot()->SpeedUpByAd();
}

void UIChestInfoPopup::OnBuyButtonClick() {
    auto* offer = CastDataModel<UIChestShopInfoPopupDM>();
    if (!offer) return;
    // A copy, because the popup is closed before the purchase and its model may go with it.
    Lootbox lootbox = offer->Lootbox;
    LogInfo("Try to open chest ", lootbox.Id, ".");
    CloseIfCurrent();

    // Shared by both callbacks and the throbber, which may need it after this function has
    // returned. Each callback must set it, or the throbber's condition would never become true.
    auto isAnswered = std::make_shared<bool>(false);
    _shopData->Buy(
        &lootbox,
        [isAnswered, id = lootbox.Id](Transaction* transaction) {
            LogInfo("Success buy lootbox with ", id);
            *isAnswered = true;
            // A transaction of another type or without a reward opens no chest, but the flag set
            // above has already ended the wait.
            if (auto* bought = dynamic_cast<LootboxTransaction*>(transaction); bought && bought->Reward)
                UIOpenChestPopup::OpenWithReward(id, *bought->Reward);
        },
        [isAnswered, id = lootbox.Id](Transaction* transaction) {
            // The transaction may be null here; then nothing is logged, but the wait still ends.
            if (transaction) LogInfo("Failed to buy lootbox with ", id);
            *isAnswered = true;
        });
    GlobalLoadingThrobber::Show(this, [isAnswered] { return *isAnswered; });
}

REGISTER(UIChestInfoPopupDM);
REGISTER(UIChestSlotInfoPopupDM);
REGISTER(UIChestShopInfoPopupDM);
REGISTER(UIChestInfoPopup);
