#pragma once
#include "engine/scenes/asset.h"
#include "profile/shop/transaction.h"

class BaseItemSet;
class BasePromotion;
class InitData;
class PromotionsData;
class UserProfile;

// Loads the catalogue with its prices, and is where everything is bought.
class ShopData : public Asset {
public:
    using Callback = Transaction::Callback;
    static constexpr const char* CurrentStore = "basic";

    bool IsInit() const { return _isInit; }
    void Init();
    void DeInit();

    // A failure without a transaction calls back with none. Too low a balance is a failure like any other:
    // the last callback is never called. A callback may outlive its screen, so let it hold a Ref.
    void Buy(BaseItem& item, Callback onPurchaseSucces = {}, Callback onPurchaseFailed = {},
             Callback onNotEnoughCurrency = {});
    void Buy(const Lootbox* lootbox, Callback onPurchaseSucces = {}, Callback onPurchaseFailed = {},
             Callback onNotEnoughCurrency = {});
    void Buy(BasePromotion& promotion, Callback onPurchaseSucces = {}, Callback onPurchaseFailed = {},
             Callback onNotEnoughCurrency = {});

private:
    Ref<BaseItemSet> _baseItemSet;
    Ref<PromotionsData> _promotionsData;
    Ref<UserProfile> _userProfile;
    Ref<InitData> _initData;
    bool _isInit = false;

    void OnCatalog(const direct::GetCatalogItems::Response& answer);
    void OnStore(const direct::GetStoreItems::Response& answer);

    BOOST_DESCRIBE_CLASS(ShopData, (Asset), (), (), (_baseItemSet, _promotionsData, _userProfile, _initData))
};
