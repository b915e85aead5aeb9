// The catalogue and what the player buys, and the rewards that he gets once.
#include "protocol/functions/shop.h"
#include <numeric>
#include "protocol/functions/store.h"
#include "server/backend/calls.h"
#include "server/economy/arenas.h"
#include "server/economy/books.h"
#include "server/economy/chest_draw.h"
#include "server/economy/economy_config.h"
#include "server/economy/promotions.h"

namespace {
constexpr int mostBalls = 1000;  // of one purchase

direct::GetCatalogItems::Response GetCatalogItems(Account& account, const direct::GetCatalogItems&,
                                                  UnixTime) {
    return {account.Config().File<Catalog>()};
}

direct::GetStoreItems::Response GetStoreItems(Account& account, const direct::GetStoreItems& call, UnixTime) {
    const auto& stores = account.Config().File<Stores>();
    auto store = stores.find(call.StoreId);
    if (store == stores.end()) throw Refusal("There is no such store.");
    return {store->second};
}

direct::PurchaseItem::Response PurchaseItem(Account& account, const direct::PurchaseItem& call,
                                            UnixTime now) {
    auto price = PriceOf(account.Config(), call.ItemId);
    if (!price) throw Refusal("This item is not for sale.");
    // The call must name the very price that applies now. A game that still shows an older one is
    // refused rather than charged a different amount.
    if (price->currency != call.VirtualCurrency || price->amount != call.Price)
        throw Refusal("This item has another price.");
    if (!account.Spend(price->currency, price->amount)) throw Refusal("The balance is too low.");
    if (!TakePromotion(account, call.ItemId, now)) throw Refusal("This offer is over.");

    // Whatever has a price must be in the catalogue too, as the item is read on both paths below.
    const CatalogItem* item = FindItem(account.Config(), call.ItemId);
    ItemClass kind = ClassOf(item);
    // Packs and bundles don't enter the inventory themselves: the player gets the currencies and
    // items inside. An item of another class is granted as one piece.
    if (kind != ItemClass::SCPack && kind != ItemClass::HCPack && kind != ItemClass::Bundle)
        return {{Grant(account, item->ItemId, 1)}};
    for (const auto& [currency, amount] : item->Bundle.BundledVirtualCurrencies)
        account.AddBalance(currency, amount);
    ItemCounts contents;
    for (const std::string& id : item->Bundle.BundledItems) contents.emplace_back(id, 1);
    return {Grant(account, contents)};
}

cloud::BuyBalls::Response BuyBalls(Account& account, const cloud::BuyBalls& call, UnixTime) {
    auto price = PriceOf(account.Config(), call.BallId);
    if (!price || ClassOf(FindItem(account.Config(), call.BallId)) != ItemClass::Ball)
        return {.Status = refused};
    if (call.Count < 1 || call.Count > mostBalls) return {.Status = refused};
    // The product is taken in 64 bits: 1000 balls at 3,000,000 each make 3,000,000,000, more than
    // a 32-bit int holds.
    if (!account.Spend(price->currency, int64_t(price->amount) * call.Count)) return {.Status = refused};
    return {.Items = {Grant(account, call.BallId, call.Count)}};
}

cloud::BuyChest::Response BuyChest(Account& account, const cloud::BuyChest& call, UnixTime) {
    // The tier must match exactly. A chest of a lower tier would have another price than the one
    // the player chose.
    const Lootbox* chest = FindLootbox(account.Config(), call.LootboxId, call.tier);
    // The shop's list names kinds, not tiers, so a listed kind is on sale in each tier that the
    // player has reached.
    if (!chest || !std::ranges::count(account.Config().LootboxConfigs.LootboxesInShop, chest->Id))
        return {.Status = refused};
    if (chest->Currency != CurrencyCode::Coins && chest->Currency != CurrencyCode::Bucks)
        return {.Status = refused};
    // The shop goes by his trophies: they may reach an arena that was closed until now, and is still locked.
    const int tier = std::max(HighestUnlockedTier(account), TierOfTrophies(account));
    // Spend stands last, so a chest of too high a tier is refused before anything is taken.
    if (chest->Tier > tier || !account.Spend(chest->Currency, chest->Price)) return {.Status = refused};
    return {.Reward = OpenChest(account, *chest)};
}

cloud::UpgradeAvatar::Response UpgradeAvatar(Account& account, const cloud::UpgradeAvatar& call, UnixTime) {
    const AvatarStat* stat = FindById(account.Config().AvatarStats.AvatarStats, call.ItemId);
    auto avatar = account.Item(call.ItemId);
    if (!stat || !avatar) return {.Status = refused};
    const RarityUpgradeCost& table = *UpgradeTable(account.Config().RarityUpgradeCosts, stat->Tier);
    int level = AvatarLevel(*avatar);
    // The level is also the index of the next upgrade. A table with three entries raises levels 0,
    // 1 and 2, and refuses at 3.
    if (level >= std::ssize(table.AmountToUpgrade)) return {.Status = refused};
    // Cards are never taken: their total must cover this upgrade and all before.
    auto cards = table.AmountToUpgrade.begin();
    // If the amounts are 2, 4 and 10, an avatar at level 1 needs 2 + 4 = 6 cards in total, and at
    // level 2 it needs 16. The 64-bit start value keeps the sum from overflowing.
    if (avatar->RemainingUses < std::accumulate(cards, cards + level + 1, int64_t(0)))
        return {.Status = refused};
    // The level was checked against AmountToUpgrade only, so the list of costs must be at least as
    // long. Coins are the last condition, and nothing is spent when cards are short.
    if (!account.Spend(CurrencyCode::Coins, table.SCUpgradeCostPerLevel[level])) return {.Status = refused};
    account.SetItemData(call.ItemId, ItemInstance::levelKey, std::to_string(level + 1));
    // The count of 0 shows that no card is added: the call is there for the item it returns, and
    // so it follows the storing of the new level.
    return {.Item = Grant(account, call.ItemId, 0)};
}

cloud::StatusResponse ClaimOneTimeReward(Account& account, const cloud::ClaimOneTimeReward& call, UnixTime) {
    const ShortRewardInfo* reward = FindById(account.Config().OneTimeRewards.OneTimeRewards, call.Id);
    auto claimed = StoredRecord<std::vector<std::string>>(account, PlayerDataType::OneTimeRewardsClaimed);
    // An unknown id and a second claim get the same answer. The record of claimed ids is what
    // limits each reward to once per account.
    if (!reward || std::ranges::count(claimed, call.Id)) return {.Status = refused};
    // This one reward also needs a linked social network. The refusal comes before the claim is
    // noted, so the player can try again after linking.
    if (call.Id == OneTimeRewardIds::FbReward && !account.Linked().SocialNetwork) return {.Status = refused};
    claimed.push_back(call.Id);
    account.SetRecord(PlayerDataType::OneTimeRewardsClaimed, claimed);
    account.AddBalance(CurrencyCode::Coins, reward->SC);
    account.AddBalance(CurrencyCode::Bucks, reward->HC);
    return {};
}
}  // namespace

// These two only read the configuration, so running them again changes nothing. The calls below
// move balances or items, and are registered without RunsAgain.
REGISTER_CALL(GetCatalogItems, Repeat::RunsAgain);
REGISTER_CALL(GetStoreItems, Repeat::RunsAgain);
REGISTER_CALL(PurchaseItem);
REGISTER_CALL(BuyBalls);
REGISTER_CALL(BuyChest);
REGISTER_CALL(UpgradeAvatar);
REGISTER_CALL(ClaimOneTimeReward);
