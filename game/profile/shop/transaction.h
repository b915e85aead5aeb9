#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include "base/event.h"
#include "protocol/config/item_records.h"
#include "protocol/functions/shop.h"
#include "protocol/functions/store.h"

class BaseItem;
class UserProfileInventory;
struct BackendError;

enum class GameplayErrorCode { Unknown, NotEnoughCurrency };

// A purchase with coins or bucks, one at a time in the whole game; ShopData makes them. The static events
// hear of its outcome first, so the callbacks find it booked.
class Transaction : public std::enable_shared_from_this<Transaction> {
public:
    using Callback = std::function<void(Transaction*)>;

    static inline Event<Transaction*> OnTransactionSuccess;
    static inline Event<Transaction*, GameplayErrorCode> OnTransactionFailed;

    std::vector<Callback> onSuccess, onFail, onEnd;
    // What it brought.
    std::vector<ItemInstance> BundledItems;
    std::map<std::string, int> BundledVirtualCurrencies;
    ChestReward Brought() const;  // the same, as it comes out of a chest

    virtual ~Transaction() = default;
    virtual void Dispose();  // after the outcome: it keeps only what it brought

    static bool IsInProgress() { return bool(currentTransaction); }
    static void ForgetCurrent() { currentTransaction = nullptr; }  // at a reload: its answer will never come

protected:
    explicit Transaction(const char* kind) : _kind(kind) {}

    // Each of these fails the transaction when it answers false.
    bool Begin();
    bool CheckBalance(const UserProfileInventory& inventory, const std::string& currency, int price);
    bool CheckOnline();
    bool CheckCurrency(const std::string& currency);

    void FireSuccess();
    void FireFail(GameplayErrorCode error);

private:
    static inline std::shared_ptr<Transaction> currentTransaction;
    const char* _kind;  // for the log

    void Finish(std::vector<Callback> callbacks);
};

// Buys one piece of an item of the catalogue.
class BaseItemTransaction : public Transaction {
public:
    std::shared_ptr<BaseItem> Item;

    BaseItemTransaction() : Transaction("BaseItemTransaction") {}
    void Buy(BaseItem& item, const UserProfileInventory& inventory);
    void Dispose() override;

private:
    void SuccessCallback(const direct::PurchaseItem::Response& result);
    void ErrorCallback(const BackendError& error);
};

// Buys a chest, which opens at once.
class LootboxTransaction : public Transaction {
public:
    std::optional<::Lootbox> Lootbox;
    std::optional<ChestReward> Reward;

    LootboxTransaction() : Transaction("LootboxTransaction") {}
    void Buy(const ::Lootbox& lootbox, const UserProfileInventory& inventory);
    void Dispose() override;

private:
    void SuccessCallback(const std::optional<cloud::BuyChest::Response>& response);
};
