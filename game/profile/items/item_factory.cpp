/*
 * Makes items of the fitting type from catalogue entries and joins them with their stats from the
 * configuration. Initialize has to run first, since the functions here share the reference it
 * stores. CreateItem reads the class from the entry's text, finds the stats by the item's id and
 * picks the constructor. The default ball and avatar go the same way, with an entry made on the
 * spot.
 */
#include <algorithm>
#include <optional>
#include "base/parse_number.h"
#include "base/reflect/describe_type.h"
#include "base/string_extensions.h"
#include "config/init_data.h"
#include "profile/items/bundle_item.h"
#include "profile/items/item_kinds.h"
#include "protocol/config/look_ups.h"

namespace {
Ref<InitData> initData;

// By its name or its number.
ItemClass ParseClass(std::string_view text) {
    std::vector<std::string> words = SplitToList(text, ',', true);
    // Several classes in one text count as None, for which CreateItem gives null.
    if (words.size() != 1) return ItemClass::None;
    for (const auto& [name, number] : static_cast<const EnumerationType&>(TypeOf<ItemClass>()).values)
        if (name == words[0]) return ItemClass(number);
    // Text that is neither a name nor a number gives None. A number is not checked against the
    // known values, so an unknown one reaches the default case of CreateItem.
    return ItemClass(ParseNumber<int>(words[0]).value_or(int(ItemClass::None)));
}

// The new item goes to the caller and is not added to the catalogue here.
std::shared_ptr<BaseItem> CreateUnlisted(const std::string& id, const char* itemClass) {
    CatalogItem entry;
    entry.ItemId = id;
    entry.ItemClass = itemClass;
    entry.CatalogVersion = "1.0.0";
    return BaseItem::Factory::CreateItem(entry);
}
}  // namespace

void BaseItem::Factory::Initialize(InitData* data) { initData = data; }

std::shared_ptr<BaseItem> BaseItem::Factory::CreateItem(const CatalogItem& entry) {
    if (!initData) {
        LogInfo("Item facotry is not initialized");
        return nullptr;
    }
    using enum ::ItemClass;
    const std::string& id = entry.ItemId;
    switch (::ItemClass kind = ParseClass(entry.ItemClass)) {
        // A ball without a stat is still made, since BallItem falls back to usual values. An
        // avatar has no such fallback and is refused below.
        case Ball: return std::make_shared<BallItem>(entry, FindById(initData->BallStats.BallStats, id));
        case Avatar:
            if (const AvatarStat* stat = FindById(initData->AvatarStats.AvatarStats, id))
                return std::make_shared<AvatarItem>(entry, *stat, FindRarityUpgradeCost(stat->Tier));
            LogError("Avatar Stat is empty for: ", id);
            return nullptr;
        case SCPack:
        case HCPack:
        case Bundle: return std::make_shared<BundleItem>(entry, kind);
        // The skill may be unknown here: the item is made all the same, and its Data() then gives
        // null.
        case PowerUp:
            return std::make_shared<PowerUpItem>(entry, FindById(initData->SkillsPVE.SkillsPVE, id));
        case Booster:
            return std::make_shared<BoosterItem>(entry, FindById(initData->SkillsPVE.SkillsPVE, id));
        case None: return nullptr;
        // A class without a type of its own becomes a plain BaseItem that keeps its kind.
        default: return std::make_shared<BaseItem>(entry, kind);
    }
}

std::shared_ptr<BaseItem> BaseItem::Factory::GetDefaultBall() {
    return CreateUnlisted(GameConfigs().DefaultBallId, "Ball");
}

std::shared_ptr<BaseItem> BaseItem::Factory::GetDefaultAvatar() {
    return CreateUnlisted(GameConfigs().DefaultAvatarId, "Avatar");
}

// Reads the configuration without a check, so call it only after Initialize. A tier without a
// table gets a default cost.
RarityUpgradeCost BaseItem::Factory::FindRarityUpgradeCost(int tier) {
    const RarityUpgradeCost* table = UpgradeTable(initData->RarityUpgradeCosts, tier);
    return table ? *table : RarityUpgradeCost();
}

const GameConfig& BaseItem::Factory::GameConfigs() {
    // Static, because the function returns a reference that must stay valid after the call.
    static const GameConfig none;
    return initData ? initData->GameConfigs : none;
}
