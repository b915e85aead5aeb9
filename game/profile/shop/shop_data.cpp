/*
 * Loads the shop in two steps, the catalogue and then the store's prices, and is ready once the
 * prices are set. Offline, the prices come from the copy kept by an earlier load. Each purchase
 * gets a transaction of its own, which makes the checks, calls the server and reports back; a
 * promotion must also be running and have its bundle in the catalogue.
 */
#include "profile/shop/shop_data.h"
#include "backend/backend_client.h"
#include "backend/offline_manager.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/app/prefs.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/promotions_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "services/analytics/analytics_manager.h"

namespace {
constexpr const char* catalogKey = "ShopCatalog";
constexpr const char* storeKey = "BasicStore";

template <class Kind>
std::shared_ptr<Kind> MakeTransaction(std::vector<Transaction::Callback> onSuccess,
                                      Transaction::Callback onFail) {
    auto transaction = std::make_shared<Kind>();
    // Success takes a list, called in its order, so that a purchase can do its own work ahead of
    // the caller's. Empty callbacks may go in, as Finish skips them.
    transaction->onSuccess = std::move(onSuccess);
    transaction->onFail = {std::move(onFail)};
    return transaction;
}

// For refusals before there is a transaction. OnTransactionFailed isn't raised, so
// PurchaseListener shows nothing and telling the player is left to the caller.
void Refuse(const char* reason, const Transaction::Callback& onFail) {
    LogInfo(reason);
    if (onFail) onFail(nullptr);
}
}  // namespace

void ShopData::Init() {
    _isInit = false;
    BackendClient::Call(
        direct::GetCatalogItems{}, [this](const auto& answer) { OnCatalog(answer); },
        PlayFabCalls::OnPlayFabCallbackError);
}

void ShopData::OnCatalog(const direct::GetCatalogItems::Response& answer) {
    // The items must exist before OnStore can put prices on them.
    _baseItemSet->Fill(answer.Catalog, _initData);
    if (OfflineManager::OfflineMode) {
        direct::GetStoreItems::Response stored;
        // With no readable copy, OnStore isn't called and IsInit() stays false.
        if (FromJson(Prefs::GetString(storeKey), stored)) OnStore(stored);
        return;
    }
    BackendClient::Call(
        direct::GetStoreItems{CurrentStore}, [this](const auto& store) { OnStore(store); },
        PlayFabCalls::OnPlayFabCallbackError);
    Prefs::SetString(catalogKey, ToJson(answer));
}

void ShopData::OnStore(const direct::GetStoreItems::Response& answer) {
    // Offline, the answer was itself read from this key, so there is nothing new to write.
    if (!OfflineManager::OfflineMode) Prefs::SetString(storeKey, ToJson(answer));
    _baseItemSet->SetStorePriceToItems(answer.Store);
    // The inventory is used here, so the profile has to be loaded before the shop.
    if (std::shared_ptr<AvatarItem> avatar = _userProfile->Inventory->GetCurrentlySelectedAvatar()) {
        AnalyticsManager::LogUserProperty(AnalyticsUserProperty::AvatarId, avatar->AvatarId());
        AnalyticsManager::LogUserProperty(AnalyticsUserProperty::AvatarLevel, ToText(avatar->Level));
    }
    _isInit = true;
    LogInfo("[ShopManager] Initialization SUCCESS");
}

void ShopData::DeInit() {
    _isInit = false;
    Transaction::ForgetCurrent();
}

void ShopData::Buy(BaseItem& item, Callback onPurchaseSucces, Callback onPurchaseFailed, Callback) {
    // Nothing here holds on to the transaction. While the request is open, its callbacks keep it
    // alive.
    MakeTransaction<BaseItemTransaction>({onPurchaseSucces}, onPurchaseFailed)
        ->Buy(item, *_userProfile->Inventory);
}

void ShopData::Buy(const Lootbox* lootbox, Callback onPurchaseSucces, Callback onPurchaseFailed, Callback) {
    if (!lootbox) return Refuse("Passed lootbox is null.", onPurchaseFailed);
    MakeTransaction<LootboxTransaction>({onPurchaseSucces}, onPurchaseFailed)
        ->Buy(*lootbox, *_userProfile->Inventory);
}

void ShopData::Buy(BasePromotion& promotion, Callback onPurchaseSucces, Callback onPurchaseFailed, Callback) {
    if (!_promotionsData->IsInit()) return Refuse("Promotions data were not initialized.", onPurchaseFailed);
    // Checks the clock now, as the time may have run out since the last update. A promotion that
    // hasn't begun is refused as well.
    promotion.CheckIfAvailable();
    promotion.CheckIfRunning();
    if (!promotion.IsRunning()) return Refuse("Trying to buy inactive promotion.", onPurchaseFailed);
    // Null both for an unknown id and for an item that is no bundle.
    auto* bundle = dynamic_cast<BundleItem*>(_baseItemSet->Find(promotion.BundleId));
    if (!bundle) return Refuse("Cant find promotion bundle item", onPurchaseFailed);

    // Holds a Ref, because the promotions are built anew with every load and this one may be gone
    // by the answer.
    Callback markBought = [promotion = Ref(&promotion)](Transaction*) {
        if (promotion) promotion->TryToBuyPromotion();
    };
    // The purchase is marked first, so the log has its time and the state is fresh when the
    // caller's callback runs.
    MakeTransaction<BaseItemTransaction>({markBought, onPurchaseSucces}, onPurchaseFailed)
        ->Buy(*bundle, *_userProfile->Inventory);
}

REGISTER(ShopData);
