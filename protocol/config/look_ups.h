#pragma once
#include <algorithm>
#include "protocol/config/item_records.h"

// The first record with that Id, or none.
template <class List>
auto* FindById(List& records, const auto& id) {
    auto found = std::ranges::find_if(records, [&](const auto& record) { return record.Id == id; });
    return found == records.end() ? nullptr : &*found;
}

// For an avatar of that tier: the table of the tier, or else of the highest one below, or else the first.
inline const RarityUpgradeCost* UpgradeTable(const RarityUpgradeCostConfig& costs, int tier) {
    do {
        if (const RarityUpgradeCost* table = FindById(costs.RarityUpgradeCosts, tier)) return table;
    } while (--tier >= 1);
    return costs.RarityUpgradeCosts.empty() ? nullptr : &costs.RarityUpgradeCosts.front();
}
