#pragma once
#include <vector>
#include "core/singleton.h"
#include "engine/scenes/asset.h"
#include "profile/shop/promotion.h"

class InitData;
class UserProfile;

// The configuration's promotions, each with the player's log of it.
class PromotionsData : public Asset {
public:
    bool IsInit() const { return _isInit; }
    void InitializePromotions();
    void DeInitialize() { _isInit = false; }

    // New with every load.
    const std::vector<std::shared_ptr<BasePromotion>>& Promotions() const { return _promotions; }
    void UpdatePromotions();
    // One that has not begun, or none.
    std::shared_ptr<StarterPackPromotion> GetAvailableStarterPackPromotion();
    void OnPromotionLogChanged(BasePromotion* promotion);  // sends all logs

private:
    Ref<InitData> _initData;
    Ref<UserProfile> _userProfile;
    std::vector<std::shared_ptr<BasePromotion>> _promotions;
    bool _isInit = false;

    std::shared_ptr<PromotionLog> LogOf(const std::string& id);

    BOOST_DESCRIBE_CLASS(PromotionsData, (Asset), (), (), (_initData, _userProfile))
};

// The promotions' step of the start-up; from then on it holds them against the clock.
class SpecialOfferManager : public Behaviour, public IInitializable {
public:
    bool IsInit() const override { return _promotionsData->IsInit(); }
    void Init() override;
    void DeInit() override;
    void Update() override;
    void OnDestroy() override { DeInit(); }

    std::shared_ptr<StarterPackPromotion> GetAvailableStarterPackPromotion() {
        return _promotionsData->GetAvailableStarterPackPromotion();
    }

private:
    Ref<PromotionsData> _promotionsData;

    BOOST_DESCRIBE_CLASS(SpecialOfferManager, (Behaviour), (), (), (_promotionsData))
};

// Holds the promotions for a scene, and does nothing with them.
class SpecialOfferListener : public Behaviour {
public:
    void Subscribe() {}
    void Unsubscribe() {}

private:
    Ref<PromotionsData> _promotionsData;

    BOOST_DESCRIBE_CLASS(SpecialOfferListener, (Behaviour), (), (), (_promotionsData))
};
