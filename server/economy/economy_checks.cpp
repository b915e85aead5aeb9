// What the functions of the economy take for granted in content/data. A fault stops the server's start.
#include <set>
#include "base/text.h"
#include "protocol/config/campaign.h"
#include "protocol/config/limits.h"
#include "protocol/player/currency.h"
#include "server/economy/arenas.h"
#include "server/economy/chest_draw.h"
#include "server/economy/economy_config.h"
#include "server/economy/quests.h"

namespace {
// Throws a ConfigError that names the config file when the rule doesn't hold. The words of the
// fault are joined only then, but as arguments they are evaluated on each call. Callers rely on
// this: an i++ among the words counts the entry whether it passes or not.
template <class... Words>
void Require(bool holds, const char* file, const Words&... fault) {
    if (!holds) throw ConfigError(file, Concat(fault...));
}

bool IsMoney(std::string_view currency) {
    return currency == CurrencyCode::Coins || currency == CurrencyCode::Bucks;
}
// Prices are unsigned, while the limit is that of an int: 3,000,000,000 fits the first, but as an
// int it would turn into -1,294,967,296.
bool FitsBalance(uint32_t amount) { return amount <= uint32_t(std::numeric_limits<int>::max()); }
// An empty list fails too. That test has to come first, as std::ranges::min has no result for an
// empty range.
bool AllAtLeast(const std::vector<int>& list, int least) {
    return !list.empty() && std::ranges::min(list) >= least;
}
// A bundle isn't among these, so CheckCatalog refuses a bundle within a bundle.
bool IsOwnable(ItemClass kind) {
    return kind == ItemClass::Ball || kind == ItemClass::Avatar || kind == ItemClass::PowerUp ||
           kind == ItemClass::Booster;
}

void CheckCatalog(const Configuration& config) {
    for (int i = 0; const CatalogItem& item : config.File<Catalog>()) {
        // Takes i by reference, so each message carries the index of the current item. As several
        // checks share that index, it may rise only at the end of the pass.
        auto require = [&](bool holds, const char* fault) { Require(holds, "Catalog", "[", i, "].", fault); };
        ItemClass kind = ClassOf(&item);
        // Compares addresses, not ids: of two items with the same id FindItem can answer only one,
        // so the other fails here.
        require(FindItem(config, item.ItemId) == &item, "ItemId is there twice");
        require(kind != ItemClass::None, "ItemClass is no kind of item");
        if (kind == ItemClass::Ball)
            require(FindById(config.BallStats.BallStats, item.ItemId), "ItemId is not in BallStats");
        if (kind == ItemClass::Avatar)
            require(FindById(config.AvatarStats.AvatarStats, item.ItemId), "ItemId is not in AvatarStats");
        for (const std::string& id : item.Bundle.BundledItems)
            require(IsOwnable(ClassOf(FindItem(config, id))),
                    "Bundle.BundledItems holds what nobody can own");
        for (const auto& [currency, amount] : item.Bundle.BundledVirtualCurrencies)
            require(IsMoney(currency) && FitsBalance(amount),
                    "Bundle.BundledVirtualCurrencies must be coins or bucks");
        ++i;
    }
    // UseBall in duels.cpp takes nothing for this id, so a duel can be started with it at no cost
    // in balls.
    Require(ClassOf(FindItem(config, config.GameConfigs.DefaultBallId)) == ItemClass::Ball, "GameConfigs",
            "DefaultBallId is no ball of the catalogue");
    Require(ClassOf(FindItem(config, config.GameConfigs.DefaultAvatarId)) == ItemClass::Avatar, "GameConfigs",
            "DefaultAvatarId is no avatar of the catalogue");
}

void CheckShop(const Configuration& config) {
    Require(config.File<Stores>().contains(currentStore), "Stores", currentStore, " is missing");
    // Goes through all stores, not just the current one, so a fault in a store that isn't in use
    // stops the start as well.
    for (const auto& [name, store] : config.File<Stores>())
        for (int i = 0; const StoreItem& item : store) {
            Require(FindItem(config, item.ItemId), "Stores", name, "[", i,
                    "].ItemId is not in the catalogue");
            // The amount beside the NA currency is not looked at. For coins and bucks it must fit
            // an int.
            for (const auto& [currency, amount] : item.VirtualCurrencyPrices)
                Require(currency == CurrencyCode::NotForSale || (IsMoney(currency) && FitsBalance(amount)),
                        "Stores", name, "[", i, "].VirtualCurrencyPrices must be coins, bucks or NA");
            ++i;
        }
    for (int i = 0; const auto& promotion : config.Promotions)
        Require(ClassOf(FindItem(config, promotion.BundleId)) == ItemClass::Bundle, "Promotions", "[", i++,
                "].BundleId is no bundle of the catalogue");
    for (int i = 0; const ShortRewardInfo& reward : config.OneTimeRewards.OneTimeRewards)
        Require(reward.SC >= 0 && reward.HC >= 0 && reward.Items.empty(), "OneTimeRewards", "OneTimeRewards[",
                i++, "] may only give coins and bucks");

    const auto& tables = config.RarityUpgradeCosts.RarityUpgradeCosts;
    Require(!tables.empty(), "RarityUpgradeCosts", "RarityUpgradeCosts is empty");
    // There may be more costs than amounts, but not fewer: amounts for 3 levels need at least 3
    // costs in coins. Zeros pass, empty lists don't.
    for (int i = 0; const RarityUpgradeCost& table : tables)
        Require(table.SCUpgradeCostPerLevel.size() >= table.AmountToUpgrade.size() &&
                    AllAtLeast(table.SCUpgradeCostPerLevel, 0) && AllAtLeast(table.AmountToUpgrade, 0),
                "RarityUpgradeCosts", "RarityUpgradeCosts[", i++, "] needs cards and coins for each level");
}

void CheckChests(const Configuration& config) {
    for (int i = 0; const Lootbox& chest : config.Lootboxes.Lootboxes) {
        // The answer is the text of the fault, and an empty one means that the contents hold.
        std::string fault = FaultOfContents(config, chest);
        Require(fault.empty(), "Lootboxes", "Lootboxes[", i, "].", fault);
        // The index rises here, in the last check of the pass, so that both checks name the same
        // chest. A price of 0 is allowed, an opening time of 0 is not.
        Require(chest.Price >= 0 && chest.OpeningTimeInSeconds > 0, "Lootboxes", "Lootboxes[", i++,
                "] needs a Price and an OpeningTimeInSeconds");
    }
    const LootboxConfig& chests = config.LootboxConfigs;
    auto require = [](bool holds, const char* fault) { Require(holds, "LootboxConfigs", fault); };
    require(NearestLootbox(config, chests.FreeChestId, 1), "FreeChestId is not in Lootboxes");
    require(NearestLootbox(config, chests.BrickChestId, 1), "BrickChestId is not in Lootboxes");
    // Calls Require itself, since the lambda above takes a single text and this message ends with
    // a number.
    Require(chests.ChestSlotCount > 0 && chests.ChestSlotCount <= mostChestSlots, "LootboxConfigs",
            "ChestSlotCount must be 1 to ", mostChestSlots);
    require(chests.FreeChestMaxCapacity > 0, "FreeChestMaxCapacity must be above 0");
    require(chests.BrickChestTarget > 0, "BrickChestTarget must be above 0");
    // Parsed only to see whether it can be; the result is dropped.
    require(UnlockPrices::Parse(chests.HCUnlockPerMinutePrice).has_value(),
            "HCUnlockPerMinutePrice must be minutes:bucks, with rising minutes");
}

void CheckArenas(const Configuration& config) {
    const auto& pools = config.File<EconomyConfig>().LootboxPools;
    for (const auto& [name, pool] : pools) {
        Require(!pool.empty(), "Economy", "LootboxPools.", name, " is empty");
        for (const auto& [kind, weight] : pool)
            Require(weight > 0 && weight <= mostWeight && NearestLootbox(config, kind, 1), "Economy",
                    "LootboxPools.", name, ".", kind, " must be in Lootboxes, and weigh 1 to ", mostWeight);
    }
    // Arenas that are not enabled are checked too.
    for (int i = 0; const ArenaData& arena : config.ArenaConfig.ArenaData) {
        auto require = [&](bool holds, const char* fault) {
            Require(holds, "ArenaConfig", "ArenaData[", i, "]", fault);
        };
        // BookResult negates the smaller of RatingLost and the player's points. With a RatingLost
        // of -5 and 100 points that would be +5, so the loser would gain trophies. A Recovery
        // below 0 would break the CHECK of the duels table when a lost duel is stored.
        require(
            AllAtLeast({arena.EntryFee, arena.Prize, arena.Recovery, arena.RatingWon, arena.RatingLost}, 0),
            " has coins or trophies below 0");
        // The tutorial's arena needs its own chest instead of a pool, so its LootboxPool may name
        // anything.
        if (arena.Id == tutorialArena)
            require(NearestLootbox(config, tutorialChest, 1), " needs Chest_Tutorial in Lootboxes");
        else
            require(pools.contains(arena.LootboxPool), ".LootboxPool is not in Economy");
        ++i;
    }
}

void CheckPlayersStart(const Configuration& config) {
    const auto& economy = config.File<EconomyConfig>();
    Require(economy.StartingCoins >= 0 && economy.StartingBucks >= 0, "Economy",
            "StartingCoins or StartingBucks is below 0");
    // The order matters: AllAtLeast has ruled out an empty list before std::ranges::max reads it.
    Require(AllAtLeast(economy.DropWeightByRarity, 1) &&
                std::ranges::max(economy.DropWeightByRarity) <= mostWeight,
            "Economy", "DropWeightByRarity needs weights from 1 to ", mostWeight);
    Require(AllAtLeast(economy.CoinsForSpareCard, 0), "Economy",
            "CoinsForSpareCard needs coins for each tier");
}

// The loops let empty lists through, and the last check catches them. It also ties the two sizes
// together: 3 prizes need at least 5 kinds of subquest, so whoever adds a prize may have to add a
// kind.
void CheckQuests(const Configuration& config) {
    const auto& economy = config.File<EconomyConfig>();
    for (const auto& [kind, targets] : economy.SubquestTargetsByTier)
        Require(IsCountedSubquest(kind) && AllAtLeast(targets, 1), "Economy", "SubquestTargetsByTier.", kind,
                " must be a kind that duels count, with targets above 0");
    for (int i = 0; const QuestPrizeConfig& prize : economy.QuestPrizes)
        Require(IsMoney(prize.Currency) && AllAtLeast(prize.AmountByTier, 1), "Economy", "QuestPrizes[", i++,
                "] must give coins or bucks");
    // One kind may be withheld for want of arenas, and one is needed for the exchange.
    Require(!economy.QuestPrizes.empty() &&
                economy.SubquestTargetsByTier.size() >= economy.QuestPrizes.size() + 2,
            "Economy",
            "QuestPrizes needs a prize, and SubquestTargetsByTier two kinds more than there are prizes");
}

void CheckMissions(const Configuration& config) {
    const GameConfig& game = config.GameConfigs;
    Require(
        game.LifeCurrencyLimit > 0 && game.LifeCurrencyReffillRateSeconds > 0 && game.LifeCurrencyHCCost >= 0,
        "GameConfigs", "LifeCurrencyLimit, LifeCurrencyReffillRateSeconds or LifeCurrencyHCCost is too low");
    Require(AllAtLeast(game.ReviveCost, 0), "GameConfigs", "ReviveCost needs a price");
    Require(AllAtLeast(game.PVERewards, 0), "GameConfigs", "PVERewards needs coins for each star");
    std::set<std::string> ids;
    // The insertion answers false in second for an id that is already in the set, which is how a
    // repeated level shows.
    for (int i = 0; const MissionLevel& level : config.File<std::vector<MissionLevel>>())
        Require(!level.Id.empty() && ids.insert(level.Id).second, "Levels", "[", i++,
                "].Id is empty or there twice");
    // Looks for the chest by both its id and its tier, so an entry with a known id still fails if
    // FindLootbox has none for that tier.
    for (int i = 0; const PVEChest& chest : config.PvEChestRewards.PvEChestRewards)
        Require(FindLootbox(config, chest.LootBoxID, chest.LootBoxTier), "PvEChestRewards",
                "PvEChestRewards[", i++, "] is not in Lootboxes");
}

// The first fault throws and ends the run, so a config with several faults shows them one start at
// a time. Only this function is registered: a new check has to join the list, with the same
// signature as the others, or it won't run.
void CheckEconomy(const Configuration& config) {
    for (auto check :
         {CheckCatalog, CheckShop, CheckPlayersStart, CheckChests, CheckArenas, CheckQuests, CheckMissions})
        check(config);
}
}  // namespace

REGISTER_CONFIG_CHECK(CheckEconomy);
