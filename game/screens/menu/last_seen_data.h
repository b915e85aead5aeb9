#pragma once
#include <string>
#include <vector>
#include "base/describe.h"
#include "engine/app/per_run.h"

class InitData;

// The ids of what the game had to offer at a visit of the menu. What differs at the next one gets a badge.
struct LastSeenData {
    struct Changes {
        bool game = false, shop = false, inventory = false;
    };

    std::vector<std::string> GameData;       // arenas
    std::vector<std::string> InventoryData;  // avatars, then balls
    std::vector<std::string> ShopData;       // promotions, then chests

    static inline PerRun<bool> UnlockedNewInventoryContent =
        false;  // lights the inventory's badge all the same

    static LastSeenData FromInitData(const InitData& data);
    static Changes Compare(const LastSeenData& a, const LastSeenData& b);  // another order is a change, too

    BOOST_DESCRIBE_CLASS(LastSeenData, (), (GameData, InventoryData, ShopData), (), ())
};
