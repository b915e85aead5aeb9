#include "screens/settings/rate_us_popup.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/web_addresses.h"
#include "core/prefs_keys.h"
#include "engine/app/prefs.h"
#include "services/analytics/analytics_manager.h"

namespace {
// Hours: one short of three days and of a week, so that a player with a fixed time of day is met.
constexpr int pauseAfterLater = 71, pauseAfterNo = 167;
}  // namespace

void UIRateUsPopup::OpenStore() {
    WebAddresses::Open(InitData::StoreURL());
    Prefs::SetInt(PrefsKeys::RateUsClicked, 1);
}

void UIRateUsPopup::OnPrepare() { AnalyticsManager::LogRateUsPopUp(); }

void UIRateUsPopup::OnYesButtonClick() {
    AnalyticsManager::LogRateUsSubmit();
    OpenStore();
    Close();
}

void UIRateUsPopup::OnLaterButtonClick() {
    AnalyticsManager::LogRateUsLater();
    CloseFor(pauseAfterLater);
}

void UIRateUsPopup::OnNoButtonClick() {
    AnalyticsManager::LogRateUsCancel();
    CloseFor(pauseAfterNo);
}

void UIRateUsPopup::CloseFor(int hours) {
    Prefs::SetString(PrefsKeys::RateUsShowTime,
                     std::to_string(ToTimestamp(DateTime::UtcNow().AddHours(hours))));
    Close();
}

REGISTER(UIRateUsPopupDM);
REGISTER(UIRateUsPopup);
