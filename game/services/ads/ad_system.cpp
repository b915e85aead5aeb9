#include "services/ads/ad_system.h"
#include "base/register.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/localization_service.h"

namespace {
void TellNoAdvert() {
    FloatingTextController::Show(
        LocalizationService::Instance()->GetFromFile("Texts", "FT_FAILED_TO_WATCH_AD"));
}
}  // namespace

bool AdSystem::IsAdReady(AdType) { return false; }

void AdSystem::WatchRewardedVideoAd(AdType type, OnRewardedAdClosedCallback closeCallback) {
    AnalyticsManager::LogAdRewardedClick(type);
    TellNoAdvert();
    if (closeCallback) closeCallback(false);
}

void AdSystem::WatchInterstitialAd(AdType, OnInterstitialAdClosedCallback closeCallback) {
    TellNoAdvert();
    if (closeCallback) closeCallback();
}

REGISTER(AdSystem);
