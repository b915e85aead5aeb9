/*
 * Builds an item from its catalogue entry and keeps its price, ownership and count, telling
 * listeners of changes. Custom data gives the enabled flag and the version, the store's prices
 * come through AddPriceToItem, and the player's instances through OnAddedInstanceToInventory.
 * Selecting and unlocking depend on the interfaces that the derived kind implements.
 */
#include "profile/items/base_item.h"
#include <strings.h>
#include "base/json.h"
#include "config/sprites_manager.h"
#include "protocol/player/currency.h"
#include "ui/localization/sprite_strings.h"

namespace {
struct CustomData {
    std::string IsEnabled, Version;
    BOOST_DESCRIBE_CLASS(CustomData, (), (IsEnabled, Version), (), ())
};
}  // namespace

BaseItem::BaseItem(CatalogItem entry, ::ItemClass itemClass)
    : _entry(std::move(entry)),
      _itemClass(itemClass),
      _icon(SpritesManager::GetSprite(SpriteTypeExtension::ToSpriteType(itemClass), _entry.ItemId)) {
    // Without custom data the item stays disabled and has no version.
    if (_entry.CustomData.empty()) return;
    CustomData custom;
    std::string error;
    if (!FromJson(_entry.CustomData, custom, &error))
        LogWarning("The custom data of item ", _entry.ItemId, " can't be read: ", error);
    _isEnabled = strcasecmp(custom.IsEnabled.c_str(), "true") == 0;
    _version = custom.Version;
}

std::string BaseItem::ToString() const { return Concat(ItemId(), " - ", _price, " ", _currency); }

bool BaseItem::IsBuyable() const { return _currency != CurrencyCode::NotForSale; }

std::string BaseItem::PriceText() const { return TMPSpriteStrings::GetPrice(_currency, _price); }

void BaseItem::AddPriceToItem(const CurrencyAmounts& prices) {
    // An empty list marks the item as not for sale and leaves the price alone.
    _currency = prices.empty() ? CurrencyCode::NotForSale : prices.front().first;
    if (IsBuyable()) _price = AddClamped(0, prices.front().second);
}

void BaseItem::SetOwned(bool owned) {
    _owned = owned;
    onItemChanged(this);
}

void BaseItem::SetCount(int count) {
    // The count is stored before both events, which are raised even if it stays the same.
    int old = std::exchange(_count, count);
    onItemChanged(this);
    onCountChanged(this, old, count);
}

void BaseItem::TryUnlockItem() {
    if (auto* unlockable = dynamic_cast<IUnlockableItem*>(this)) unlockable->Unlock();
}

void BaseItem::OnAddedInstanceToInventory(const ItemInstance& instance, bool, bool initialized) {
    SetOwned(true);
    int count = instance.RemainingUses.value_or(0);
    // Skips SetCount and thus its events, though SetOwned above has already raised onItemChanged.
    if (initialized)
        _count = count;
    else
        SetCount(count);
    HandleInstanceCustomData(instance.CustomData);
}

void BaseItem::OnSelect() {
    if (IsSelectable()) OnSelected(this);
}

void BaseItem::OnUnlock() {
    if (IsUnlockable()) OnUnlocked(this);
}
