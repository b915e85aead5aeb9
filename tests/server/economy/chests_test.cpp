/*
 * Checks how the server prices, times, fills and pays out chests, through the same calls the game
 * makes. Most tests put a state or a changed configuration into the server, move its clock and
 * then compare the answers with the balances and records that remain. The last one writes to two
 * lines directly, because two sessions have to meet in one commit.
 */
#include <numeric>
#include <set>
#include "backend/line/server_route.h"
#include "protocol/functions/shop.h"
#include "protocol/wire/messages.h"
#include "tests/server/economy/economy_test.h"

using namespace cloud;

namespace {
class ServerChests : public EconomyTest {
protected:
    using SlotList = std::vector<ChestSlotData>;
    double bronzeTime = FindLootbox(config, "Chest_Bronze", 1)->OpeningTimeInSeconds;

    // Slots 0 and 1 hold a chest, while nothing is stored for the others.
    void FillSlots() { Store("ChestSlotsData", SlotList{{0, "Chest_Bronze", 1}, {1, "Chest_Gold", 2}}); }
};
}  // namespace

TEST(UnlockPrices, FollowTheBreakpoints) {
    struct Case {
        const char* breakpoints;
        // The pairs are minutes and bucks, with a straight line between them and the fraction
        // dropped. For "10:20,60:50", 1899 s are 31.65 minutes and 20 + 21.65 * 30 / 50 = 32.99,
        // so 32. Beyond the last pair the slope goes on: 50 + 60 * 0.6 = 86. Before the first one
        // it is free. A single pair is a line through zero, so 90 minutes cost 75.
        int seconds, bucks;
    } cases[] = {{"10:20,60:50", 599, 0},   {"10:20,60:50", 600, 20},  {"10:20,60:50", 1899, 32},
                 {"10:20,60:50", 3600, 50}, {"10:20,60:50", 7200, 86}, {"60:50", 3599, 0},
                 {"60:50", 3600, 50},       {"60:50", 5400, 75},       {"", 5400, 0}};
    for (auto [breakpoints, seconds, bucks] : cases)
        EXPECT_EQ(UnlockPrices::Parse(breakpoints)->SecondsToHardCurrency(seconds), bucks) << seconds;
    // No price, a price that is no number, the same minute twice, and a pair at minute zero.
    for (const char* wrong : {"10", "10:x", "10:1,10:2", "0:1"})
        EXPECT_FALSE(UnlockPrices::Parse(wrong)) << wrong;
}

TEST_F(ServerChests, OneSlotOpensAtATimeAndPaysOnceWhenItIsDue) {
    FillSlots();
    for (int slot : {-1, 2, 4, most}) {
        ExpectRefused(StartOpeningSlotChest{slot});
        ExpectRefused(ClaimSlotChest{slot});
        ExpectRefused(OpenSlotChestWithHC{slot});
    }
    ExpectRefused(ClaimSlotChest{0});
    EXPECT_EQ(player.Call(StartOpeningSlotChest{0}).ChestSlotData->StartedOpeningAt, server.Now());
    ExpectRefused(StartOpeningSlotChest{0});
    // A chest is due one second early. This is a thousandth before that moment, and the next skip
    // reaches it.
    server.Skip(bronzeTime - 1.001);
    ExpectRefused(StartOpeningSlotChest{1}, 1);
    ExpectRefused(ClaimSlotChest{0});

    server.Skip(0.001);
    // The first chest is due but not claimed yet, and that is enough for the next one to start.
    EXPECT_EQ(player.Call(StartOpeningSlotChest{1}).Status, 0);
    int coins = Coins();
    auto claim = player.Call(ClaimSlotChest{0});
    // The slot stays, with its number and without a chest.
    EXPECT_EQ(ToJson(claim.ChestSlotData), ToJson(ChestSlotData{0}));
    EXPECT_EQ(Coins(), coins + claim.Reward.value().SoftCurrency);
    ExpectRefused(ClaimSlotChest{0});
}

TEST_F(ServerChests, OpeningAtOnceCostsByTheTimeLeft) {
    config.LootboxConfigs.HCUnlockPerMinutePrice = "1:60";  // a buck for each second
    Reconfigure("LootboxConfigs", config.LootboxConfigs);
    FillSlots();
    int fullTime = FindLootbox(config, "Chest_Gold", 2)->OpeningTimeInSeconds;
    SetBalance("HC", fullTime - 1);
    ExpectRefused(OpenSlotChestWithHC{1}, 1);
    SetBalance("HC", fullTime);
    auto locked = player.Call(OpenSlotChestWithHC{1});
    EXPECT_EQ(locked.HardCurrency, fullTime);
    EXPECT_EQ(locked.ChestSlotData->Id, 1);
    // The price took the whole balance, so what is there now came out of the chest.
    EXPECT_EQ(Bucks(), locked.Reward.value().HardCurrency);

    SetBalance("HC", 120);
    player.Call(StartOpeningSlotChest{0});
    // 120.9 seconds are left, and the started second is not charged.
    server.Skip(bronzeTime - 120.9);
    EXPECT_EQ(player.Call(OpenSlotChestWithHC{0}).HardCurrency, 120);
}

TEST_F(ServerChests, AChestOfAKindThatIsGoneBecomesAFreeOne) {
    // No such kind is in the configuration. The last number is the start of the opening, so long
    // ago that the chest is due.
    Store("ChestSlotsData", SlotList{{0, "Chest_Wooden", 3, 1}});
    ChestSlotData slot = Stored<SlotList>("ChestSlotsData").at(0);
    EXPECT_EQ(slot.ChestId, "Chest_Bronze");
    EXPECT_EQ(slot.ChestTier, 3);
    EXPECT_TRUE(player.Call(ClaimSlotChest{0}).Reward);
}

TEST_F(ServerChests, FreeChestsPileUpToTheirCapacity) {
    auto claimAll = [&] {
        // The limit of 9 ends the loop even if the server kept on giving.
        int chests = 0;
        while (chests < 9 && player.Call(ClaimFreeChest{}).Reward) ++chests;
        return chests;
    };
    int64_t began = server.Now();
    EXPECT_EQ(claimAll(), 2);
    ExpectRefused(ClaimFreeChest{});
    EXPECT_EQ(player.Call(ClaimFreeChest{}).FreeChestData.value().LastOpenedAt, began);
    // One and a half times the waiting time yields one chest, and the half that is left over must
    // not be lost.
    server.Skip(1.5 * bronzeTime);
    EXPECT_EQ(Stored<FreeChestData>("FreeChestData").ToCollectCount, 0);  // the game adds what is due
    EXPECT_EQ(claimAll(), 1);
    // The second half, less the second by which a chest is due early, completes the next one.
    server.Skip(0.5 * bronzeTime - 1);
    EXPECT_EQ(claimAll(), 1);
    // However long he was away, no more than two are waiting.
    server.Skip(100 * bronzeTime);
    EXPECT_EQ(claimAll(), 2);
}

TEST_F(ServerChests, TheSmallestFreeChestPaysADuel) {
    for (const Lootbox& chest : config.Lootboxes.Lootboxes) {
        if (chest.Id != config.LootboxConfigs.FreeChestId) continue;
        // The coins are a range such as "20:30", and std::stoi stops at the colon, so this is its
        // lower end.
        EXPECT_GE(std::stoi(chest.SoftCurrency), config.ArenaConfig.ArenaData[0].EntryFee) << chest.Tier;
    }
}

TEST_F(ServerChests, TheBrickChestFillsToItsTargetAndThenRestsForADay) {
    int target = config.LootboxConfigs.BrickChestTarget;
    auto progress = [&] { return Stored<BrickChestData>("BrickChestData").Progress; };
    Play(MatchResult::Draw, target - 1);
    ExpectRefused(ClaimBrickChest{});
    // What goes beyond the target is cut off.
    Play(MatchResult::Draw, 50);
    EXPECT_EQ(progress(), target);
    EXPECT_TRUE(player.Call(ClaimBrickChest{}).Reward);
    ExpectRefused(ClaimBrickChest{});
    server.Skip(day - 5);
    // Bricks that fall during the rest are not counted, not even later: after it the progress
    // starts from zero.
    Play(MatchResult::Draw, 50);
    EXPECT_EQ(progress(), 0);
    server.Skip(5);
    Play(MatchResult::Draw, 50);
    EXPECT_EQ(progress(), 50);
}

TEST_F(ServerChests, AChestHoldsWhatItsRangesSayAndRareThingsLessOften) {
    for (Lootbox& chest : config.Lootboxes.Lootboxes)
        if (chest.Id == "Chest_Gold")
            chest = {chest.Id, chest.Tier, 0, "HC", 1, "1:3", "", "20:21", "1:1/ostrevi;2", ""};
    Reconfigure("Lootboxes", config.Lootboxes);
    Catalog catalog = config.File<Catalog>();
    // Without its data the item must no longer come out of a chest, so it is missing from the
    // totals below.
    std::ranges::find(catalog, "tumbrock", &CatalogItem::ItemId)->CustomData = "";
    Reconfigure("Catalog", catalog);
    EconomyConfig economy = config.File<EconomyConfig>();
    economy.DropWeightByRarity = {60, 25, 10, 5, 3};
    Reconfigure("Economy", economy);

    std::set<int> coins, balls;
    // A new account already owns one of these.
    std::map<std::string, int> totals{{"felisko", 1}};
    for (int i = 0; i < 100; ++i) {
        ChestReward reward = player.Call(BuyChest{"Chest_Gold", 1}).Reward.value();
        std::set<std::string> ids;
        int pieces = 0;
        for (const ItemInstance& item : reward.Items) {
            EXPECT_TRUE(ids.insert(item.ItemId).second);
            // The total is raised within the comparison, so every chest is checked against the sum
            // of those before it.
            EXPECT_EQ(item.RemainingUses, totals[item.ItemId] += *item.UsesIncrementedBy);
            if (item.ItemId.starts_with("Ball")) pieces += *item.UsesIncrementedBy;
        }
        coins.insert(reward.SoftCurrency);
        balls.insert(pieces);
    }
    EXPECT_EQ(coins, (std::set{1, 2, 3}));
    EXPECT_EQ(balls, (std::set{20, 21}));
    using testing::Key;
    EXPECT_THAT(totals,
                testing::UnorderedElementsAre(Key("Ball_Marble"), Key("Ball_Button"), Key("Ball_Bubble"),
                                              Key("wolvane"), Key("felisko"), Key("ostrevi")));
    // Rarer balls have a smaller weight. The factor leaves room for chance.
    EXPECT_LT(totals["Ball_Bubble"], 0.7 * totals["Ball_Marble"]);
}

TEST_F(ServerChests, CardsGoToWhoNeedsThemAndTheOthersBecomeCoins) {
    for (Lootbox& chest : config.Lootboxes.Lootboxes)
        if (chest.Id == "Chest_Gold") chest = {chest.Id, chest.Tier, 0, "HC", 1, "", "", "", "10:10", ""};
    Reconfigure("Lootboxes", config.Lootboxes);
    const auto& cards = UpgradeTable(config.RarityUpgradeCosts, 1)->AmountToUpgrade;
    // The cards it takes to upgrade one item to the end. Any beyond that are spare and turn into
    // coins.
    const int all = std::reduce(cards.begin(), cards.end()),
              price = config.File<EconomyConfig>().CoinsForSpareCard[0];
    Give("felisko", all + 5);
    Give("ostrevi", all);
    Give("wolvane", all - 3);
    Give("tumbrock", all - 20);
    // Each chest has 10 cards, and 3 + 20 = 23 are needed. The first two chests are used up, the
    // third has 3 to give and 7 to spare, and the fourth is all spare.
    for (int spare : {0, 0, 7, 10}) {
        const int coins = Coins();
        EXPECT_EQ(player.Call(BuyChest{"Chest_Gold", 1}).Reward.value().SoftCurrency, spare * price);
        EXPECT_EQ(Coins(), coins + spare * price);
    }
    // The extra one, all + 6 instead of all + 5, is the card the account began with.
    EXPECT_EQ(std::tuple(Count("felisko"), Count("wolvane"), Count("tumbrock")),
              std::tuple(all + 6, all, all));
}

TEST_F(ServerChests, OfTwoSessionsThatRaceOneWins) {
    Store("ChestSlotsData", SlotList{{0, "Chest_Bronze", 1, 1}});
    // Enough for one ball, not for two.
    SetBalance("HC", PriceOf(config, "Ball_Yarn")->amount);
    TestPlayer twin(server, player.deviceId);
    std::vector<std::unique_ptr<Line>> lines;
    for (const TestPlayer* session : {&player, &twin}) {
        Line& line = *lines.emplace_back(server.Route()->Open(wire::backendService));
        auto send = [&](const auto& call) {
            // The number of lines makes the ids of the two sessions differ. Otherwise the second
            // call would count as a repeat and get the first one's answer.
            line.Send(wire::WriteRequest(Concat(call.name, lines.size()), call.name, ToJson(call)));
        };
        send(direct::ShowTicket{session->ticket});
        send(ClaimSlotChest{0});
        send(BuyBalls{"Ball_Yarn", 1});
    }
    server.Step();  // all of them in one commit

    std::multiset<int> statuses;
    for (const auto& line : lines)
        while (auto message = line->Receive())
            if (StatusResponse answer{-1};
                FromJson(wire::ReadFromServer(*message)->result.value.value(), answer))
                statuses.insert(answer.Status);
    EXPECT_EQ(statuses, (std::multiset{-1, -1, 0, 0, 2, 2}));
    EXPECT_EQ(Count("Ball_Yarn"), 1);
    EXPECT_EQ(Bucks(), 0);
}
