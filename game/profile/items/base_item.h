#pragma once
#include <map>
#include <memory>
#include <string>
#include "base/event.h"
#include "protocol/config/item_records.h"
#include "protocol/player/items.h"

class InitData;
struct GameConfig;
struct Sprite;

// What a kind of item can do, it does through one of these.

class ISelectableItem {
public:
    virtual ~ISelectableItem() = default;
    virtual bool Selected() const = 0;
    virtual void Select() = 0;
    virtual void Deselect() = 0;
};

class IUnlockableItem {
public:
    virtual ~IUnlockableItem() = default;
    virtual bool Unlocked() const = 0;
    virtual bool DisplayIndicator() const = 0;  // the mark of what is new
    virtual void SetDisplayIndicator(bool display) = 0;
    virtual void Lock() = 0;
    virtual void Unlock() = 0;
};

class IUsableItem {
public:
    virtual ~IUsableItem() = default;
    virtual bool CanBeUsed(int amount) const = 0;
    virtual void Use(int amount) = 0;  // does nothing when it can't be
};

// Something that a player can own or buy: the catalogue's entry, its price, and how many he has. The kinds
// are in item_kinds.h. Every load of the catalogue frees its items: keep one shared, or as a Ref.
class BaseItem : public Referable, public std::enable_shared_from_this<BaseItem> {
public:
    class Factory;

    static inline Event<BaseItem*, int, int> onCountChanged;  // old count, new count
    static inline Event<BaseItem*> OnSelected;
    static inline Event<BaseItem*> OnUnlocked;
    Event<BaseItem*> onItemChanged;

    BaseItem(CatalogItem entry, ItemClass itemClass);

    const std::string& ItemId() const { return _entry.ItemId; }
    const std::string& DisplayName() const { return _entry.DisplayName; }
    const std::string& CatalogVersion() const { return _entry.CatalogVersion; }
    const std::string& Version() const { return _version; }
    ::ItemClass ItemClass() const { return _itemClass; }
    bool IsEnabled() const { return _isEnabled; }  // may be shown, and used by bots
    const Sprite* Icon() const { return _icon; }
    virtual std::string ToString() const;

    int Price() const { return _price; }
    const std::string& Currency() const { return _currency; }  // empty without an entry in the store
    bool IsBuyable() const;
    std::string PriceText() const;  // with the currency's icon; empty unless it costs coins or bucks
    void AddPriceToItem(const CurrencyAmounts& prices);  // the first one counts

    virtual bool Owned() const { return _owned; }
    virtual void SetOwned(bool owned);
    virtual int Count() const { return _count; }
    virtual void SetCount(int count);

    virtual bool IsSelectable() const { return dynamic_cast<const ISelectableItem*>(this); }
    virtual bool IsUnlockable() const { return dynamic_cast<const IUnlockableItem*>(this); }
    void TryUnlockItem();

    // Takes what the backend says of it. With `initialized`, in the first load, the count changes quietly.
    virtual void OnAddedInstanceToInventory(const ItemInstance& instance, bool bought, bool initialized);
    virtual void HandleInstanceCustomData(const std::map<std::string, std::string>&) {}
    virtual void OnSelect();
    virtual void OnUnlock();
    // Spare from here on: no caller in the game yet.
    virtual bool IsUseable() const { return dynamic_cast<const IUsableItem*>(this); }

protected:
    CatalogItem _entry;
    int _count = 0;

private:
    ::ItemClass _itemClass;
    bool _isEnabled = false;
    std::string _version;
    const Sprite* _icon;
    int _price = 0;
    std::string _currency;
    bool _owned = false;
};

// Makes the right kind of item from an entry of the catalogue and what the configuration says of it.
class BaseItem::Factory {
public:
    static void Initialize(InitData* data);

    // None for an entry without use: of no class, or an avatar that the configuration doesn't know.
    static std::shared_ptr<BaseItem> CreateItem(const CatalogItem& entry);
    // New ones with every call, which stand in no catalogue.
    static std::shared_ptr<BaseItem> GetDefaultBall();
    static std::shared_ptr<BaseItem> GetDefaultAvatar();

    static RarityUpgradeCost FindRarityUpgradeCost(int tier);  // or that of the next tier below
    static const GameConfig& GameConfigs();
};

// An item of the catalogue, to be kept.
template <class Item>
std::shared_ptr<Item> Shared(Item* item) {
    return item ? std::static_pointer_cast<Item>(item->shared_from_this()) : nullptr;
}
