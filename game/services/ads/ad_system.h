#pragma once
#include <functional>
#include <map>
#include <vector>
#include "engine/scenes/asset.h"
#include "services/ads/ad_instance.h"

// Shows adverts at their placements: the asset "AdSystem". What the provider reports is passed on once a
// frame.
class AdSystem : public Asset {
public:
    using OnRewardedAdClosedCallback = std::function<void(bool isRewardEarned)>;
    using OnInterstitialAdClosedCallback = std::function<void()>;

    Event<> onAdReady;  // any placement has loaded one
    bool IsInit = false;

    void Init();
    void DeInit();
    void OnUpdate();

    bool IsAdReady(AdType type);
    // Without a ready advert both tell the player so, and call back at once. They never call back for a
    // placement without a unit, or when the advert fails to show. A callback may outlive its screen. What the
    // player is owed from the moment of earning on is for onEarned: the game may not live to see the close.
    void WatchRewardedVideoAd(AdType type, OnRewardedAdClosedCallback closeCallback,
                              std::function<void()> onEarned = {});
    void WatchInterstitialAd(AdType type, OnInterstitialAdClosedCallback closeCallback);
    std::string GetAdUnitId(AdType type) const;

private:
    std::string _appIOSId, _appAndroidId;  // the provider's; this build uses the second
    std::vector<AdUnit> _adUnits;          // of two for one placement the first counts

    std::map<AdType, std::unique_ptr<AdInstance>> _adInstances;
    Ref<AdInstance> _currentAdInstance;  // the last to report
    bool _adReady = false, _adOpened = false, _adClosed = false, _adRewardEarned = false;
    std::function<void()> _onRewardEarned;
    OnRewardedAdClosedCallback _rewardedAdClosedCallback;
    OnInterstitialAdClosedCallback _interstitialAdClosedCallback;

    AdInstance* Find(AdType type) const;  // or none, with an error
    void OnRewardedAdClosed(AdType type);
    void OnInterstitialAdClosed(AdType type);

    BOOST_DESCRIBE_CLASS(AdSystem, (Asset), (), (), (_appIOSId, _appAndroidId, _adUnits))
};
