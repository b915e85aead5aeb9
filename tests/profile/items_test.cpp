/*
 * Turns hand-made catalog entries, chest texts and experience points into items, reward lines and
 * levels, and compares the results. The fixture finds one InitData and one BaseItemSet among the
 * assets; tests that need a catalog call Fill first and then read the set's typed lists. Bundle
 * and chest lines are flattened to plain strings by Told so that a whole reward list is compared
 * at once. Experience needs no fixture, because it is plain arithmetic.
 */
#include <numeric>
#include "profile/items/short_item_info.h"
#include "profile/shop/reward_lines.h"
#include "spare/profile/user_experience_helper.h"
#include "tests/profile/profile_test.h"

namespace {
class Items : public EngineTest {
protected:
    InitData* data = nullptr;
    BaseItemSet* set = nullptr;

    // The factory gets the same InitData that the tests hold in data. The upgrade table test
    // relies on this: it edits data after Initialize and expects the factory to see the edit.
    void SetUp() override {
        EngineTest::SetUp();
        data = Resources::FindAsset<InitData>("InitData");
        set = Resources::FindAsset<BaseItemSet>("BaseItemSet");
        BaseItem::Factory::Initialize(data);
    }
    // Names are "The " plus the id, so a reward line shows whether it was resolved to a catalog
    // item or stayed generic, as in "The Ball_Marble x3" against "Ball x2-4".
    static CatalogItem Entry(std::string id, std::string kind, CatalogItemBundle bundle = {}) {
        return {id, kind, "The " + id, "1", "", bundle};
    }
    // A missing icon adds a suffix to the line, so comparing the text checks the icons too.
    static std::vector<std::string> Told(const std::vector<SingleRewardDescription>& lines) {
        std::vector<std::string> told;
        for (const auto& line : lines)
            told.push_back(Concat(line.Name, " ", line.Count(), line.Icon ? "" : " without icon"));
        return told;
    }
};

TEST_F(Items, TheClassTextDecidesTheKindAndItsList) {
    // Kinds may be padded with spaces or given as numbers: "2" lands in the soft currency packs.
    // "None", "Hat" and the avatar without stats give no item, which leaves five of eight, and
    // only the last one reports an error.
    set->Fill(
        {Entry("a", " Booster "), Entry("b", "7"), Entry("c", "None"), Entry("d", "Hat"), Entry("e", "2"),
         Entry("felisko", "Ball"), Entry("felisko", "Avatar"), Entry("nobody", "Avatar")},
        data);
    EXPECT_THAT(TakeErrors(), ElementsAre("Avatar Stat is empty for: nobody"));
    EXPECT_EQ(set->Items.size(), 5u);
    EXPECT_EQ(set->Boosters.at(0)->ItemId(), "a");
    EXPECT_EQ(set->SoftCurrencyPacks.at(0)->ItemId(), "e");
    // Two items share this id, and the two lookups differ: GetItemById with None gives the ball,
    // Find gives the avatar.
    EXPECT_EQ(set->GetItemById("felisko", ItemClass::None), set->Balls.at(0));
    EXPECT_EQ(set->Find("felisko"), set->Avatars.at(0));
    EXPECT_EQ(set->Balls[0]->BounceCount(), 15) << "the usual ball";
    EXPECT_FALSE(set->Balls[0]->IsEnabled());

    EXPECT_TRUE(set->Find("b"));
    // An item that Find knows can still be missed here. GetItemById then returns null and logs an
    // error, also when the id exists under another class.
    EXPECT_FALSE(set->GetItemById("b", ItemClass::None));
    EXPECT_FALSE(set->GetItemById("a", ItemClass::Ball));
    EXPECT_THAT(TakeErrors(), ElementsAre("Item with id b not found", "Item with id a not found"));
}

TEST_F(Items, TheFirstPriceCounts) {
    set->Fill({Entry("a", "PowerUp"), Entry("b", "PowerUp"), Entry("c", "PowerUp")}, data);
    // Only the first price of an item is read, so 1500 SC wins over 2 HC. The id "gone" has no
    // item, "b" has a currency that cannot be used for buying and "c" has no price; the last two
    // stay at price 0.
    set->SetStorePriceToItems(
        {{"gone", {{"SC", 1}}}, {"a", {{"SC", 1500}, {"HC", 2}}}, {"b", {{"NA", 9}}}, {"c", {}}});
    EXPECT_EQ(set->Find("a")->PriceText(), "<sprite=0>1,500");
    for (const char* id : {"b", "c"}) {
        EXPECT_FALSE(set->Find(id)->IsBuyable());
        EXPECT_EQ(set->Find(id)->Price(), 0);
    }
    EXPECT_TRUE(set->onItemsInitialized.IsInited());
}

TEST_F(Items, AnAvatarCountsTheCardsTowardItsNextLevel) {
    // The last list holds the cards needed per level and the first the costs. At level 2, 12
    // received cards count as 12 - 2 - 4 = 6, short of the 10 for level 3, so Upgrade changes
    // nothing. With 16 cards 10 remain, and the upgrade uses them all and costs 30.
    AvatarItem avatar(Entry("hero", "Avatar"), {}, {1, {10, 20, 30, 40}, {}, {2, 4, 10, 20}});
    auto receive = [&](int cards, const char* level) {
        avatar.OnAddedInstanceToInventory({"hero", "", cards, {}, {{"Level", level}}}, false, false);
    };
    avatar.Unlock();
    receive(12, "2");
    EXPECT_EQ(avatar.Count(), 6);
    avatar.Upgrade();
    EXPECT_EQ(avatar.Level, 2);

    receive(16, "2");
    Referable listener;
    int paid = 0;
    AvatarItem::onAvatarUpgraded.Add(&listener, [&](AvatarItem*, int cost) { paid = cost; });
    avatar.Upgrade();
    EXPECT_EQ(std::tuple(avatar.Level, avatar.Count(), paid), std::tuple(3, 0, 30));

    // A level beyond the table is cut to its length, 4, and text that is no number becomes level
    // 0.
    receive(99, "17");
    EXPECT_EQ(avatar.Level, 4);
    EXPECT_FALSE(avatar.IsUpgradeable());
    receive(99, "high");
    EXPECT_EQ(avatar.Level, 0);
}

TEST_F(Items, ATierWithoutUpgradeTableTakesTheNextOneBelowOrTheFirst) {
    auto& tables = data->RarityUpgradeCosts.RarityUpgradeCosts;
    tables.assign(2, {});
    // Tier 3 is asked for each time. With tables 1 and 2 the nearest below is 2; with 5 and 6
    // nothing lies below, so the first is taken.
    for (auto [first, second, taken] : {std::tuple(1, 2, 2), {5, 6, 5}}) {
        tables[0].Id = first;
        tables[1].Id = second;
        EXPECT_EQ(BaseItem::Factory::FindRarityUpgradeCost(3).Id, taken);
    }
}

TEST_F(Items, BundlesAndChestsTellWhatTheyHold) {
    // The repeated ball is merged into one x2 line, and the zero HC amount gives no line.
    CatalogItemBundle contents{{"Ball_Marble", "felisko", "Ball_Marble"}, {{"HC", 0}, {"SC", 1000}}};
    set->Fill({Entry("Ball_Marble", "Ball"), Entry("felisko", "Avatar"), Entry("box", "Bundle", contents)},
              data);
    const BundleItem& bundle = *set->Bundles.at(0);
    EXPECT_THAT(Told(BundleItemExtension::GetSingleRewards(bundle, *set)),
                ElementsAre("Gold Coins x1,000", "The Ball_Marble x2", "The felisko x1"));
    EXPECT_THAT(BundleItemExtension::GetTextRewards(bundle, *set),
                ElementsAre("1,000x Gold Coins", "1x Champion Cards", "2x Balls"));
    ASSERT_EQ(bundle.ItemInfos.size(), 4u);
    EXPECT_EQ(bundle.ItemInfos[0]->Text(), "1,000 <sprite index=0>");
    EXPECT_TRUE(bundle.ItemInfos[0]->Icon());
    EXPECT_THAT(bundle.ItemInfos[1]->Text(), HasSubstr("arble"));

    Lootbox chest;
    chest.SoftCurrency = "50:100";
    // The text splits at the slashes. "2:4" is a range of unnamed balls and "Ball_Marble;3" is
    // three of one ball; the bare id, the unknown ball and "a:b" give no line.
    chest.Balls = "2:4/Ball_Marble;3/Ball_Marble/Ball_Gone;1/a:b";
    chest.PowerUps = "1:1";
    EXPECT_THAT(Told(LootboxExtension::GetSingleRewards(chest)),
                ElementsAre("Gold Coins x50-100", "Ball x2-4", "The Ball_Marble x3", "Power Up x1"));
}

TEST_F(Items, AChestPromisesCardsOnlyWhileAChampionNeedsSome) {
    CatalogItem felisko = Entry("felisko", "Avatar");
    felisko.CustomData = R"({"IsEnabled": "true"})";
    set->Fill({felisko}, data);
    Lootbox chest;
    chest.Tier = 1;
    chest.Avatars = "2:3";
    const auto& cards = set->Avatars.at(0)->UpgradeTable().AmountToUpgrade;
    // The sum of all steps is what a champion can ever use. One card fewer still promises avatar
    // cards; the full sum turns the same range into paid cards.
    const int all = std::accumulate(cards.begin(), cards.end(), 0);
    for (auto [count, line] : {std::pair(all - 1, "Avatar x2-3"), {all, "Paid Cards x2-3"}}) {
        set->Avatars.at(0)->SetCount(count);
        EXPECT_THAT(Told(LootboxExtension::GetSingleRewards(chest)), ElementsAre(line));
    }
}

TEST(Experience, ALevelIsLeftWithMoreThanItNeeds) {
    using UserExperienceHelper::AddExperience;
    EXPECT_EQ(AddExperience(1, 0, 14), std::pair(1, int64_t(14)));
    // 10 + 148 = 158 points pass two levels and leave 1, so levels 1 and 2 take 157 together. The
    // next case shows that levels stop at 999, however much is added.
    EXPECT_EQ(AddExperience(1, 10, 148), std::pair(3, int64_t(1)));
    EXPECT_EQ(AddExperience(998, 0, 2'000'000'000).first, 999);
}
}  // namespace
