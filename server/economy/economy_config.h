#pragma once
#include <algorithm>
#include "protocol/config/look_ups.h"
#include "protocol/player/items.h"
#include "server/config/configuration.h"

// What only the server reads of content/data, and look-ups in the whole. All of it was checked at the start.

using Catalog = std::vector<CatalogItem>;                      // Catalog.json
using Stores = std::map<std::string, std::vector<StoreItem>>;  // Stores.json
inline constexpr const char* currentStore = "basic";           // its prices apply

struct QuestPrizeConfig {
    std::string Currency;
    std::vector<int> AmountByTier;

    BOOST_DESCRIBE_CLASS(QuestPrizeConfig, (), (Currency, AmountByTier), (), ())
};

// Economy.json. Lists by tier or rarity begin at 1, and their last entry serves all higher ones.
struct EconomyConfig {
    int StartingCoins = 0;
    int StartingBucks = 0;
    std::vector<int> DropWeightByRarity;
    std::vector<int> CoinsForSpareCard;  // by the chest's tier, once nobody there needs another card
    std::map<std::string, std::map<std::string, int>> LootboxPools;  // the weight of each chest kind
    std::map<std::string, std::vector<int>> SubquestTargetsByTier;   // the kinds that are given
    std::vector<QuestPrizeConfig> QuestPrizes;                       // a quest has as many subquests

    BOOST_DESCRIBE_CLASS(EconomyConfig, (),
                         (StartingCoins, StartingBucks, DropWeightByRarity, CoinsForSpareCard, LootboxPools,
                          SubquestTargetsByTier, QuestPrizes),
                         (), ())
};

struct StorePrice {
    std::string currency;
    int amount = 0;
};

// Counts from 1; the last entry serves all higher numbers.
inline int EntryFor(const std::vector<int>& list, int number) {
    return list[std::clamp(number, 1, int(list.size())) - 1];
}

const CatalogItem* FindItem(const Configuration& config, std::string_view id);
ItemClass ClassOf(const CatalogItem* item);  // None without an item
bool IsEnabled(const CatalogItem& item);
std::optional<StorePrice> PriceOf(const Configuration& config, std::string_view id);  // none: not for sale
const Lootbox* FindLootbox(const Configuration& config, std::string_view id, int tier);
// That tier of a kind, or else the highest one below, or else its first.
const Lootbox* NearestLootbox(const Configuration& config, std::string_view id, int tier);
