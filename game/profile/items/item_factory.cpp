#include <algorithm>
#include <optional>
#include "base/parse_number.h"
#include "base/reflect/describe_type.h"
#include "base/string_extensions.h"
#include "config/init_data.h"
#include "profile/items/bundle_item.h"
#include "profile/items/item_kinds.h"

namespace {
Ref<InitData> initData;

template <class Record, class Id>
const Record* FindRecord(const std::vector<Record>& records, const Id& id) {
    auto at = std::ranges::find(records, id, &Record::Id);
    return at == records.end() ? nullptr : &*at;
}

// By its name or its number.
ItemClass ParseClass(std::string_view text) {
    std::vector<std::string> words = SplitToList(text, ',', true);
    if (words.size() != 1) return ItemClass::None;
    for (const auto& [name, number] : static_cast<const EnumerationType&>(TypeOf<ItemClass>()).values)
        if (name == words[0]) return ItemClass(number);
    return ItemClass(ParseNumber<int>(words[0]).value_or(int(ItemClass::None)));
}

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
        case Ball: return std::make_shared<BallItem>(entry, FindRecord(initData->BallStats.BallStats, id));
        case Avatar:
            if (const AvatarStat* stat = FindRecord(initData->AvatarStats.AvatarStats, id))
                return std::make_shared<AvatarItem>(entry, *stat, FindRarityUpgradeCost(stat->Tier));
            LogError("Avatar Stat is empty for: ", id);
            return nullptr;
        case SCPack:
        case HCPack:
        case Bundle: return std::make_shared<BundleItem>(entry, kind);
        case PowerUp:
            return std::make_shared<PowerUpItem>(entry, FindRecord(initData->SkillsPVE.SkillsPVE, id));
        case Booster:
            return std::make_shared<BoosterItem>(entry, FindRecord(initData->SkillsPVE.SkillsPVE, id));
        case None: return nullptr;
        default: return std::make_shared<BaseItem>(entry, kind);
    }
}

std::shared_ptr<BaseItem> BaseItem::Factory::GetDefaultBall() {
    return CreateUnlisted(GameConfigs().DefaultBallId, "Ball");
}

std::shared_ptr<BaseItem> BaseItem::Factory::GetDefaultAvatar() {
    return CreateUnlisted(GameConfigs().DefaultAvatarId, "Avatar");
}

RarityUpgradeCost BaseItem::Factory::FindRarityUpgradeCost(int tier) {
    const std::vector<RarityUpgradeCost>& tables = initData->RarityUpgradeCosts.RarityUpgradeCosts;
    do {
        if (const RarityUpgradeCost* table = FindRecord(tables, tier)) return *table;
    } while (--tier >= 1);
    return tables.empty() ? RarityUpgradeCost() : tables.front();
}

const GameConfig& BaseItem::Factory::GameConfigs() {
    static const GameConfig none;
    return initData ? initData->GameConfigs : none;
}
