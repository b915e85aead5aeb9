/*
 * Draws the lives bar and the offers in the popup that sells lives. The bar works out from the
 * time of last use how many lives have come since, shows either a countdown or the other text, and
 * reports to its owner through the callbacks in its data model. The popup hands its offers out to
 * a growing list of panels in OnPrepare and redraws them in OnUpdateView.
 */
#include "screens/lives/life_views.h"
#include <algorithm>
#include "base/date_conversions.h"
#include "base/format.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "engine/ui/text.h"
#include "screens/chests/timer_panel.h"
#include "ui/localization/sprite_strings.h"

void UILifeBarPanel::OnInit() { _timerTextPanel->Init(this); }

// Lives that came while it was hidden are booked before the mission map asks for them.
void UILifeBarPanel::OnEnable() {
    if (DataModel()) OnPrepare();
}

// How many lives have come since the last one was used. It also finds the time until the next, if one is
// missing.
int UILifeBarPanel::CountRefilled() {
    const UILifeBarPanelDM& lives = *DataModel();
    // The cap matters when CurrentLives is below zero: at -2 of 5, seven would be missing, but no
    // more than five are counted. Above the maximum the number is negative and the loop below
    // doesn't run.
    int missing = std::min(lives.MaxLives - lives.CurrentLives, lives.MaxLives);
    DateTime now = TimeManager::UtcNow(), lastUsed = DataConverters::FromUnixTime(lives.LastTimeUsed);
    // Cleared first, for OnPrepare takes a zero span to mean that there is nothing to count down.
    deltaTimeToLife = {};
    int refilled = 0;
    // With 3 of 5 lives, 600 seconds a life and 700 seconds gone, the first arrival lies 100
    // seconds back and is counted. The second lies 500 seconds ahead and ends the loop: the result
    // is 1, the span 500 seconds.
    for (; refilled < missing; ++refilled) {
        DateTime arrival = lastUsed.AddSeconds(double(refilled + 1) * lives.LifeCurrencyRefillSeconds);
        if (arrival <= now) continue;
        deltaTimeToLife = arrival - now;
        break;
    }
    return refilled;
}

void UILifeBarPanel::OnPrepare() {
    int refilled = CountRefilled();
    bool isCounting = deltaTimeToLife > TimeSpan{};
    _timerText->object->SetActive(isCounting);
    _maxText->object->SetActive(!isCounting);
    if (isCounting)
        _timerTextPanel->CountDown(deltaTimeToLife, TimeSpan::Seconds(DataModel()->LifeCurrencyRefillSeconds),
                                   DataModel()->OnNewLife);
    else
        _timerTextPanel->Stop();
    // Last, for the owner prepares the bar anew.
    if (auto tell = DataModel()->OnEmulatedLives; tell && refilled > 0) tell(refilled);
}

void UILifeBarPanel::OnUpdateView() {
    if (!DataModel()) return;
    _lifeAmount->SetText(std::to_string(DataModel()->CurrentLives));
    _plusIcon->SetActive(DataModel()->CurrentLives < DataModel()->MaxLives);
}

void UILifeBarPanel::OnPanelClick() {
    if (!DataModel() || DataModel()->CurrentLives >= DataModel()->MaxLives) return;
    if (auto open = DataModel()->OnPanelClick) open();
}

void UILifeBarPanel::OnFlushView() {
    // The model may still be held elsewhere, so its callbacks are emptied. The timer is stopped
    // even if there is no model.
    if (UILifeBarPanelDM* lives = DataModel()) {
        lives->OnNewLife = lives->OnPanelClick = nullptr;
        lives->OnEmulatedLives = nullptr;
    }
    _timerTextPanel->Stop();
    _timerTextPanel->FlushView();
}

// ---- Buying

void ExtraLifeOptionPanel::OnUpdateView() {
    const ExtraLifeOptionPanelDM* offer = DataModel();
    bool isVisible = offer && offer->AmountOfLife > 0;
    object->SetActive(isVisible);
    if (!isVisible) return;
    lifeToGet->SetText(Concat("+", offer->AmountOfLife));
    _moreHearts->SetActive(offer->AmountOfLife > 1);
    if (offer->Currency == CurrencyCode::Coins || offer->Currency == CurrencyCode::Bucks)
        priceText->SetText(
            Format("{0}  {1:n0}", TMPSpriteStrings::GetCurrency(offer->Currency), offer->Price));
}

void ExtraLifeOptionPanel::OnRefillButtonClick() {
    if (auto buy = DataModel()->OnBuyButtonClick) buy(DataModel()->AmountOfLife);
}

void UIBuyLifePopup::OnPrepare() {
    // Panels are added but not removed. After three offers, a popup with two fills the first two
    // panels again and gives the third a null model, which hides it at the next update.
    while (std::ssize(_extraLivesPanelList) < DataModel()->AmountOfBuyOptions) {
        _extraLivesPanelList.push_back(_offerTemplate->Copy(_lifePanelsParent)->Get<ExtraLifeOptionPanel>());
        _extraLivesPanelList.back()->Init(this);
    }
    const auto& offers = DataModel()->LifePanelData;
    for (size_t i = 0; i < _extraLivesPanelList.size(); ++i)
        _extraLivesPanelList[i]->Prepare(i < offers.size() ? offers[i] : nullptr);
}

void UIBuyLifePopup::OnUpdateView() {
    for (ExtraLifeOptionPanel* offer : _extraLivesPanelList) offer->UpdateView();
}

REGISTER(UILifeBarPanelDM);
REGISTER(ExtraLifeOptionPanelDM);
REGISTER(UIBuyLifePopupDM);
REGISTER(UILifeBarPanel);
REGISTER(ExtraLifeOptionPanel);
REGISTER(UIBuyLifePopup);
