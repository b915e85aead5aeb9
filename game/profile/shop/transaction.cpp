/*
 * Carries a purchase from its checks to the server's answer, one at a time. Buy claims the shared
 * slot, fills in what is bought and runs the checks, each of which reports its own failure. The
 * answer ends in FireSuccess or FireFail, which free the slot, raise the static event, call the
 * callbacks and then drop what was held.
 */
#include "profile/shop/transaction.h"
#include "backend/offline_manager.h"
#include "backend/requests/shop_requests.h"
#include "base/call_stack.h"
#include "profile/items/bundle_item.h"
#include "profile/user_profile_inventory.h"
#include "services/analytics/analytics_manager.h"

namespace {
constexpr const char* analyticsKey = "BuyItem";
}

ChestReward Transaction::Brought() const {
    auto amount = [this](const char* code) {
        // A currency that isn't listed counts as 0, so a plain item brings no money.
        auto at = BundledVirtualCurrencies.find(code);
        return at == BundledVirtualCurrencies.end() ? 0 : at->second;
    };
    return {amount(CurrencyCode::Coins), amount(CurrencyCode::Bucks), BundledItems};
}

bool Transaction::Begin() {
    if (!currentTransaction) {
        currentTransaction = shared_from_this();
        return true;
    }
    LogWarning("[", _kind, "] Is in the middle of transaction: ", CallStack());
    // Fails this transaction alone: the one in progress keeps the slot, since FireFail compares
    // before it clears.
    FireFail(GameplayErrorCode::Unknown);
    return false;
}

bool Transaction::CheckBalance(const UserProfileInventory& inventory, const std::string& currency,
                               int price) {
    if (inventory.HasEnoughCurrency(currency, price)) return true;
    FireFail(GameplayErrorCode::NotEnoughCurrency);
    return false;
}

bool Transaction::CheckOnline() {
    if (!OfflineManager::OfflineMode) return true;
    LogWarning("[", _kind, "] Offline mode - cannot buy: ", CallStack());
    FireFail(GameplayErrorCode::Unknown);
    OfflineManager::ShowOfflineWindow(false);
    return false;
}

bool Transaction::CheckCurrency(const std::string& currency) {
    // Other currencies, an empty one included, can't be paid with here.
    if (currency == CurrencyCode::Coins || currency == CurrencyCode::Bucks) return true;
    LogError("[", _kind, "] Item cannot be bought: ", CallStack());
    FireFail(GameplayErrorCode::Unknown);
    return false;
}

void Transaction::FireSuccess() {
    // Clearing the slot and the callbacks may drop the last other owners, so this pointer keeps
    // the object alive to the end.
    std::shared_ptr<Transaction> self = shared_from_this();
    // Freed before anyone is told, so a listener or callback can begin the next purchase at once.
    currentTransaction = nullptr;
    OnTransactionSuccess(this);
    Finish(onSuccess);
}

void Transaction::FireFail(GameplayErrorCode error) {
    std::shared_ptr<Transaction> self = shared_from_this();
    if (currentTransaction == self) currentTransaction = nullptr;
    OnTransactionFailed(this, error);
    Finish(onFail);
}

// Works on a copy, so a callback may change the transaction's lists without upsetting the loop.
// Those of onEnd come last, after success and failure alike.
void Transaction::Finish(std::vector<Callback> callbacks) {
    callbacks.insert(callbacks.end(), onEnd.begin(), onEnd.end());
    for (const Callback& callback : callbacks)
        if (callback) callback(this);
    Dispose();
}

// Lets go of whatever the callbacks captured, and keeps them from being called a second time.
void Transaction::Dispose() { onSuccess = onFail = onEnd = {}; }

void BaseItemTransaction::Buy(BaseItem& item, const UserProfileInventory& inventory) {
    if (!Begin()) return;
    // Set before the checks, because PurchaseListener reads currency and price from it when the
    // balance is too low.
    Item = Shared(&item);
    // Stops at the first check that fails, so one failure is reported and not several.
    if (!CheckBalance(inventory, item.Currency(), item.Price()) || !CheckOnline() ||
        !CheckCurrency(item.Currency()))
        return;
    // Captured by both callbacks, which keeps the transaction alive until the answer.
    auto self = std::static_pointer_cast<BaseItemTransaction>(shared_from_this());
    BackendClient::Call(
        direct::PurchaseItem{item.CatalogVersion(), item.ItemId(), item.Price(), item.Currency()},
        [self](const auto& result) { self->SuccessCallback(result); },
        [self](const BackendError& error) { self->ErrorCallback(error); });
}

void BaseItemTransaction::SuccessCallback(const direct::PurchaseItem::Response& result) {
    BundledItems = result.Items;
    if (auto* bundle = dynamic_cast<BundleItem*>(Item.get())) {
        // The answer may list the bundle itself beside its contents. From a pack and two balls,
        // the two balls remain.
        std::erase_if(BundledItems,
                      [&](const ItemInstance& held) { return held.ItemId == bundle->ItemId(); });
        // The amounts come from the catalogue's bundle and not from the answer.
        BundledVirtualCurrencies = {{CurrencyCode::Bucks, bundle->HcQuantity},
                                    {CurrencyCode::Coins, bundle->ScQuantity}};
    }
    AnalyticsManager::RegisterEventInstance(analyticsKey);
    FireSuccess();
}

void BaseItemTransaction::ErrorCallback(const BackendError& error) {
    LogError(error.CodeName);
    bool unanswered = error.Code == ErrorCode::NoAnswer;
    if (unanswered) OfflineManager::ShowOfflineWindow(false);
    // Listeners and callbacks hear of the failure before the connection or the session is reported
    // lost.
    FireFail(GameplayErrorCode::Unknown);
    // It may be booked all the same, and only a reload can tell.
    if (unanswered) BackendClient::onConnectionLost("");
    if (error.Code == ErrorCode::NoSession) BackendClient::onSessionExpired();
}

void BaseItemTransaction::Dispose() {
    Transaction::Dispose();
    // Cleared after the callbacks have run, so they can still read the item.
    Item = nullptr;
}

void LootboxTransaction::Buy(const ::Lootbox& lootbox, const UserProfileInventory& inventory) {
    if (!Begin()) return;
    // A copy, so the caller's chest needn't live until the answer.
    Lootbox = lootbox;
    // Unlike for an item, being online is checked first: offline and short of money, the player
    // gets the offline window and not the missing price.
    if (!CheckOnline() || !CheckBalance(inventory, lootbox.Currency, lootbox.Price) ||
        !CheckCurrency(lootbox.Currency))
        return;
    auto request = std::make_shared<PlayFabBuyChestRequest>();
    request->LootboxId = lootbox.Id;
    request->tier = lootbox.Tier;
    auto self = std::static_pointer_cast<LootboxTransaction>(shared_from_this());
    request->Call([self](const auto& response) { self->SuccessCallback(response); });
}

void LootboxTransaction::SuccessCallback(const std::optional<cloud::BuyChest::Response>& response) {
    if (!response) {
        LogError("[PlayFabBuyChestRequest] Response NULL");
        return FireFail(GameplayErrorCode::Unknown);
    }
    if (response->Status != 0) {
        LogError("[PlayFabBuyChestRequest] Response ERROR: ", response->Status);
        return FireFail(GameplayErrorCode::Unknown);
    }
    // An answer of status 0 without a reward still counts as a success, with nothing in it.
    Reward = response->Reward.value_or(ChestReward());
    LogInfo("[PlayFabBuyChestRequest] OK Soft Currency: ", Reward->SoftCurrency,
            ", Hard Currency: ", Reward->HardCurrency);
    // Filled before FireSuccess, as Brought() builds the reward from these fields during the
    // event.
    BundledVirtualCurrencies = {{CurrencyCode::Bucks, Reward->HardCurrency},
                                {CurrencyCode::Coins, Reward->SoftCurrency}};
    BundledItems = Reward->Items;
    AnalyticsManager::RegisterEventInstance(analyticsKey);
    FireSuccess();
}

void LootboxTransaction::Dispose() {
    Transaction::Dispose();
    Lootbox.reset();
}
