/*
 * Turns a bundle's catalogue entry into amounts of coins and bucks and into lines for display, and
 * picks a pack that covers a wanted amount. The BundleItem constructor builds the lines once,
 * currencies first and bundled items after them. Each line is a ShortItemInfo, which translates
 * its text when it is read and notifies its bindings when a setter changes it.
 */
#include "profile/items/bundle_item.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "profile/items/short_item_info.h"
#include "protocol/player/currency.h"
#include "ui/localization/localization_service.h"

BundleItem::BundleItem(CatalogItem entry, ::ItemClass itemClass) : BaseItem(std::move(entry), itemClass) {
    auto addCurrency = [&](int amount, const char* icon, const char* textIcon) {
        ItemInfos.push_back(
            std::make_shared<ShortItemInfo>(icon, Format("{0:n0} {1}", amount, textIcon), false));
    };
    for (const auto& [currency, quantity] : _entry.Bundle.BundledVirtualCurrencies) {
        int amount = AddClamped(0, quantity);
        // An amount below one gets no line and leaves its quantity at 0. Currencies other than the
        // two below are passed over as well.
        if (amount < 1) continue;
        if (currency == CurrencyCode::Bucks) {
            HcQuantity = amount;
            addCurrency(amount, ShortItemInfo::BucksIconId, ShortItemInfo::BucksTextIconId);
        } else if (currency == CurrencyCode::Coins) {
            ScQuantity = amount;
            addCurrency(amount, ShortItemInfo::CoinsIconId, ShortItemInfo::CoinsTextIconId);
        }
    }
    // The id serves as icon and as text; `true` makes Text look up the name for it.
    for (const std::string& id : GetBundledItems())
        ItemInfos.push_back(std::make_shared<ShortItemInfo>(id, id, true));
}

std::shared_ptr<BundleItem> BundleItem::FindPack(const std::vector<BundleItem*>& packs,
                                                 int BundleItem::*quantity, int64_t amount) {
    // Takes the first fit in list order, which is the smallest one only if the list ascends. With
    // packs of 100, 500 and 1000, an amount of 300 gives 500, and 5000 falls back to 1000.
    auto pack = std::ranges::find_if(packs, [&](BundleItem* pack) { return pack->*quantity >= amount; });
    if (pack == packs.end()) pack = std::ranges::max_element(packs, {}, quantity);
    return pack == packs.end() ? nullptr : Shared(*pack);
}

ShortItemInfo::ShortItemInfo(const std::string& iconId, const std::string& text, bool isLocalized)
    : _iconId(iconId), _text(text), _icon(SpritesManager::GetSprite(iconId)), _isLocalized(isLocalized) {}

void ShortItemInfo::SetIconId(const std::string& iconId) {
    _iconId = iconId;
    NotifyProperty("IconId", iconId);
}

void ShortItemInfo::SetIcon(const Sprite* icon) {
    _icon = icon;
    NotifyProperty("Icon", icon);
}

std::string ShortItemInfo::Text() const {
    if (!_isLocalized) return _text;
    // An id "Ball7" is looked up as "Item.Ball.Ball7.Name". An id that does not start with "Ball"
    // is treated as an avatar's.
    const char* kind = _text.starts_with("Ball") ? "Ball" : "Avatar";
    return LocalizationService::Instance()->Get(Concat("Item.", kind, ".", _text, ".Name"));
}

void ShortItemInfo::SetText(const std::string& text) {
    _text = text;
    // Sends what Text gives, so that bindings get the translated name and not the stored id.
    NotifyProperty("Text", Text());
}

REGISTER(ShortItemInfo);
