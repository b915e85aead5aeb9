/*
 * Makes the lines that tell what a bundle holds or what a chest may hold. Bundles are read from
 * their quantities and item ids, either as lines with a picture or as ready texts. Chests are read
 * from text entries, which either name an item or give a range for a whole kind. Nothing is kept
 * between calls.
 */
#include "profile/shop/reward_lines.h"
#include "base/format.h"
#include "config/sprites_manager.h"
#include "engine/scenes/resources.h"
#include "profile/items/base_item_set.h"
#include "ui/localization/gui_text.h"

namespace {
using Lines = std::vector<SingleRewardDescription>;

// How a line looks that names no single item.
struct Kind {
    const char* sprite;
    const char* name;
};
constexpr Kind coins{"MiniCoins", "Gold Coins"};
constexpr Kind bucks{"MiniBucks", "Bucks"};
constexpr Kind balls{"MiniBall", "Ball"};
constexpr Kind avatars{"MiniAvatar", "Avatar"};
// Shares its picture with the avatars; just the name tells the two apart.
constexpr Kind paidCards{"MiniAvatar", "Paid Cards"};
constexpr Kind powerUps{"MiniPowerUps", "Power Up"};

SingleRewardDescription GetDescription(Kind kind, int minCount, int maxCount) {
    return {SpritesManager::GetSprite(SpriteType::MiniReward, kind.sprite), minCount, maxCount, kind.name};
}

SingleRewardDescription GetDescription(const BaseItem& item, SpriteType type, int count) {
    return {SpritesManager::GetSprite(type, item.ItemId()), count, count, item.DisplayName()};
}

// The server pays coins for the cards that no champion needs.
bool AreCardsNeeded(int chestTier) {
    // One avatar is enough: enabled, droppable, within the chest's tier and still short of cards.
    // For a chest of tier 2, an avatar of tier 3 doesn't count, even with cards missing.
    return std::ranges::any_of(Resources::FindAsset<BaseItemSet>("BaseItemSet")->Avatars,
                               [&](const AvatarItem* avatar) {
                                   return avatar->IsEnabled() && avatar->Droppable() &&
                                          avatar->Tier() <= chestTier && !avatar->HasAllCards();
                               });
}
}  // namespace

std::string SingleRewardDescription::Count() const {
    // Both numbers are passed each time, and the short pattern simply doesn't use the second.
    return Format(MinCount == MaxCount ? "x{0:n0}" : "x{0:n0}-{1:n0}", MinCount, MaxCount);
}

Lines BundleItemExtension::GetSingleRewards(const BundleItem& bundleItem, const BaseItemSet& baseItemSet) {
    Lines lines;
    if (int count = bundleItem.ScQuantity; count > 0) lines.push_back(GetDescription(coins, count, count));
    if (int count = bundleItem.HcQuantity; count > 0) lines.push_back(GetDescription(bucks, count, count));
    const std::vector<std::string>& ids = bundleItem.GetBundledItems();
    for (auto id = ids.begin(); id != ids.end(); ++id) {
        // Gives each id one line, at its first place. For the ids a, b, a, the third finds the
        // first and is skipped, which leaves a with a count of 2 and b with 1.
        if (std::ranges::find(ids, *id) != id) continue;  // counted at its first
        BaseItem* item = baseItemSet.GetItemById(*id, ItemClass::None);
        if (!item) continue;
        auto add = [&](SpriteType type) {
            lines.push_back(GetDescription(*item, type, int(std::ranges::count(ids, *id))));
        };
        // An item of another class than these three gets no line.
        if (item->ItemClass() == ItemClass::Avatar) add(SpriteType::Avatar);
        if (item->ItemClass() == ItemClass::Ball) add(SpriteType::Ball);
        if (item->ItemClass() == ItemClass::PowerUp) add(SpriteType::PowerUp);
    }
    return lines;
}

std::vector<std::string> BundleItemExtension::GetTextRewards(const BundleItem& bundleItem,
                                                             const BaseItemSet& baseItemSet) {
    // Counts by class and not by id, repeats included: the ids a, b, a, all of them balls, make 3
    // balls in one text.
    std::map<ItemClass, int> counts;
    for (const std::string& id : bundleItem.GetBundledItems())
        if (BaseItem* item = baseItemSet.GetItemById(id, ItemClass::None)) ++counts[item->ItemClass()];
    std::vector<std::string> texts;
    auto add = [&](int count, const char* key) {
        if (count > 0) texts.push_back(GuiText(key, count));
    };
    // Bucks come before coins here, the other way round from GetSingleRewards.
    add(bundleItem.HcQuantity, "PROMOTION_LINE_BUCKS");
    add(bundleItem.ScQuantity, "PROMOTION_LINE_COINS");
    // A class that the bundle lacks is created with 0 by the index, and add then leaves it out.
    add(counts[ItemClass::Avatar], "PROMOTION_LINE_AVATARS");
    add(counts[ItemClass::Ball], "PROMOTION_LINE_BALLS");
    add(counts[ItemClass::PowerUp], "PROMOTION_LINE_POWERUPS");
    return texts;
}

Lines LootboxExtension::GetSingleRewards(const Lootbox& lootbox) {
    const BaseItemSet& items = *Resources::FindAsset<BaseItemSet>("BaseItemSet");
    Lines lines;
    // Other as the sprite type means that this list has no pictures for single items, so a named
    // item isn't even looked up.
    auto add = [&](const std::string& entries, Kind kind, SpriteType itemSprites = SpriteType::Other) {
        for (const auto& entry : Lootbox::ParseEntries(entries)) {
            const BaseItem* item =
                entry && itemSprites != SpriteType::Other ? items.Find(entry->ItemId) : nullptr;
            // Without an id the entry stands for the whole kind and shows its range: 2 to 5 gives
            // "x2-5". A named item shows just its largest count, so 1 to 3 gives "x3". An entry
            // that didn't parse, or whose item wasn't found, goes to the warning.
            if (entry && entry->ItemId.empty())
                lines.push_back(GetDescription(kind, entry->Least, entry->Most));
            else if (item)
                lines.push_back(GetDescription(*item, itemSprites, entry->Most));
            else
                LogWarning("Chest ", lootbox.Id, " has an entry that can't be read: ", entries);
        }
    };
    add(lootbox.SoftCurrency, coins);
    add(lootbox.HardCurrency, bucks);
    add(lootbox.Balls, balls, SpriteType::Ball);
    // When no avatar in reach needs cards, the general line says so by its name. Entries that name
    // an avatar look the same either way.
    add(lootbox.Avatars, AreCardsNeeded(lootbox.Tier) ? avatars : paidCards, SpriteType::Avatar);
    // No sprite type is given, so an entry here that names an item ends in the warning.
    add(lootbox.PowerUps, powerUps);
    return lines;
}
