#pragma once
#include <functional>
#include "base/event.h"
#include "engine/scenes/asset.h"
#include "platform/ad_type.h"

// Shows adverts at their placements: the asset "AdSystem". No provider is connected, so none is ever ready.
class AdSystem : public Asset {
public:
    using OnRewardedAdClosedCallback = std::function<void(bool isRewardEarned)>;
    using OnInterstitialAdClosedCallback = std::function<void()>;

    Event<> onAdReady;  // any placement has loaded one

    bool IsAdReady(AdType type);
    // Without a ready advert both tell the player so, and call back at once. A callback may outlive its
    // screen.
    void WatchRewardedVideoAd(AdType type, OnRewardedAdClosedCallback closeCallback);
    void WatchInterstitialAd(AdType type, OnInterstitialAdClosedCallback closeCallback);

    BOOST_DESCRIBE_CLASS(AdSystem, (Asset), (), (), ())
};
