// The HUD as the owner of the lives bar: it refills the lives, and buys more.
#include <algorithm>
#include "backend/requests/mission_requests.h"
#include "config/init_data.h"
#include "profile/screen_requests.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "screens/lives/life_data_models.h"
#include "screens/menu/outgame_hud.h"
#include "screens/shop/purchase.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"

// One life, and all that are missing unless that is the same.
std::shared_ptr<UIBuyLifePopupDM> UIOutgameHUD::MakeLifeOffers() {
    const GameConfig& config = _initData->GameConfigs;
    // The price is fixed when the offer is made, but OnLifeBuyRequested counts and prices anew at
    // the tap.
    auto offer = [&](int lives) {
        auto option = std::make_shared<ExtraLifeOptionPanelDM>();
        option->AmountOfLife = lives;
        option->Price = lives * config.LifeCurrencyHCCost;
        option->Currency = CurrencyCode::Bucks;
        option->OnBuyButtonClick = [hud = Ref(this)](int amount) { hud->OnLifeBuyRequested(amount); };
        return option;
    };
    int missing = config.LifeCurrencyLimit - _userProfile->Inventory->LifeCurrency();
    auto offers = std::make_shared<UIBuyLifePopupDM>();
    offers->AmountOfBuyOptions = AMOUNT_OF_BUYLIFE_OPTIONS;
    // With a limit of 5 and 3 lives left, the offers are 1 and 2 lives. With 4 left both would be
    // 1, so the second place stays null though AmountOfBuyOptions is still 2.
    offers->LifePanelData = {offer(1), missing == 1 ? nullptr : offer(missing)};
    return offers;
}

void UIOutgameHUD::PrepareLifeBarPanel() {
    auto lives = std::make_shared<UILifeBarPanelDM>();
    lives->CurrentLives = _userProfile->Inventory->LifeCurrency();
    lives->MaxLives = _initData->GameConfigs.LifeCurrencyLimit;
    lives->LastTimeUsed = _userProfile->Data->lifeCurrencyData.value_or(LifeCurrencyData{}).LastUsedLife;
    lives->LifeCurrencyRefillSeconds = _initData->GameConfigs.LifeCurrencyReffillRateSeconds;
    lives->OnNewLife = [hud = Ref(this)] { hud->OnLiveCurrencyCooldown(); };
    lives->OnEmulatedLives = [hud = Ref(this)](int amount) { hud->OnLivesEmulated(amount); };
    // The offers are made now and not at the tap, so they keep the number missing at this moment
    // until the bar is prepared again.
    lives->OnPanelClick = [offers = MakeLifeOffers()] { UIPopupGroup::Open(offers); };
    if (UIPanel* bar = LifeBar()) bar->Prepare(lives);
}

// A purchase needs a new data model, because the bar's numbers and its offers were read from the
// profile when the old one was built.
void UIOutgameHUD::RebuildLifeBar() {
    PrepareLifeBarPanel();
    if (UIPanel* bar = LifeBar()) bar->UpdateView();
}

void UIOutgameHUD::OnLiveCurrencyCooldown() {
    // Books the life first, so that the test below counts it: at 4 of 5 it fills the bar, and
    // nothing is left to buy.
    OnLivesEmulated(1);
    if (_userProfile->Inventory->LifeCurrency() >= _initData->GameConfigs.LifeCurrencyLimit)
        CloseBuyLifePopup();
}

// The server counts the same by itself, so it is told nothing.
void UIOutgameHUD::OnLivesEmulated(int amountOfEmulated) {
    std::optional<LifeCurrencyData>& clock = _userProfile->Data->lifeCurrencyData;
    if (!clock) clock.emplace();
    // Moves the clock on by the time those lives took, in milliseconds, and doesn't set it to now,
    // so a refill that is partly over keeps its progress. Two lives at 1800 seconds add 3600000.
    // The cast comes first because the product could overflow an int.
    clock->LastUsedLife +=
        int64_t(amountOfEmulated) * _initData->GameConfigs.LifeCurrencyReffillRateSeconds * 1000;
    _userProfile->Inventory->SetLifeCurrency(_userProfile->Inventory->LifeCurrency() + amountOfEmulated);
}

void UIOutgameHUD::CloseBuyLifePopup() {
    if (UIPopupGroup::IsPopupOpen(TypeOf<UIBuyLifePopupDM>()))
        UIPopupGroup::Close(TypeOf<UIBuyLifePopupDM>());
}

void UIOutgameHUD::OnLifeBuyRequested(int amountLivesRequested) {
    if (_isBuyingLives) return;
    // A life may have come since the offer was made, and the server sells only those that are missing.
    int missing = _initData->GameConfigs.LifeCurrencyLimit - _userProfile->Inventory->LifeCurrency();
    // A request for 3 when only 2 are missing buys 2 and is priced as 2. At zero or below there is
    // nothing to buy, and the popup closes without a call.
    int amount = std::min(amountLivesRequested, missing);
    if (amount <= 0) return CloseBuyLifePopup();
    int price = amount * _initData->GameConfigs.LifeCurrencyHCCost;
    if (_userProfile->Inventory->HardCurrency() < price) return ScreenRequests::onOpenNotEnoughBucks(price);

    _isBuyingLives = true;
    GlobalLoadingThrobber::Show(this, [this] { return !_isBuyingLives; });
    auto request = std::make_shared<PlayFabBuyExtraLifeRequest>();
    request->LifeAmountToBuy = amount;
    request->Call([hud = Ref(this), profile = _userProfile](const auto& response) {
        // Lowered before the response is looked at, so that a failed call also ends the throbber
        // and allows another try.
        if (hud) hud->_isBuyingLives = false;
        if (!response) return;
        // Compared before SetLifeCurrency below, or the two numbers would be equal and no purchase
        // would sound.
        if (response->LivesAfterTransaction > profile->Inventory->LifeCurrency()) PlayBoughtSound();
        // A refusal, too, tells how things stand. They are booked even when the menu is gone.
        profile->Inventory->SetHardCurrency(response->HardCurrencyAfterTransaction);
        profile->Data->lifeCurrencyData = response->LifeCurrencyData;
        profile->Inventory->SetLifeCurrency(response->LivesAfterTransaction);
        if (hud) hud->OnBuyExtraLivesRespond();
    });
}

void UIOutgameHUD::OnBuyExtraLivesRespond() {
    UIPopupGroup::CloseAll();
    RebuildLifeBar();
}
