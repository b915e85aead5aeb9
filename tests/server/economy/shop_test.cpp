/*
 * Plays fresh accounts against the shop of a test server: what they start with, what a purchase
 * takes and gives, and which requests are refused. Prices are read from the loaded config, so many
 * expectations follow the data files instead of repeating their numbers. A typical test sets a
 * balance, sends a call and compares the answer or the stored account. Two tests look at the data
 * itself: one shows that no trade makes a profit, the other breaks a file and expects the start to
 * fail.
 */
#include "protocol/functions/shop.h"
#include "base/date_conversions.h"
#include "protocol/functions/store.h"
#include "protocol/player/missions.h"
#include "protocol/player/record_keys.h"
#include "tests/server/economy/economy_test.h"

using direct::PurchaseItem;
using testing::HasSubstr;

namespace {
class ServerShop : public EconomyTest {
protected:
    // Builds the request with the price and currency that the config lists; tests also use it just
    // to look up a price. An id without a price makes value() throw, so such requests have to be
    // written out by hand.
    PurchaseItem Purchase(const std::string& id) {
        StorePrice price = PriceOf(config, id).value();
        return {"1.0.0", id, price.amount, price.currency};
    }
    void StartPromotion(int64_t time) {
        player.Call(cloud::UpdatePromotionLog{{{"starter_pack", std::to_string(time)}}});
    }
    PromotionLog Promotion() { return Stored<std::vector<PromotionLog>>("PromotionLogs").at(0); }
};
}  // namespace

TEST_F(ServerShop, ANewAccountCanPlayAtOnce) {
    CombinedInfo info = InfoOf(player);
    ASSERT_EQ(info.Inventory.size(), 2u);
    EXPECT_EQ(info.Inventory[0].ItemId, "Ball_White");
    EXPECT_EQ(info.Inventory[0].RemainingUses, 1);
    EXPECT_EQ(info.Inventory[1].DisplayName, "Felisko");
    EXPECT_EQ(info.Inventory[1].CustomData["Level"], "0");
    EXPECT_GE(info.Balances["SC"], 3 * config.ArenaConfig.ArenaData[0].EntryFee);
    EXPECT_GT(info.Balances["HC"], 0);
    EXPECT_EQ(info.Balances["LC"], config.GameConfigs.LifeCurrencyLimit);
    EXPECT_EQ(RecordOf<std::vector<ChestSlotData>>(info, "ChestSlotsData").at(3).Id, 3);
    EXPECT_EQ(RecordOf<FreeChestData>(info, "FreeChestData").ToCollectCount, 2);
    EXPECT_EQ(RecordOf<BrickChestData>(info, "BrickChestData").Progress, 0);
    EXPECT_EQ(RecordOf<LifeCurrencyData>(info, "LifeCurrencyData").LastUsedLife, 0);
    auto arenas = RecordOf<std::vector<ArenaProgress>>(info, "ArenasProgress");
    ASSERT_EQ(arenas.size(), config.ArenaConfig.ArenaData.size());
    EXPECT_TRUE(arenas[0].Unlocked);
    EXPECT_FALSE(arenas[1].Unlocked);
    EXPECT_EQ(player.Call(direct::GetCatalogItems{}).Catalog.at(0).ItemId, "Ball_White");
    EXPECT_FALSE(player.Call(direct::GetStoreItems{"basic"}).Store.empty());
}

TEST_F(ServerShop, APurchaseTakesThePriceAndAnswersTheNewTotal) {
    SetBalance("HC", 1000);
    Give("PowerUp_StepBack", 2);
    auto items = player.Call(Purchase("PowerUp_StepBack")).Items;
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(items[0].RemainingUses, 3);
    EXPECT_EQ(items[0].UsesIncrementedBy, 1);
    EXPECT_EQ(items[0].DisplayName, "Step back");

    EXPECT_EQ(player.Call(cloud::BuyBalls{"Ball_Yarn", 30}).Items.at(0).RemainingUses, 30);
    // One below the limit, so that the pack overflows it: the total stops at the limit, but the
    // full price is still taken, as the sum below shows.
    SetBalance("SC", most - 1);
    EXPECT_TRUE(player.Call(Purchase("SCPack_1")).Items.empty());
    EXPECT_EQ(Coins(), most);
    EXPECT_EQ(Bucks(), 1000 - Purchase("PowerUp_StepBack").Price - 30 * Purchase("Ball_Yarn").Price -
                           Purchase("SCPack_1").Price);
}

TEST_F(ServerShop, NothingIsForFree) {
    // Plenty of bucks, so that the wrong prices below are refused for themselves and not for a
    // lack of money.
    SetBalance("HC", most);
    int price = Purchase("SCPack_1").Price;
    for (const PurchaseItem& call : {PurchaseItem{"1.0.0", "SCPack_1", price - 1, "HC"},
                                     {"1.0.0", "SCPack_1", -price, "HC"},
                                     {"1.0.0", "SCPack_1", price, "SC"},
                                     {"1.0.0", "wolvane", 0, "NA"},
                                     {"1.0.0", "Nothing", 0, "HC"},
                                     Purchase("HCPack_5")})
        ExpectRefused(call);
    // A negative count times the price would pay the buyer, and a huge one could overflow the
    // product.
    for (const cloud::BuyBalls& call : {cloud::BuyBalls{"Ball_Yarn", 0},
                                        {"Ball_Yarn", -1},
                                        {"Ball_Yarn", 1001},
                                        {"Ball_Yarn", most},
                                        {"Ball_White", 1},
                                        {"Ball_Pumpkin", 1},
                                        {"SCPack_1", 1},
                                        {"", 1}})
        ExpectRefused(call);
    for (const cloud::BuyChest& call : {cloud::BuyChest{"Chest_Bronze", 1},
                                        {"Chest_Tutorial", 1},
                                        {"Chest_Gold", 2},
                                        {"Chest_Gold", 0},
                                        {"", 1}})
        ExpectRefused(call);
    ExpectRefused(direct::GetStoreItems{"cheap"});

    SetBalance("HC", 0);
    ExpectRefused(cloud::BuyBalls{"Ball_Yarn", 1});
    ExpectRefused(cloud::BuyChest{"Chest_Gold", 1});
}

TEST_F(ServerShop, SellsEachChestThatHisTrophiesReach) {
    // Hiding the arena doesn't matter here: trophies at its UnlockAtRating are enough to buy its
    // chest. BuyChest counts arenas from 1, so 2 stands for ArenaData[1].
    config.ArenaConfig.ArenaData[1].IsVisible = false;
    Reconfigure("ArenaConfig", config.ArenaConfig);
    SetBalance("HC", most);
    server.WithAccount(player.id, [&](Account& account) {
        // Won while the second arena was closed: that is still locked.
        account.SetStatistic(PlayerStatisticName::Trophies, config.ArenaConfig.ArenaData[1].UnlockAtRating);
    });
    EXPECT_EQ(player.Call(cloud::BuyChest{"Chest_Gold", 2}).Status, 0);
    ExpectRefused(cloud::BuyChest{"Chest_Gold", 3});
}

TEST_F(ServerShop, NoRoundOfExchangesGains) {
    double coinsForABuck = 0, bucksForACoin = 0;  // the best rates
    for (const CatalogItem& item : config.File<Catalog>()) {
        if (ClassOf(&item) != ItemClass::SCPack && ClassOf(&item) != ItemClass::HCPack) continue;
        // Coin packs and buck packs each have their own best rate so far. As a pack must beat the
        // one before it, the catalogue has to list the packs of a kind from small to large.
        double& best = ClassOf(&item) == ItemClass::SCPack ? coinsForABuck : bucksForACoin;
        double rate = double(item.Bundle.BundledVirtualCurrencies.at(0).second) / Purchase(item.ItemId).Price;
        EXPECT_GT(rate, best) << item.ItemId << " is no better than a smaller pack";
        best = rate;
    }
    // A buck turned into coins and back must shrink. At 100 coins for a buck and 0.005 bucks for a
    // coin the product is 0.5, so half of it would be left.
    EXPECT_LT(coinsForABuck * bucksForACoin, 1);

    // Takes the upper end of a range: "0:1" gives 1. Without a colon, npos + 1 wraps to 0 and the
    // whole text is taken as the number.
    auto mostOf = [](const std::string& range) {
        return DataConverters::ToInt(range.substr(range.find(':') + 1));
    };
    for (const Lootbox& chest : config.Lootboxes.Lootboxes) {
        if (!std::ranges::count(config.LootboxConfigs.LootboxesInShop, chest.Id)) continue;
        // Even the luckiest chest, its coins changed at the best rate, holds less than it costs;
        // otherwise opening chests would be a source of bucks.
        EXPECT_LT(mostOf(chest.SoftCurrency) * bucksForACoin + mostOf(chest.HardCurrency), chest.Price)
            << chest.Id;
    }
}

TEST_F(ServerShop, AnUpgradeNeedsItsCardsAndCoinsAndLeavesTheTotal) {
    const RarityUpgradeCost& table = *FindById(config.RarityUpgradeCosts.RarityUpgradeCosts, 1);
    cloud::UpgradeAvatar upgrade{"wolvane"};
    ExpectRefused(upgrade);
    ExpectRefused(cloud::UpgradeAvatar{"Ball_White"});
    int cards = 0;
    for (size_t level = 0; level < table.AmountToUpgrade.size(); ++level) {
        // First one card short with enough coins, then one coin short with enough cards, so that
        // each requirement is seen to hold alone.
        SetBalance("SC", table.SCUpgradeCostPerLevel[level]);
        Give("wolvane", table.AmountToUpgrade[level] - 1);
        ExpectRefused(upgrade);
        Give("wolvane", 1);
        SetBalance("SC", table.SCUpgradeCostPerLevel[level] - 1);
        ExpectRefused(upgrade);
        SetBalance("SC", table.SCUpgradeCostPerLevel[level]);

        ItemInstance avatar = player.Call(upgrade).Item.value();
        // Coins are spent, but cards are only counted. With needs of 2 and 4, the second upgrade
        // takes 6 cards in all, and all 6 remain.
        cards += table.AmountToUpgrade[level];
        EXPECT_EQ(avatar.CustomData["Level"], std::to_string(level + 1));
        EXPECT_EQ(avatar.RemainingUses, cards);
        EXPECT_EQ(Coins(), 0);
    }
    // Past the last level of the table, neither cards nor coins help.
    Give("wolvane", most);
    SetBalance("SC", most);
    ExpectRefused(upgrade);
}

TEST_F(ServerShop, APromotionIsSoldOnce) {
    SetBalance("HC", 1000);
    int coins = Coins();
    // The client names a time ahead of the server's, but the log takes the server's.
    StartPromotion(server.Now() + 5000);
    EXPECT_EQ(Promotion().LastStartedAt, std::to_string(server.Now()));

    auto items = player.Call(Purchase("Bundle_StarterPack")).Items;
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[1].UsesIncrementedBy, 10);
    EXPECT_EQ(Coins(), coins + 1500);
    EXPECT_GT(Promotion().LastBoughtAtUTC(), Promotion().LastStartedAtUTC());

    server.Skip(1);
    StartPromotion(server.Now());  // and with no time of purchase
    ExpectRefused(Purchase("Bundle_StarterPack"));
}

TEST_F(ServerShop, APromotionEndsByItsFirstStart) {
    SetBalance("HC", 1000);
    player.Call(
        cloud::UpdatePromotionLog{{{"unknown", "5"}, {"starter_pack", "soon", "5"}, {"starter_pack", "-5"}}});
    // An unknown promotion, an unreadable time and a negative one leave no log, so the start below
    // is the first.
    EXPECT_FALSE(InfoOf(player).ReadOnlyData.contains("PromotionLogs"));
    StartPromotion(server.Now());
    // Length is in minutes. The promotion is over exactly then, and starting it again doesn't
    // prolong it.
    server.Skip(config.Promotions[0].Length * 60);
    StartPromotion(server.Now());
    ExpectRefused(Purchase("Bundle_StarterPack"));
}

TEST_F(ServerShop, TheRewardForLinkingIsPaidOnceAndOnlyWithALink) {
    cloud::ClaimOneTimeReward claim{"FBReward"};
    int bucks = Bucks();
    ExpectRefused(claim);
    player.Call(direct::LinkSocialToken{server.NewSocialToken()});
    ExpectRefused(cloud::ClaimOneTimeReward{"Unknown"});
    EXPECT_EQ(player.Call(claim).Status, 0);
    EXPECT_EQ(Bucks(), bucks + config.OneTimeRewards.OneTimeRewards[0].HC);
    ExpectRefused(claim);
}

TEST_F(ServerShop, WrongDataStopsTheStart) {
    // Each case breaks one file in one place, and the error has to name both the file and the
    // trouble.
    struct Case {
        const char *file, *right, *wrong, *message;
    } cases[] = {
        {"BallStats", "\"InitialCount\": 5", "\"InitialCount\": -5", "Ball_White needs"},
        {"Stores", "\"SCPack_1\"", "\"SCPack_9\"", "is not in the catalogue"},
        {"Catalog", "{ \"SC\": 400 }", "{ \"LC\": 400 }", "must be coins or bucks"},
        {"Lootboxes", "\"0:1\"", "\"1:0\"", "Lootboxes[0].Balls"},
        {"Lootboxes", "wolvane;", "Ball_Yarn;", "Avatars asks for what the catalogue lacks"},
        {"LootboxConfigs", "1:1,", "500:1,", "HCUnlockPerMinutePrice"},
        {"Economy", "\"PlayXTimes\"", "\"CollectXPluses\"", "SubquestTargetsByTier.CollectXPluses"},
        {"ArenaConfig", "pool_2", "pool_9", "ArenaData[1].LootboxPool"},
    };
    for (auto [file, right, wrong, message] : cases) {
        std::string path = content.path + "/data/" + file + ".json", text = ReadFile(path);
        // Replaces the first occurrence in a copy, so text keeps the original. What is to be
        // replaced must be in the file, since replace throws at npos.
        WriteFile(path, std::string(text).replace(text.find(right), std::strlen(right), wrong));
        EXPECT_THAT([&] { server.Restart(); },
                    testing::ThrowsMessage<ConfigError>(testing::AllOf(HasSubstr(file), HasSubstr(message))));
        // Put back before the next case, or its restart could fail on this one's error.
        WriteFile(path, text);
    }
}
