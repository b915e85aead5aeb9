/*
 * Looks things up in the configuration: a catalogue item by its id, its class, its price in the
 * current store, and the chest of a kind for a tier. Nothing is changed here. The pointers that
 * come back lead into the configuration itself, and are null for a miss. FindLootbox rests on
 * NearestLootbox and turns its substitutes into misses.
 */
#include "server/economy/economy_config.h"
#include <boost/describe/enum_from_string.hpp>
#include "base/json.h"
#include "base/string_extensions.h"
#include "protocol/player/currency.h"

const CatalogItem* FindItem(const Configuration& config, std::string_view id) {
    const auto& catalog = config.File<Catalog>();
    auto found = std::ranges::find(catalog, id, &CatalogItem::ItemId);
    return found == catalog.end() ? nullptr : &*found;
}

ItemClass ClassOf(const CatalogItem* item) {
    ItemClass itemClass = ItemClass::None;
    // A name that matches no enumerator leaves itemClass untouched, so an unknown class ends as
    // None, just like a null item.
    if (item) boost::describe::enum_from_string(item->ItemClass.c_str(), itemClass);
    return itemClass;
}

bool IsEnabled(const CatalogItem& item) {
    std::map<std::string, std::string> data;
    return FromJson(item.CustomData, data) && data.contains("IsEnabled") && TryToBool(data["IsEnabled"]);
}

std::optional<StorePrice> PriceOf(const Configuration& config, std::string_view id) {
    const auto& store = config.File<Stores>().at(currentStore);
    auto found = std::ranges::find(store, id, &StoreItem::ItemId);
    if (found == store.end() || found->VirtualCurrencyPrices.empty()) return {};
    const auto& [currency, amount] = found->VirtualCurrencyPrices.front();
    if (currency == CurrencyCode::NotForSale) return {};
    return StorePrice{currency, int(amount)};
}

const Lootbox* FindLootbox(const Configuration& config, std::string_view id, int tier) {
    const Lootbox* chest = NearestLootbox(config, id, tier);
    return chest && chest->Tier == tier ? chest : nullptr;
}

const Lootbox* NearestLootbox(const Configuration& config, std::string_view id, int tier) {
    const Lootbox* best = nullptr;
    // With tiers 1, 3 and 5 of a kind, tier 4 gives 3. Tier 0 gives the first one listed.
    for (const Lootbox& chest : config.Lootboxes.Lootboxes)
        if (chest.Id == id && chest.Tier <= tier && (!best || chest.Tier > best->Tier)) best = &chest;
    return best ? best : FindById(config.Lootboxes.Lootboxes, id);
}

REGISTER_DATA_FILE(Catalog, "Catalog");
REGISTER_DATA_FILE(Stores, "Stores");
REGISTER_DATA_FILE(EconomyConfig, "Economy");
