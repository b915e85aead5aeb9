#pragma once
#include <vector>
#include "profile/items/base_item.h"

class ShortItemInfo;

// A pack of coins or bucks, or a bundle of several things. The player gets what is in it, never the pack.
class BundleItem : public BaseItem {
public:
    int ScQuantity = 0;  // coins
    int HcQuantity = 0;  // bucks
    std::vector<std::shared_ptr<ShortItemInfo>> ItemInfos;

    BundleItem(CatalogItem entry, ::ItemClass itemClass);

    bool Owned() const override { return false; }
    const std::vector<std::string>& GetBundledItems() const { return _entry.Bundle.BundledItems; }

    // The first pack that has so much of a currency, or else the largest; none of an empty list.
    static std::shared_ptr<BundleItem> FindPack(const std::vector<BundleItem*>& packs,
                                                int BundleItem::*quantity, int64_t amount);
};
