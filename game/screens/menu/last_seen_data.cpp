/*
 * Gathers the ids on offer into three lists and tells which of them differ between two such
 * snapshots.
 */
#include "screens/menu/last_seen_data.h"
#include "base/register.h"
#include "config/init_data.h"

LastSeenData LastSeenData::FromInitData(const InitData& data) {
    LastSeenData seen;
    for (const auto& arena : data.ArenaConfig.ArenaData) seen.GameData.push_back(arena.Id);
    // Avatars must stay ahead of balls: Compare goes by position, so swapping the loops would
    // count as a change against a snapshot taken before.
    for (const auto& avatar : data.AvatarStats.AvatarStats) seen.InventoryData.push_back(avatar.Id);
    for (const auto& ball : data.BallStats.BallStats) seen.InventoryData.push_back(ball.Id);
    for (const auto& promotion : data.Promotions) seen.ShopData.push_back(promotion.Id);
    for (const auto& chest : data.Lootboxes.Lootboxes) seen.ShopData.push_back(chest.Id);
    return seen;
}

LastSeenData::Changes LastSeenData::Compare(const LastSeenData& a, const LastSeenData& b) {
    return {.game = a.GameData != b.GameData,
            .shop = a.ShopData != b.ShopData,
            .inventory = a.InventoryData != b.InventoryData};
}

REGISTER(LastSeenData);
