#include "screens/settings/rate_us_popup.h"
#include "base/register.h"
#include "core/game_state.h"
#include "screens/settings/rate_us_manager.h"
#include "services/analytics/analytics_manager.h"

namespace {
// Hours: one short of three days and of a week, so that a player with a fixed time of day is met.
constexpr int pauseAfterLater = 71, pauseAfterNo = 167;
}  // namespace

// The page bar closes the popup at the back key, which puts it off like its cross.
void UIRateUsPopup::OnInit() {
    GameState::OnBackButtonPressed.Add(this, [this] {
        if (object->IsActive() && !IsCovered()) RateUsManager::PauseFor(pauseAfterLater);
    });
}

void UIRateUsPopup::OnPrepare() { AnalyticsManager::LogRateUsPopUp(); }

void UIRateUsPopup::OnYesButtonClick() {
    AnalyticsManager::LogRateUsSubmit();
    RateUsManager::OpenStore();
    Close();
}

void UIRateUsPopup::OnLaterButtonClick() {
    AnalyticsManager::LogRateUsLater();
    RateUsManager::PauseFor(pauseAfterLater);
    Close();
}

void UIRateUsPopup::OnNoButtonClick() {
    AnalyticsManager::LogRateUsCancel();
    RateUsManager::PauseFor(pauseAfterNo);
    Close();
}

REGISTER(UIRateUsPopupDM);
REGISTER(UIRateUsPopup);
