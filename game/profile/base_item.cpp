/*
 * Builds items by joining a catalogue entry with its stat from the InitData asset. CreateItem
 * chooses the class by the entry's text and finds the stat by id; the item keeps its own copy. The
 * base constructor looks up the icon and reads from the entry's custom JSON whether the item is
 * enabled, and its version.
 */
#include "profile/base_item.h"
#include <algorithm>
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "core/enum_conversions.h"
#include "base/json.h"
#include "engine/scenes/resources.h"

namespace {
struct CustomData {
    std::string IsEnabled, Version;
    BOOST_DESCRIBE_CLASS(CustomData, (), (IsEnabled, Version), (), ())
};

// The pointer leads into the given vector, so it holds only while that is unchanged; the items
// copy what they need.
template <class Stat>
const Stat* FindStat(const std::vector<Stat>& stats, const std::string& id) {
    auto at = std::find_if(stats.begin(), stats.end(), [&](const Stat& stat) { return stat.Id == id; });
    return at == stats.end() ? nullptr : &*at;
}

// The level is clamped to the list: with 10, 12, 15, level 1 gives 12, level 7 gives 15 and level
// -1 gives 10. An empty list gives zero.
template <class T>
T AtLevel(const std::vector<T>& values, int level) {
    return values.empty() ? T() : values[size_t(std::clamp(level, 0, int(values.size()) - 1))];
}

// Used for a ball that the catalogue has and the configuration doesn't. Fields not set here keep
// the defaults of BallStat.
BallStat UsualBall() {
    BallStat stat;
    stat.Size = 1;
    stat.Spinning = 5;
    stat.BounceCount = 15;
    stat.InitialCount = 3;
    return stat;
}
}  // namespace

BaseItem::BaseItem(CatalogItem entry, ::ItemClass itemClass)
    : _entry(std::move(entry)),
      _itemClass(itemClass),
      _icon(SpritesManager::GetSprite(SpriteTypeExtension::ToSpriteType(itemClass), _entry.ItemId)) {
    // Without custom data the item stays disabled, with an empty version.
    if (_entry.CustomData.empty()) return;
    CustomData custom;
    std::string error;
    if (!FromJson(_entry.CustomData, custom, &error))
        LogWarning("The custom data of item ", _entry.ItemId, " can't be read: ", error);
    // Makes "True" and "TRUE" count as well. Only A to Z are shifted, by 32, so 'T' (84) becomes
    // 't' (116) whatever the locale.
    std::transform(custom.IsEnabled.begin(), custom.IsEnabled.end(), custom.IsEnabled.begin(),
                   [](char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter; });
    _isEnabled = custom.IsEnabled == "true";
    _version = custom.Version;
}

std::shared_ptr<BaseItem> BaseItem::CreateItem(const CatalogItem& entry) {
    auto* data = Resources::FindAsset<InitData>("InitData");
    if (!data) return nullptr;
    if (entry.ItemClass == "Ball")
        return std::make_shared<BallItem>(entry, FindStat(data->BallStats.BallStats, entry.ItemId));
    if (entry.ItemClass == "Avatar") {
        const AvatarStat* stat = FindStat(data->AvatarStats.AvatarStats, entry.ItemId);
        // An avatar has no usual values to fall back on, unlike a ball, so without a stat it is
        // logged and no item is made.
        if (stat) return std::make_shared<AvatarItem>(entry, *stat);
        LogError("Avatar Stat is empty for: ", entry.ItemId);
    }
    return nullptr;
}

BallItem::BallItem(CatalogItem entry, const class BallStat* stat)
    : BaseItem(std::move(entry), ItemClass::Ball), _stat(stat ? *stat : UsualBall()) {}

AvatarItem::AvatarItem(CatalogItem entry, AvatarStat stat)
    : BaseItem(std::move(entry), ItemClass::Avatar), _stat(std::move(stat)) {}

int AvatarItem::HealthAt(int level) const { return AtLevel(_stat.HPPerLevel, level); }
float AvatarItem::LuckAt(int level) const { return AtLevel(_stat.LuckPerLevel, level); }
int AvatarItem::BonusBallsAt(int level) const { return AtLevel(_stat.BonusBallsPerLevel, level); }
