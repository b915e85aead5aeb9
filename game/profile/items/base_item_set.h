#pragma once
#include <memory>
#include <vector>
#include "core/collections/runtime_set.h"
#include "core/events/init_event.h"
#include "profile/items/bundle_item.h"
#include "profile/items/item_kinds.h"

// The catalogue: every item there is, by its id and in a list of its kind.
class BaseItemSet : public RuntimeSetWithDictionary<std::string, std::shared_ptr<BaseItem>> {
public:
    InitEvent<BaseItemSet*> onItemsInitialized;  // the items have their prices
    bool IsInitialized = false;
    std::vector<BundleItem*> SoftCurrencyPacks, HardCurrencyPacks, Bundles;
    std::vector<BallItem*> Balls;
    std::vector<AvatarItem*> Avatars;
    std::vector<PowerUpItem*> PowerUps;
    std::vector<BoosterItem*> Boosters;

    // These give none, with an error, for an unknown id. `None` searches all kinds.
    BaseItem* GetItemById(std::string_view id, ItemClass itemClass) const;
    template <class T>
    T* GetItemById(std::string_view id, ItemClass itemClass) const {
        return dynamic_cast<T*>(GetItemById(id, itemClass));
    }
    BallItem* GetBallItem(std::string_view id) const;
    BaseItem* Find(std::string_view id) const;  // by the index, and without a word when there is none

    void Fill(const std::vector<CatalogItem>& entries, InitData* data);
    void SetStorePriceToItems(const std::vector<StoreItem>& store);  // ends a load
    // For matches of nobody: an empty catalogue gets the balls and avatars of the configuration.
    void FillWithoutLogin();

    void Clear() override;
    std::string GetKey(const std::shared_ptr<BaseItem>& item) const override { return item->ItemId(); }

protected:
    void OnAdd(const std::shared_ptr<BaseItem>& item) override;
    void OnRemove(const std::shared_ptr<BaseItem>& item) override;
    void OnAdd(const std::vector<std::shared_ptr<BaseItem>>& items) override;

private:
    void AddToKind(BaseItem* item);

    BOOST_DESCRIBE_CLASS(BaseItemSet, (Asset), (), (), ())
};
