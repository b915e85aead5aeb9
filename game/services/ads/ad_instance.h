#pragma once
#include "base/describe.h"
#include "platform/adverts/ad_provider.h"

// What the provider shows at a placement.
struct AdUnit {
    AdType Type = AdType::Recovery;
    ::AdUnitType AdUnitType = ::AdUnitType::RewardedVideo;
    std::string AdUnitIOSId, AdUnitAndroidId;  // the provider's; this build uses the second

    BOOST_DESCRIBE_CLASS(AdUnit, (), (Type, AdUnitType, AdUnitIOSId, AdUnitAndroidId), (), ())
};

// Keeps one advert loaded for a placement: it asks for the first at once, and for the next when one closes.
class AdInstance : public Referable {
public:
    Event<> onAdReady;
    Event<AdInstance*> onAdOpened, onAdClosed;
    Event<AdInstance*> onRewardEarned;  // only of rewarded ones

    const std::string AdUnitId;
    const ::AdUnit AdUnit;

    AdInstance(std::string adUnitId, ::AdUnit adUnit);

    bool IsRewarded() const { return AdUnit.AdUnitType == AdUnitType::RewardedVideo; }
    bool IsReady();  // asks anew after a load has failed
    void RequestAd();
    void Show() { _advert->Show(); }

    static void TellNoAdvert();  // to the player

private:
    std::shared_ptr<Advert> _advert;
    bool _isLoading = false;

    const char* Kind() const { return IsRewarded() ? "RewardedVideoAd" : "InterstitialAd"; }
    void Listen(Advert& advert);
};
