#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>
#include "base/event.h"
#include "protocol/player/currency.h"
#include "protocol/player/items.h"

class AvatarItem;
class BallItem;
class BaseItem;
class BaseItemSet;
class BaseItemTransaction;
class LootboxTransaction;
class Transaction;
class UserProfileSettings;
struct ChestReward;

// The player's wallet and belongings. The balances are there from the start; items and selections come when
// the catalogue is ready.
class UserProfileInventory : public Referable {
public:
    // The old balance and the new one.
    static inline Event<int, int> onSoftCurrencyChanged, onHardCurrencyChanged, onLifeCurrencyChanged;
    static inline Event<BaseItem*> onItemAdded, onItemRemoved;
    static inline Event<const std::string&> onAvatarSelected, onBallSelected;  // the item's id

    UserProfileInventory(std::vector<ItemInstance> instances, const std::map<std::string, int>& balances,
                         BaseItemSet* catalogue, std::shared_ptr<UserProfileSettings> settings);
    virtual void Dispose();  // it hears of no more selections and purchases

    int SoftCurrency() const { return _softCurrency; }  // coins
    void SetSoftCurrency(int coins);
    int HardCurrency() const { return _hardCurrency; }  // bucks
    void SetHardCurrency(int bucks);
    int LifeCurrency() const { return _lifeCurrency; }
    void SetLifeCurrency(int lives);
    // By CurrencyCode. Of any other code nobody has enough, and nothing changes.
    bool HasEnoughCurrency(std::string_view code, int64_t amount) const;
    bool HasEnoughCurrency(const BaseItem& item) const;
    void AddCurrency(std::string_view code, int64_t amount);
    void SubtractCurrency(std::string_view code, int64_t amount) { AddCurrency(code, -amount); }

    BaseItem* GetOwnedItemByItemId(std::string_view id) const;
    bool IsAnyAvatarUpgradeable() const;
    void AddItemToInventory(BaseItem& item, const ItemInstance& instance, bool bought, bool initialized);
    void AddChestRewardItems(const std::vector<ItemInstance>& instances);
    // All that came out, which still has to be told: by whoever shows it, or with this text.
    void AddChestReward(const ChestReward& reward, const char* reason = "CHEST_OPENED");

    bool TryUseItemFromInventory(std::string_view id, int uses);
    bool UseItem(BaseItem& item, int amount);

    // Choose another one with its Select. Where nothing else fits, these give a default one of no catalogue.
    std::shared_ptr<AvatarItem> GetCurrentlySelectedAvatar();
    std::shared_ptr<BallItem> GetCurrentlySelectedBall();
    // The ball that he plays with in arenas of a tier: what he last chose there, the selected one or the
    // default one, whichever is the first that he still has and they allow.
    std::shared_ptr<BallItem> GetBallFor(int arenaTier);

    // The callback hears whether it is booked: at once when nothing was sent, never after a reload.
    void UpgradeAvatar(AvatarItem& avatar, std::function<void(bool)> callback = {});
    // It offers bucks when they are too few, but not when the server gives no answer.
    void BuyBalls(BallItem& ball, int count, std::function<void(bool)> callback = {});
    void AddBalls(BallItem& ball, int count);  // to those that he has now, also when he has used up the last
    // Books what was paid, and what came for it.
    void ClaimItem(const BaseItemTransaction& purchase);
    void ClaimLootbox(const LootboxTransaction& purchase);
    // Spare from here on: no caller in the game yet.
    const std::vector<ItemInstance>& ItemInstances() const { return _itemInstances; }  // as they were loaded
    void RemoveitemFromInventory(BaseItem&) {}  // only its last use takes an item away
    void UseBall(std::string_view ballId);

private:
    std::vector<ItemInstance> _itemInstances;
    int _softCurrency = 0, _hardCurrency = 0, _lifeCurrency = 0;
    std::vector<std::shared_ptr<BaseItem>> _ownedItems;  // what is added twice stands here twice
    std::shared_ptr<BallItem> _selectedBall;
    std::shared_ptr<AvatarItem> _selectedAvatar;
    Ref<BaseItemSet> _baseItemSet;
    std::shared_ptr<UserProfileSettings> _settings;

    void OnItemsInitialized(BaseItemSet* catalogue);
    void OnItemSelected(BaseItem* item);
    void SelectAvatar(AvatarItem& avatar);
    void SelectBall(BallItem& ball);
    void OnItemBought(Transaction* transaction);
    void Claim(const Transaction& purchase, const std::string& currency, int price);
};
