/*
 * Holds the rules by which items are selected, unlocked, spent and upgraded. Select, Deselect,
 * Lock and Unlock raise onItemChanged only when their flag really changes, so repeated calls stay
 * silent. An avatar reads his values from tables by level, and his stored count is a running total
 * from which Count takes the cost of past upgrades. Balls and skills are simply counted down when
 * used.
 */
#include "profile/items/item_kinds.h"
#include <algorithm>
#include <numeric>
#include "base/date_conversions.h"
#include "protocol/config/game_config.h"
#include "protocol/player/currency.h"

namespace {
template <class T>
T AtLevel(const std::vector<T>& values, int level) {
    // With values 100, 120 and 150, level 7 gives 150 and level -1 gives 100. An empty table gives
    // zero.
    return values.empty() ? T() : values[size_t(std::clamp(level, 0, int(values.size()) - 1))];
}

BallStat UsualBall() {
    BallStat stat;
    stat.Size = 1;
    stat.Spinning = 5;
    stat.BounceCount = 15;
    stat.InitialCount = 3;
    return stat;
}
}  // namespace

void SelectableItem::Select() {
    // The flag is set before the event, so a listener already sees the item as selected, and a
    // nested Select returns at once.
    if (std::exchange(_selected, true)) return;
    onItemChanged(this);
    OnSelect();
}

void SelectableItem::Deselect() {
    if (std::exchange(_selected, false)) onItemChanged(this);
}

void SelectableItem::OnAddedInstanceToInventory(const ItemInstance& instance, bool bought, bool initialized) {
    BaseItem::OnAddedInstanceToInventory(instance, bought, initialized);
    // A purchase is selected at once; an instance that was not bought leaves the selection alone.
    if (bought) Select();
}

void CollectibleItem::Lock() {
    if (std::exchange(_unlocked, false)) onItemChanged(this);
}

void CollectibleItem::Unlock() {
    if (std::exchange(_unlocked, true)) return;
    onItemChanged(this);
    OnUnlock();
}

BallItem::BallItem(CatalogItem entry, const struct BallStat* stat)
    : CollectibleItem(std::move(entry), ItemClass::Ball), _stat(stat ? *stat : UsualBall()) {}

void BallItem::IncreaseCount(int count) { SetCount(AddClamped(Count(), count)); }

bool BallItem::CanBeUsed(int amount) const {
    // For the default ball this is false whatever its count, so Use leaves that ball untouched.
    return _stat.Id != Factory::GameConfigs().DefaultBallId && Count() >= amount;
}

void BallItem::Use(int amount) {
    if (CanBeUsed(amount)) SetCount(Count() - amount);
}

AvatarItem::AvatarItem(CatalogItem entry, AvatarStat stat, RarityUpgradeCost upgradeCost)
    : CollectibleItem(std::move(entry), ItemClass::Avatar),
      _stat(std::move(stat)),
      _upgradeCost(std::move(upgradeCost)) {}

int AvatarItem::HealthAt(int level) const { return AtLevel(_stat.HPPerLevel, level); }
float AvatarItem::LuckAt(int level) const { return AtLevel(_stat.LuckPerLevel, level); }
int AvatarItem::BonusBallsAt(int level) const { return AtLevel(_stat.BonusBallsPerLevel, level); }

int AvatarItem::Count() const {
    int cards = _count;
    // With costs of 5, 10 and 20, Level 2 and 18 cards received, 18 - 5 - 10 leaves 3. The smaller
    // bound keeps the index inside the table.
    for (int level = 0; level < std::min(Level, MaxLevel()); ++level)
        cards -= _upgradeCost.AmountToUpgrade[size_t(level)];
    return std::max(cards, 0);  // the data may ask for more than it did when he was upgraded
}

void AvatarItem::SetCount(int count) {
    // Compares with the stored total, because Count() is lower once he has been upgraded.
    if (count != _count) BaseItem::SetCount(count);
}

int AvatarItem::AmountToUpgrade() const {
    // The entry at Level is the price of the next step. Without the test, AtLevel would repeat the
    // last price for a maxed avatar.
    return IsMaxed() ? 0 : AtLevel(_upgradeCost.AmountToUpgrade, Level);
}

int AvatarItem::UpgradeCost() const {
    return IsMaxed() ? 0 : AtLevel(_upgradeCost.SCUpgradeCostPerLevel, Level);
}

bool AvatarItem::HasAllCards() const {
    const auto& cards = _upgradeCost.AmountToUpgrade;
    // Total against total, so his present level plays no part.
    return _count >= std::accumulate(cards.begin(), cards.end(), 0);
}

void AvatarItem::Upgrade() {
    if (!IsUpgradeable()) return;
    // UpgradeCost reads Level, so after the increment it would name the price of the step after
    // this one. No cards are deducted here: Count falls by itself as Level rises.
    onAvatarUpgraded(this, UpgradeCost());
    ++Level;
    onItemChanged(this);
}

void AvatarItem::HandleInstanceCustomData(const std::map<std::string, std::string>& customData) {
    auto level = customData.find(ItemInstance::levelKey);
    // Clamped to his table, so that IsMaxed and the costs stay consistent. Without the key the
    // level is kept.
    if (level != customData.end()) Level = std::clamp(DataConverters::ToInt(level->second), 0, MaxLevel());
}

SkillItem::SkillItem(CatalogItem entry, ::ItemClass itemClass, const SkillDataPVE* data)
    : BaseItem(std::move(entry), itemClass) {
    if (data) _data = *data;
}

void SkillItem::Use(int amount) {
    if (CanBeUsed(amount)) SetCount(Count() - amount);
}
