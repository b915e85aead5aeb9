#pragma once
#include <boost/describe/class.hpp>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// Amounts by currency code, in the order in which they are written.
using CurrencyAmounts = std::vector<std::pair<std::string, uint32_t>>;

// What a player has of one item.
struct ItemInstance {
    static constexpr const char* levelKey = "Level";  // of an avatar, in CustomData

    std::string ItemId;
    std::string DisplayName;
    std::optional<int> RemainingUses;      // the new total; of an avatar, all cards ever received
    std::optional<int> UsesIncrementedBy;  // what this answer has added
    std::map<std::string, std::string> CustomData;

    BOOST_DESCRIBE_CLASS(ItemInstance, (),
                         (ItemId, DisplayName, RemainingUses, UsesIncrementedBy, CustomData), (), ())
};

struct CatalogItemBundle {
    std::vector<std::string> BundledItems;  // an id for each piece
    CurrencyAmounts BundledVirtualCurrencies;

    BOOST_DESCRIBE_CLASS(CatalogItemBundle, (), (BundledItems, BundledVirtualCurrencies), (), ())
};

// An entry of the backend's catalogue.
struct CatalogItem {
    std::string ItemId;
    std::string ItemClass;  // the kind's name, or its number
    std::string DisplayName;
    std::string CatalogVersion;
    std::string CustomData;      // a JSON object of texts, or nothing
    CatalogItemBundle Bundle{};  // empty but for packs and bundles

    BOOST_DESCRIBE_CLASS(CatalogItem, (),
                         (ItemId, ItemClass, DisplayName, CatalogVersion, CustomData, Bundle), (), ())
};

struct StoreItem {
    std::string ItemId;
    CurrencyAmounts VirtualCurrencyPrices;  // the first one counts; none means "NA"

    BOOST_DESCRIBE_CLASS(StoreItem, (), (ItemId, VirtualCurrencyPrices), (), ())
};
