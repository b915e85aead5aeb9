/*
 * Turns the provider's callbacks for one advert into events that name this instance. The loading
 * flag ties it together: RequestAd sets it, a load's success or failure clears it, and IsReady
 * trusts the advert only while it is clear.
 */
#include "services/ads/ad_instance.h"
#include "services/analytics/analytics_names.h"
#include "ui/framework/notice.h"

AdInstance::AdInstance(std::string adUnitId, ::AdUnit adUnit)
    : AdUnitId(std::move(adUnitId)), AdUnit(std::move(adUnit)) {
    RequestAd();  // its answer comes in a later frame, when the ad system listens
}

bool AdInstance::IsReady() {
    if (!_isLoading && _advert->IsLoaded()) return true;
    // Does nothing during a load. After a failure it starts the next one, so asking again later is
    // the way to retry.
    RequestAd();
    return false;
}

void AdInstance::RequestAd() {
    if (std::exchange(_isLoading, true)) return;
    LogInfo("[AdSystem] Request", Kind(), " for type: ", AnalyticsNames::Of(AdUnit.Type));
    _advert = AdProvider::Instance().Create(AdUnit.AdUnitType, AdUnitId);
    // Listening comes before Load(), so that no answer can slip by.
    Listen(*_advert);
    _advert->Load();
}

void AdInstance::Listen(Advert& advert) {
    advert.onLoaded.Add(this, [this] {
        LogInfo("[AdSystem] ", Kind(), " loaded!");
        _isLoading = false;
        onAdReady();
    });
    advert.onFailedToLoad.Add(this, [this] {
        LogWarning("[AdSystem] ", Kind(), " unavailable!");
        _isLoading = false;
    });
    advert.onOpening.Add(this, [this] {
        LogInfo("[AdSystem] ", Kind(), " started!");
        onAdOpened(this);
    });
    advert.onClosed.Add(this, [this] {
        LogInfo("[AdSystem] ", Kind(), " closed!");
        // The replacement is requested before the listeners are told, so it is already loading
        // when they react.
        RequestAd();
        onAdClosed(this);
    });
    advert.onEarnedReward.Add(this, [this] {
        LogInfo("[AdSystem] ", Kind(), " reward earned!");
        onRewardEarned(this);
    });
    advert.onFailedToShow.Add(this, [this] {
        LogWarning("[AdSystem] ", Kind(), " failed to show!");
        TellNoAdvert();
    });
    advert.onLeavingApplication.Add(this, [this] { LogInfo("[AdSystem] ", Kind(), " clicked!"); });
}

void AdInstance::TellNoAdvert() { ShowNotice("FT_FAILED_TO_WATCH_AD"); }
