#pragma once
#include "protocol/player/items.h"

// The catalogue, its prices and the purchase. These are direct calls: they refuse with an error.
namespace direct {

struct GetCatalogItems {
    static constexpr const char* name = "GetCatalogItems";

    struct Response {
        std::vector<CatalogItem> Catalog;

        BOOST_DESCRIBE_CLASS(Response, (), (Catalog), (), ())
    };
    BOOST_DESCRIBE_CLASS(GetCatalogItems, (), (), (), ())
};

struct GetStoreItems {
    static constexpr const char* name = "GetStoreItems";
    std::string StoreId;

    struct Response {
        std::vector<StoreItem> Store;

        BOOST_DESCRIBE_CLASS(Response, (), (Store), (), ())
    };
    BOOST_DESCRIBE_CLASS(GetStoreItems, (), (StoreId), (), ())
};

// Buys one piece, at the price that the player was shown.
struct PurchaseItem {
    static constexpr const char* name = "PurchaseItem";
    std::string CatalogVersion;
    std::string ItemId;
    int Price = 0;
    std::string VirtualCurrency;

    struct Response {
        std::vector<ItemInstance> Items;  // of a pack or bundle: what it held, never the pack itself

        BOOST_DESCRIBE_CLASS(Response, (), (Items), (), ())
    };
    BOOST_DESCRIBE_CLASS(PurchaseItem, (), (CatalogVersion, ItemId, Price, VirtualCurrency), (), ())
};

}  // namespace direct
