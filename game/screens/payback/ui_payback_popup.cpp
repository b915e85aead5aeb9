/*
 * Offers an advert in return for coins, and claims them from the server once the advert has been
 * watched. Control runs from Offer through the claim button and the video's callback to
 * SendRecoverCoinsRequest. The data model holds the state of the claim, isClaimed and then
 * isAnswered, and is shared with the callbacks. Keep and Send both use its ReportId, so they speak
 * of the same claim.
 */
#include "screens/payback/ui_payback_popup.h"
#include "backend/match_reports.h"
#include "base/format.h"
#include "base/register.h"
#include "engine/ui/text.h"
#include "protocol/functions/duels.h"
#include "screens/menu/outgame_hud.h"
#include "services/ads/ad_system.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"
#include "ui/localization/sprite_strings.h"

void UIPaybackPopup::Offer(AdSystem& adverts, int coins) {
    if (!adverts.IsAdReady(AdType::Recovery))
        return LogInfo("Payback popup was supposed to be shown, but there are no ads available");
    if (coins == 0) return;
    auto offer = std::make_shared<UIPaybackPopupDM>();
    offer->CoinsRecovered = coins;
    UIPopupGroup::Open(offer);
}

void UIPaybackPopup::OnPrepare() {
    // An advert may have stopped being ready since Offer checked, so the prompt is logged only if
    // there still is one.
    if (_adSystem->IsAdReady(AdType::Recovery)) AnalyticsManager::LogAdRewardedPrompt(AdType::Recovery);
}

void UIPaybackPopup::OnUpdateView() {
    _coinsLabel->SetText(Format("{0}{1:n0}", TMPSpriteStrings::SoftCurrency, DataModel()->CoinsRecovered));
    CloseIfAnswered();  // while it was covered
}

void UIPaybackPopup::OnClaimButtonClick() {
    // isClaimed is set only after a reward was earned, so a player who breaks off the video can
    // try again.
    if (DataModel()->isClaimed || !UIPopupGroup::IsPopupOpen(DataModelType())) return;
    auto onClosed = [self = Ref(this)](bool isRewardEarned) {
        // The popup may be gone by the time the video closes.
        if (!self) return;
        self->UpdateView();
        if (isRewardEarned) self->SendRecoverCoinsRequest();
    };
    _adSystem->WatchRewardedVideoAd(AdType::Recovery, onClosed, [id = DataModel()->ReportId] {
        MatchReports::Keep(id, cloud::WatchAdRecoverCoins());
    });
}

void UIPaybackPopup::OnExitButtonClick() {
    if (UIPopupGroup::IsPopupOpen(DataModelType())) Close();
}

void UIPaybackPopup::SendRecoverCoinsRequest() {
    // A shared pointer, so that the answer can still be noted in the model after the popup has let
    // go of it.
    auto offer = std::static_pointer_cast<UIPaybackPopupDM>(UIView::DataModel());
    offer->isClaimed = true;
    GlobalLoadingThrobber::Show(
        this, [offer] { return offer->isAnswered; }, [this] { CloseIfAnswered(); });
    MatchReports::Send(offer->ReportId, cloud::WatchAdRecoverCoins(),
                       [offer, coins = Ref(_coinsLabel->object)](const auto& answer) {
                           // Set before the outcome is looked at: the throbber waits for it, and a
                           // failed request must end the wait too.
                           offer->isAnswered = true;
                           if (!answer) return;  // it is kept, and asked again
                           if (answer->Status != 0) return ShowNotice("FT_SOMETHINGWENTWRONG");
                           if (!coins) return;
                           UIOutgameHUD::FlyReward(coins, answer->RecoveredCoins, 0);
                           Untold::StrikeOut(offer->ReportId);
                       });
}

// If the popup doesn't count as open now, nothing closes; OnUpdateView then tries again.
void UIPaybackPopup::CloseIfAnswered() {
    if (DataModel()->isAnswered) OnExitButtonClick();
}

REGISTER(UIPaybackPopupDM);
REGISTER(UIPaybackPopup);
