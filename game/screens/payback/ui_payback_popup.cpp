#include "screens/payback/ui_payback_popup.h"
#include "backend/requests/duel_requests.h"
#include "base/date_conversions.h"
#include "base/format.h"
#include "base/register.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/menu/outgame_hud.h"
#include "services/ads/ad_system.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_throbber.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"

namespace {
void OnRequestComplete(UserProfileInventory& inventory, const Object* shownCoins,
                       const std::optional<cloud::WatchAdRecoverCoins::Response>& response) {
    if (!response || response->Status != 0)
        return FloatingTextController::Show(
            LocalizationService::Instance()->GetFromFile("Texts", "FT_SOMETHINGWENTWRONG"));
    LogInfo("Coins recovered: ", response->RecoveredCoins);
    Prefs::SetString(PrefsKeys::RecoveryAdTime, std::to_string(ToTimestamp(DateTime::UtcNow())));
    inventory.SetSoftCurrency(inventory.SoftCurrency() + response->RecoveredCoins);
    if (shownCoins) UIOutgameHUD::FlyReward(shownCoins, response->RecoveredCoins, 0);
}
}  // namespace

void UIPaybackPopup::Offer(AdSystem& adverts, int coins) {
    if (!adverts.IsAdReady(AdType::Recovery))
        return LogInfo("Payback popup was supposed to be shown, but there are no ads available");
    if (coins == 0) return;
    auto offer = std::make_shared<UIPaybackPopupDM>();
    offer->CoinsRecovered = coins;
    UIPopupGroup::Open(offer);
}

void UIPaybackPopup::OnPrepare() {
    if (_adSystem->IsAdReady(AdType::Recovery)) AnalyticsManager::LogAdRewardedPrompt(AdType::Recovery);
}

void UIPaybackPopup::OnUpdateView() {
    _coinsLabel->SetText(Format("{0}{1:n0}", TMPSpriteStrings::SoftCurrency, DataModel()->CoinsRecovered));
    CloseIfAnswered();  // while it was covered
}

void UIPaybackPopup::OnClaimButtonClick() {
    if (DataModel()->isClaimed || !UIPopupGroup::IsPopupOpen(DataModelType())) return;
    _adSystem->WatchRewardedVideoAd(AdType::Recovery, [self = Ref(this)](bool isRewardEarned) {
        if (!self) return;
        self->UpdateView();
        if (isRewardEarned) self->SendRecoverCoinsRequest();
    });
}

void UIPaybackPopup::OnExitButtonClick() {
    if (UIPopupGroup::IsPopupOpen(DataModelType())) Close();
}

void UIPaybackPopup::SendRecoverCoinsRequest() {
    auto offer = std::static_pointer_cast<UIPaybackPopupDM>(UIView::DataModel());
    offer->isClaimed = true;
    GlobalLoadingThrobber::Show(
        this, [offer] { return offer->isAnswered; }, [this] { CloseIfAnswered(); });
    std::make_shared<PlayfabWatchAdRecoverCoinsRequest>()->Call(
        [offer, inventory = _userProfile->Inventory, coins = Ref(_coinsLabel->object)](const auto& response) {
            offer->isAnswered = true;
            OnRequestComplete(*inventory, coins, response);
        });
}

void UIPaybackPopup::CloseIfAnswered() {
    if (DataModel()->isAnswered) OnExitButtonClick();
}

REGISTER(UIPaybackPopupDM);
REGISTER(UIPaybackPopup);
