#pragma once
#include <memory>
#include <string>
#include "base/event.h"
#include "platform/ad_type.h"

enum class AdUnitType { RewardedVideo, Interstitial };
BOOST_DESCRIBE_ENUM(AdUnitType, RewardedVideo, Interstitial)

// One advert, good for one showing. Its events come on the main thread, in a later frame than their cause.
// Its holder may let go of it inside one of them.
class Advert : public std::enable_shared_from_this<Advert> {
public:
    Event<> onLoaded, onFailedToLoad;
    Event<> onOpening, onEarnedReward, onClosed;
    Event<> onFailedToShow;        // nothing else follows
    Event<> onLeavingApplication;  // it was clicked

    virtual ~Advert() = default;
    virtual void Load() = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;
};

// Where the adverts come from.
class AdProvider {
public:
    static AdProvider& Instance();  // the game's own tips, unless another was set
    static void SetInstance(std::shared_ptr<AdProvider> provider);  // none: the usual one again

    virtual ~AdProvider() = default;
    virtual void Initialize(const std::string& /*appId*/) {}
    virtual std::shared_ptr<Advert> Create(AdUnitType kind, const std::string& unitId) = 0;
};
