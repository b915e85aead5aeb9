/*
 * Lets the player tick or buy boosters before a mission and hands the ticked ones to its
 * controller. The ticks live in _checkmarksStates, one per slot, and a tap that changes them calls
 * UpdateView, which redraws the slots. Slot, tick and booster share one index, so the order of the
 * boosters must not change while the popup is open. Play collects the ids, clears the ticks and
 * closes before it fires.
 */
#include "screens/mission/booster_popup.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/item_kinds.h"
#include "profile/shop/shop_data.h"
#include "profile/user_profile.h"
#include "pve/gameplay_controller_pve.h"
#include "screens/mission/end_popups.h"
#include "screens/mission/mission_views.h"
#include "ui/elements/interactable_element.h"
#include "ui/framework/ui_context_panel.h"

void BoosterSlot::Show(const BoosterItem& booster, bool isTicked) {
    _icon->sprite = SpritesManager::GetSprite(SpriteType::PowerUp, booster.ItemId());
    _price->SetText(booster.PriceText());
    _amount->SetText(Concat("x", booster.Count()));
    // Exactly one of the two shows: the toggle for a booster he owns, the buy button for one he
    // has run out of.
    toggle->object->SetActive(booster.Count() > 0);
    buyButton->object->SetActive(booster.Count() <= 0);
    _checkmark->SetActive(isTicked);
    _glow->SetActive(isTicked);
}

void UIBoosterSelectionPopup::OnInit() {
    _checkmarksStates.assign(_slots.size(), false);
    for (size_t i = 0; i < _slots.size(); ++i) {
        BoosterSlot& slot = *_slots[i];
        // The handlers copy i; a reference to the loop's counter would be dead by the first tap.
        slot.iconButton->pointerClick.Add(this, [=, this](auto*, bool) { OnBoosterIconClick(i); });
        slot.iconButton->pointerHoldStart.Add(
            this, [=, this](PointerEventData* press, bool) { OnBoosterIconStartHold(i, press); });
        slot.iconButton->pointerHoldStop.Add(this, [this](auto*, bool) { OnBoosterIconStopHold(); });
        slot.toggle->pointerClick.Add(this, [=, this](auto*, bool) { OnToggleClick(i); });
        slot.buyButton->pointerClick.Add(this, [=, this](auto*, bool) { OnBuyButtonClick(i); });
    }
}

void UIBoosterSelectionPopup::OnPrepare() {
    // The exchange gives the old value and sets the flag, so one data model counts as one start
    // however often it is prepared.
    if (!std::exchange(DataModel()->isCounted, true)) CountStart();
    _levelLabel->SetText(MissionViews::LevelTitle(DataModel()->Level));
    for (size_t i = 0; i < _stars.size(); ++i) {
        _stars[i]->SetActive(int(i) < DataModel()->Stars);
        _darkStars[i]->SetActive(int(i) >= DataModel()->Stars);
    }
}

void UIBoosterSelectionPopup::CountStart() {
    // With AdAfterPVEGames at 3, the first two starts only count; the third sets the counter back
    // to 0 and asks for an ad.
    if (++_gamesPlayed < _initData->GameConfigs.AdAfterPVEGames) return;
    _gamesPlayed = 0;
    UIMissionCompletePopup::DisplayAdUponCompletion = true;
}

void UIBoosterSelectionPopup::OnUpdateView() {
    const auto& boosters = DataModel()->Boosters;
    for (size_t i = 0; i < _slots.size(); ++i) {
        // Slots beyond the boosters are hidden, and the next line must not index the list for
        // them.
        _slots[i]->object->SetActive(i < boosters.size());
        if (i < boosters.size()) _slots[i]->Show(*boosters[i], _checkmarksStates[i]);
    }
    _speechBubbleAvatar->sprite = MissionViews::FaceOf(*_userProfile);
}

void UIBoosterSelectionPopup::OnBoosterIconClick(size_t index) {
    DataModel()->Boosters[index]->Count() < 1 ? OnBuyButtonClick(index) : OnToggleClick(index);
}

void UIBoosterSelectionPopup::OnToggleClick(size_t index) {
    _play->spends = true;  // it uses up what he has ticked, or begins without what he wants
    _checkmarksStates[index].flip();
    UpdateView();
}

void UIBoosterSelectionPopup::OnBuyButtonClick(size_t index) {
    if (!UIPopupGroup::IsPopupOpen(DataModelType())) return;
    _play->spends = true;
    // The tick waits for Buy's callback, so a purchase that doesn't reach it leaves the tick as it
    // was.
    MissionViews::Buy(*_shopData, *DataModel()->Boosters[index], this, [=, this] {
        _checkmarksStates[index] = true;
        UpdateView();
    });
}

void UIBoosterSelectionPopup::OnBoosterIconStartHold(size_t index, PointerEventData* press) {
    const SkillDataPVE* skill = DataModel()->Boosters[index]->Data();
    if (skill)
        MissionViews::ShowDescription(press, skill->Id, skill->Value1.empty() ? 0 : skill->Value1.front());
}

void UIBoosterSelectionPopup::OnBoosterIconStopHold() { MissionViews::HideDescription(); }

void UIBoosterSelectionPopup::OnPlayButtonClick() {
    if (!UIPopupGroup::IsPopupOpen(DataModelType())) return;  // a second tap would bring the first wave again
    std::vector<std::string> ids;
    for (size_t i = 0; i < std::min(_slots.size(), DataModel()->Boosters.size()); ++i)
        if (_checkmarksStates[i]) ids.push_back(DataModel()->Boosters[i]->ItemId());
    // Cleared after the ids are taken, so that these ticks don't carry over to the next mission.
    _checkmarksStates.assign(_slots.size(), false);
    _play->spends = false;
    // Fetched from the data model before Close, so the last call doesn't depend on the popup still
    // having one.
    Ref<GameplayControllerPVE> mission = DataModel()->GameplayControllerReference;
    Close();
    mission->FireBoosters(ids);
}

REGISTER(BoosterSlot);
REGISTER(UIBoosterSelectionPopup);
