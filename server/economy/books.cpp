/*
 * Adds items to an account and completes their instances with what the game shows: the display
 * name, and a level for an avatar. Grant does so for new items and DescribeItems for an inventory
 * that is reported, both by way of Describe. A new account gets its first items and balances here,
 * too.
 */
#include "server/economy/books.h"
#include "base/date_conversions.h"
#include "server/backend/calls.h"
#include "server/economy/economy_config.h"

namespace {
void Describe(const Configuration& config, ItemInstance& instance) {
    const CatalogItem* item = FindItem(config, instance.ItemId);
    if (item) instance.DisplayName = item->DisplayName;
    // A level that is already there stays; 0 is set just where none is stored, which is also how
    // AvatarLevel reads a missing one.
    if (ClassOf(item) == ItemClass::Avatar) instance.CustomData.try_emplace(ItemInstance::levelKey, "0");
}

// Chests and the clock of the lives need no record at first: each reads as new without one.
void FillNewAccount(Account& account, UnixTime) {
    const Configuration& config = account.Config();
    account.AddItem(config.GameConfigs.DefaultBallId, 1);  // first: the game plays the first ball it owns
    account.AddItem(config.GameConfigs.DefaultAvatarId, 1);
    account.AddBalance(CurrencyCode::Coins, config.File<EconomyConfig>().StartingCoins);
    account.AddBalance(CurrencyCode::Bucks, config.File<EconomyConfig>().StartingBucks);
    account.AddBalance(CurrencyCode::Lives, config.GameConfigs.LifeCurrencyLimit);
}

void DescribeItems(Account& account, CombinedInfo& info, UnixTime) {
    for (ItemInstance& instance : info.Inventory) Describe(account.Config(), instance);
}
}  // namespace

int AvatarLevel(const ItemInstance& avatar) {
    auto level = avatar.CustomData.find(ItemInstance::levelKey);
    return level == avatar.CustomData.end() ? 0 : DataConverters::ToInt(level->second);
}

ItemInstance Grant(Account& account, const std::string& itemId, int64_t count) {
    ItemInstance instance = account.AddItem(itemId, count);
    Describe(account.Config(), instance);
    return instance;
}

std::vector<ItemInstance> Grant(Account& account, const ItemCounts& counts) {
    // Sums up first, so that an id that comes several times yields one instance: a 1, b 2, a 3
    // becomes a 4, b 2, in the order of first appearance. An id whose first count is 0 or less
    // gets no entry from it.
    ItemCounts sums;
    for (const auto& [id, count] : counts) {
        auto sum = std::ranges::find(sums, id, &ItemCounts::value_type::first);
        if (sum != sums.end())
            sum->second = AddClamped(sum->second, count);
        else if (count > 0)
            sums.emplace_back(id, count);
    }
    std::vector<ItemInstance> instances;
    for (const auto& [id, count] : sums) instances.push_back(Grant(account, id, count));
    return instances;
}

REGISTER_NEW_ACCOUNT(FillNewAccount);
REGISTER_COMBINED_INFO(DescribeItems);
