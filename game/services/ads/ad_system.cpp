/*
 * Offers adverts by placement and reports how they went. The instances' events only set flags and
 * note the reporter; OnUpdate turns these into analytics and callbacks, so callers hear of them in
 * the manager's frame. A Watch call stores its callbacks just before it shows the advert, and the
 * frame that handles the event takes them out again. Init must come before the Watch calls, since
 * it fills the map they search.
 */
#include "services/ads/ad_system.h"
#include <algorithm>
#include "base/register.h"
#include "services/analytics/analytics_manager.h"
#include "services/analytics/analytics_names.h"

void AdSystem::Init() {
    if (IsInit) return;
    LogInfo("[AdSystem] Initializing the adverts");
    AdProvider::Instance().Initialize(_appAndroidId);
    // Makes a handler that raises the given flag. It keeps a reference, which holds because the
    // flags are members and not locals.
    auto noteIn = [this](bool& flag) {
        return [this, &flag](AdInstance* reporter) {
            _currentAdInstance = reporter;
            flag = true;
        };
    };
    for (const AdUnit& unit : _adUnits) {
        auto instance = std::make_unique<AdInstance>(GetAdUnitId(unit.Type), unit);
        instance->onAdReady.Add(this, [this] { _adReady = true; });
        instance->onAdOpened.Add(this, noteIn(_adOpened));
        instance->onAdClosed.Add(this, noteIn(_adClosed));
        instance->onRewardEarned.Add(this, noteIn(_adRewardEarned));
        // The first unit of a type wins: a second one isn't inserted, and its instance is
        // destroyed at the end of this pass.
        _adInstances.try_emplace(unit.Type, std::move(instance));
    }
    IsInit = true;
}

void AdSystem::DeInit() {
    _adInstances.clear();
    // Events noted but not yet handled are dropped with their instances.
    _adReady = _adOpened = _adClosed = _adRewardEarned = false;
}

std::string AdSystem::GetAdUnitId(AdType type) const {
    auto unit = std::ranges::find(_adUnits, type, &AdUnit::Type);
    // The first unit of the type decides, and a type that isn't listed gives an empty id.
    return unit != _adUnits.end() ? unit->AdUnitAndroidId : "";
}

AdInstance* AdSystem::Find(AdType type) const {
    if (auto found = _adInstances.find(type); found != _adInstances.end()) return found->second.get();
    LogError("[AdSystem] Can't find ad instance for type: ", AnalyticsNames::Of(type));
    return nullptr;
}

bool AdSystem::IsAdReady(AdType type) {
    AdInstance* instance = Find(type);
    return instance && instance->IsReady();
}

void AdSystem::WatchRewardedVideoAd(AdType type, OnRewardedAdClosedCallback closeCallback,
                                    std::function<void()> onEarned) {
    AnalyticsManager::LogAdRewardedClick(type);
    AdInstance* instance = Find(type);
    if (!instance) return AdInstance::TellNoAdvert();
    if (instance->IsReady()) {
        // Stored only once the advert is ready, so a refused request doesn't overwrite the
        // callbacks of an earlier one.
        _rewardedAdClosedCallback = std::move(closeCallback);
        _onRewardEarned = std::move(onEarned);
        _adRewardEarned = false;  // the one before may have reported its reward after its close
        return instance->Show();
    }
    LogWarning("[AdSystem] RewardedVideoAd is not ready!");
    AdInstance::TellNoAdvert();
    // The caller is answered at once, with false for no reward, instead of in OnUpdate.
    if (closeCallback) closeCallback(false);
}

void AdSystem::WatchInterstitialAd(AdType type, OnInterstitialAdClosedCallback closeCallback) {
    AdInstance* instance = Find(type);
    if (!instance) return AdInstance::TellNoAdvert();
    if (instance->IsReady()) {
        _interstitialAdClosedCallback = std::move(closeCallback);
        return instance->Show();
    }
    LogWarning("[AdSystem] InterstitialAd is not ready!");
    AdInstance::TellNoAdvert();
    if (closeCallback) closeCallback();
}

void AdSystem::OnUpdate() {
    // Readiness needs no reporter, so it is told before the check below.
    if (std::exchange(_adReady, false)) onAdReady();
    if (!_currentAdInstance) return;
    const AdType type = _currentAdInstance->AdUnit.Type;
    const bool isRewarded = _currentAdInstance->IsRewarded();
    // Opening, reward and close are handled in this order, so they are told in sequence even if
    // all three were noted since the last frame.
    if (std::exchange(_adOpened, false))
        isRewarded ? AnalyticsManager::LogAdRewardedOpen(type)
                   : AnalyticsManager::LogAdInterstitialOpen(type);
    // The flag stays up for OnRewardedAdClosed, while taking the callback out makes it run once.
    // With a reward in frame 10 and the close in frame 12, onEarned runs in 10 and the close
    // callback gets true in 12.
    if (_adRewardEarned)
        if (auto callback = std::exchange(_onRewardEarned, {})) callback();
    if (std::exchange(_adClosed, false)) isRewarded ? OnRewardedAdClosed(type) : OnInterstitialAdClosed(type);
}

// The callbacks are taken out first: one may show the next advert, and so replace itself.
void AdSystem::OnRewardedAdClosed(AdType type) {
    // Read and cleared before the callback, which may start another rewarded advert that needs the
    // flag down.
    const bool isEarned = std::exchange(_adRewardEarned, false);
    AnalyticsManager::LogAdRewardedClose(type);
    if (isEarned) AnalyticsManager::LogAdRewardedEarned(type);
    if (auto callback = std::exchange(_rewardedAdClosedCallback, {})) callback(isEarned);
}

void AdSystem::OnInterstitialAdClosed(AdType type) {
    AnalyticsManager::LogAdInterstitialClose(type);
    if (auto callback = std::exchange(_interstitialAdClosedCallback, {})) callback();
}

REGISTER(AdUnit);
REGISTER(AdSystem);
