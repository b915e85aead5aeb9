/*
 * Drives purchases of packs, chests and the starter pack through the shop against a test server.
 * The Buy helper turns the shop's callbacks into lines of text in outcomes, which the tests
 * compare in order. Most answers come later, so a test settles or waits before it reads them.
 * Balances are noted before a purchase, since expected amounts are worked out from them. Faults
 * set on the server show what the player keeps when an answer fails.
 */
#include "profile/screen_requests.h"
#include "profile/shop/promotions_data.h"
#include "profile/shop/shop_data.h"
#include "tests/profile/profile_test.h"
#include "ui/localization/localization_service.h"

namespace {
class Purchases : public ProfileTest {
protected:
    std::vector<std::string> outcomes;

    static ShopData& Shop() { return *Resources::FindAsset<ShopData>("ShopData"); }
    // The cast to a reference throws if the first promotion is of another kind, so a changed asset
    // fails here at once.
    static StarterPackPromotion& Offer() {
        return dynamic_cast<StarterPackPromotion&>(
            *Resources::FindAsset<PromotionsData>("PromotionsData")->Promotions().at(0));
    }
    static std::string Notice(const char* key) { return LocalizationService::Instance()->Get(key); }
    // A template, because items, a promotion and pointers to chests all go through here. Bucks is
    // read inside the callback, so the text shows the balance at the moment the caller hears of
    // the sale.
    template <class Goods>
    void Buy(Goods&& goods) {
        Shop().Buy(
            goods, [&](Transaction*) { outcomes.push_back(Concat("bought, ", Bucks(), " left")); },
            [&](Transaction* transaction) { outcomes.push_back(transaction ? "failed" : "refused"); });
    }
};

TEST_F(Purchases, APackIsBookedBeforeTheCallerHearsOfIt) {
    auto& pack = Item<BundleItem>("SCPack_1");
    int coins = Coins(), left = Bucks() - pack.Price();
    Buy(pack);
    Buy(pack);  // one at a time
    Settle();
    // The second purchase fails at once while the first still waits for its answer, hence the
    // reversed order.
    EXPECT_THAT(outcomes, ElementsAre("failed", Concat("bought, ", left, " left")));
    EXPECT_EQ(Coins(), coins + pack.ScQuantity);
    EXPECT_FALSE(Inventory().GetOwnedItemByItemId("SCPack_1"));
    WaitFor(Notice("FT_PURCHASE_SUCCEEDED"));
}

TEST_F(Purchases, AChestOpensAtOnceAndMarksWhatIsNew) {
    Given([](Account& account) { account.AddBalance("HC", 1000); });
    const Lootbox& chest = *std::ranges::find(Config().Lootboxes.Lootboxes, "Chest_Gold", &Lootbox::Id);
    int coins = Coins(), bucks = Bucks();
    ChestReward reward;
    Shop().Buy(&chest,
               [&](Transaction* bought) { reward = *static_cast<LootboxTransaction*>(bought)->Reward; });
    Settle();
    // With an empty reward the loops below would check nothing and still pass.
    ASSERT_FALSE(reward.Items.empty());
    EXPECT_EQ(Coins(), coins + reward.SoftCurrency);
    EXPECT_EQ(Bucks(), bucks - chest.Price + reward.HardCurrency);
    // RemainingUses is compared with the whole count owned, not with what the chest added.
    for (const ItemInstance& instance : reward.Items)
        EXPECT_EQ(Item(instance.ItemId).Count(), instance.RemainingUses);
    Inventory().AddChestRewardItems(reward.Items);  // the next chest brings the same
    for (const ItemInstance& instance : reward.Items) {
        if (auto* found = dynamic_cast<CollectibleItem*>(&Item(instance.ItemId))) {
            EXPECT_EQ(found->DisplayIndicator(),
                      instance.ItemId != "felisko" && instance.ItemId != "Ball_White");
        }
    }
    EXPECT_FALSE(Sees(Notice("FT_PURCHASE_SUCCEEDED")));
}

// Bucks cost coins, so offering them for missing coins would lead nowhere.
TEST_F(Purchases, OnlyMissingBucksAskForTheBucksPopup) {
    std::vector<int> prices;
    ScreenRequests::onOpenNotEnoughBucks.Add(&listener, [&](int price) { prices.push_back(price); });
    Buy(Item("SCPack_5"));
    Buy(Item("HCPack_5"));
    Buy(static_cast<const Lootbox*>(nullptr));
    // Both are out of reach, but only the price in HC may turn up in prices; the 2,000,000 in SC
    // must not.
    const Lootbox forBucks{.Price = 1'000'000, .Currency = "HC"},
        forCoins{.Price = 2'000'000, .Currency = "SC"};
    Buy(&forBucks);
    Buy(&forCoins);
    Settle();
    EXPECT_THAT(prices, ElementsAre(Item("SCPack_5").Price(), forBucks.Price));
    EXPECT_TRUE(Sees("You can't afford this yet."));
    // The missing chest gives "refused", as its callback gets no transaction; the other four
    // failures carry one.
    EXPECT_THAT(outcomes, ElementsAre("failed", "failed", "refused", "failed", "failed"));
    EXPECT_EQ(server->Count("PurchaseItem"), 0);
}

TEST_F(Purchases, OneWithoutAnswerOffersTheReloadThatBringsTheTruth) {
    int bucks = Bucks();
    // The server books the sale but answers with an error, so the balance here stays as it was
    // until the reload.
    server->Fail("PurchaseItem", Fault::ErrorAfter);
    Buy(Item("SCPack_1"));
    WaitUntil(SeesLostConnection);
    EXPECT_THAT(outcomes, ElementsAre("failed"));
    EXPECT_THAT(TakeErrors(), Contains("show info with playing offline"));
    EXPECT_EQ(Bucks(), bucks);
    LoadAgain();
    EXPECT_EQ(Bucks(), bucks - Item("SCPack_1").Price());
}

TEST_F(Purchases, OneInAnEndedSessionReloadsTheGame) {
    server->Fail("PurchaseItem", Fault::NoSession);
    Buy(Item("SCPack_1"));
    WaitUntil(GameStateManager::IsReloading);
    EXPECT_THAT(outcomes, ElementsAre("failed"));
    TakeErrors();
    WaitForStartUp();
}

TEST_F(Purchases, OneThatAReloadCutOffBlocksNoOther) {
    server->Fail("PurchaseItem", Fault::LostBefore);
    Buy(Item("SCPack_1"));
    LoadAgain();
    Buy(Item("SCPack_1"));
    Settle();
    // The cut off purchase reports nothing, neither success nor failure.
    EXPECT_THAT(outcomes, ElementsAre(HasSubstr("bought")));
}

TEST_F(Purchases, TheStarterPackIsSoldOnceWhileItRuns) {
    auto service = std::make_shared<RecordingGamesService>();
    Buy(Offer());  // not begun
    Offer().TryToStartPromotion();
    Settle();
    LoadAgain();
    // Set after the reload, so that the reports hold just what the purchase brings about.
    GamesService::instance = service;
    EXPECT_TRUE(Offer().IsRunning());

    int coins = Coins();
    Buy(Offer());
    Settle();
    Buy(Offer());
    EXPECT_THAT(outcomes, ElementsAre("refused", HasSubstr("bought"), "refused"));
    auto& bundle = Item<BundleItem>(Offer().BundleId);
    EXPECT_EQ(Coins(), coins + bundle.ScQuantity);
    EXPECT_TRUE(Item(bundle.GetBundledItems().at(0)).Owned());
    EXPECT_THAT(service->reports, testing::UnorderedElementsAre("BrickvolleyBuyHero", "BrickvolleyBuyBall"));
    LoadAgain();
    EXPECT_FALSE(Offer().IsAvailable());
}

TEST_F(Purchases, TheStarterPackIsOfferedUntilItBeginsAndEndsWithItsTime) {
    SpecialOfferManager& offers = *GlobalManager::SpecialOfferManager();
    EXPECT_EQ(server->Count("UpdatePromotionLog"), 1);
    ASSERT_EQ(offers.GetAvailableStarterPackPromotion().get(), &Offer());
    Offer().TryToStartPromotion();
    Pass(TimeSpan::Minutes(Offer().Length - 1));
    // Starting again must not restart the clock: Length minus (Length - 1) minutes leaves 60
    // seconds.
    Offer().TryToStartPromotion();
    EXPECT_FALSE(offers.GetAvailableStarterPackPromotion());
    EXPECT_NEAR(Offer().TimeLeft().TotalSeconds(), 60, 1);

    // Counted from here, so the start of the offer is not among the two changes.
    int changes = 0;
    BasePromotion::OnPromotionStateChanged.Add(&listener, [&](BasePromotion*) { ++changes; });
    Pass(TimeSpan::Minutes(1));
    EXPECT_FALSE(Offer().IsAvailable() || Offer().IsRunning());
    EXPECT_EQ(changes, 2);
}
}  // namespace
