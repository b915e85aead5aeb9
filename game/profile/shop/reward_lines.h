#pragma once
#include <string>
#include <vector>

class BaseItemSet;
class BundleItem;
struct Lootbox;
struct Sprite;

// One line of what a bundle holds, or a chest may hold.
struct SingleRewardDescription {
    const Sprite* Icon = nullptr;
    int MinCount = 0;
    int MaxCount = 0;
    std::string Name;  // in English; screens make a text's key of it

    std::string Count() const;  // "x3" or "x3-5"
};

namespace BundleItemExtension {
std::vector<SingleRewardDescription> GetSingleRewards(const BundleItem& bundleItem,
                                                      const BaseItemSet& baseItemSet);
// "3x Balls"
std::vector<std::string> GetTextRewards(const BundleItem& bundleItem, const BaseItemSet& baseItemSet);
}  // namespace BundleItemExtension

namespace LootboxExtension {
// An entry of the wrong form is logged and left out.
std::vector<SingleRewardDescription> GetSingleRewards(const Lootbox& lootbox);
}  // namespace LootboxExtension
