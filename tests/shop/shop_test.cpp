/*
 * Walks through the shop as a player does and compares what the screen shows, what the client's
 * wallet holds and what the server has booked. Tests that buy set exact balances with StartWith,
 * tap cards and buy buttons, and wait for the throbber to go before they look at the result. The
 * starter promotion is shared state in an asset: offering it gives it a row in the shop, and
 * buying its bundle takes the row away again.
 */
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "profile/screen_requests.h"
#include "profile/shop/promotions_data.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/pvp_game_info.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/chests/single_reward_panel.h"
#include "screens/inventory/avatar_parts.h"
#include "screens/shop/shop_categories.h"
#include "screens/shop/shop_texts.h"
#include "screens/shop/special_offer_popup.h"
#include "testing/log_listener.h"
#include "tests/shop/shop_game.h"

namespace {
class Shop : public ShopGame {
protected:
    // The first promotion of the asset, handed out as the shared object itself, so a test that
    // changes it changes it for the game too.
    static std::shared_ptr<BasePromotion> Starter() {
        return Resources::FindAsset<PromotionsData>("PromotionsData")->Promotions().at(0);
    }
};

TEST_F(Shop, APackIsBoughtOnceAndOnlyAfterTheQuestion) {
    StartWith(0, 100);
    Tap("Bar/Coins");  // the shop scrolls to its coins
    Tap("SCPack_5/Card");
    Tap("ShopItem/Window/Close");
    EXPECT_EQ(server->Count("PurchaseItem"), 0);

    Tap("SCPack_2/Card");
    WaitFor("Pouch of coins");
    EXPECT_EQ(TextOf("Goods/Amount"), "<sprite=0>1,300");
    EXPECT_EQ(TextOf("Goods/Buy"), "<sprite=1>30");
    // A double tap must buy once: 100 - 30 = 70 bucks, with one call counted.
    DoubleTap("Goods/Buy");
    WaitFor("It's yours!");
    WaitForAnswer();
    EXPECT_EQ(server->Count("PurchaseItem"), 1);
    EXPECT_EQ(Balances(), std::pair(1300, 70));
}

// The popups that come meanwhile have their buttons where the first click was.
TEST_F(Shop, ADoubleClickBuysNothingElse) {
    // 45,000 coins would pay for the offered pack of bucks, so a stray click could really buy it,
    // while 20 bucks are too few for the packs of coins tapped here.
    StartWith(45000, 20);
    Tap("Bar/Coins");
    for (double pause : {0.1, 0.25, 0.4}) {
        SCOPED_TRACE(pause);
        DoubleTap("SCPack_2/Card", pause);  // Its question has "Buy" there.
        Wait(1);
        EXPECT_TRUE(Sees("Pouch of coins") && UIPopupGroup::IsPopupOpen());
        Tap("ShopItem/Window/Close");

        Tap("SCPack_5/Card");
        DoubleTap("Goods/Buy", pause);  // too dear, so a pack of bucks is offered for 40,000 coins
        WaitFor("NotEnoughBucks/Window");
        Wait(1);
        Tap("NotEnoughBucks/Window/Close");
        Wait(1);
    }

    Tap("SCPack_5/Card");
    WaitFor("Goods/Buy");
    // Remembered now, because the next popup will stand over this spot and the later tap is meant
    // to hit whatever lies there.
    const Vector2 place = PlaceOf(Find("Goods/Buy"));
    Tap("Goods/Buy");
    Wait(1);
    TapAt(place);  // once more, and calmly
    Wait(1);
    EXPECT_TRUE(Sees("NotEnoughBucks/Window"));
    EXPECT_EQ(Balances(), std::pair(45000, 20));
    EXPECT_EQ(server->Count("PurchaseItem"), 0);
}

TEST_F(Shop, AFailedPurchaseEndsTheThrobber) {
    StartWith(5000, 0);
    server->Fail("PurchaseItem", Fault::LostBefore, TestServer::always);
    Tap("Bar/Bucks");
    Tap("HCPack_1/Card");
    Tap("Goods/Buy");
    // Shows that the request is under way; otherwise the wait below would end at once and prove
    // nothing.
    EXPECT_TRUE(GlobalLoadingThrobber::IsShown());
    WaitForAnswer();
    EXPECT_EQ(Balances(), std::pair(5000, 0));
    TakeErrors();
}

TEST_F(Shop, WhatIsMissingIsOfferedAsAPackOfBucks) {
    StartWith(3000, 30);
    // With 30 bucks, a price of 100 lacks 70 and gets the pack of 80, and a price of 40 lacks
    // exactly 10. For 9999 not even the pack of 500 is enough, yet it is still offered.
    for (auto [price, pack] :
         {std::pair{100, "<sprite=1>80"}, {40, "<sprite=1>10"}, {9999, "<sprite=1>500"}}) {
        ScreenRequests::onOpenNotEnoughBucks(price);
        Wait(0.5);
        EXPECT_EQ(TextOf("Goods/Amount"), pack) << price;
        Tap("NotEnoughBucks/Window/Close");
        Wait(0.5);
    }

    ScreenRequests::onOpenNotEnoughBucks(60);
    Tap("Goods/Buy");
    WaitForAnswer();
    // 30 were missing, and the pack brings just that: 60 bucks, paid with 2,850 of the 3,000
    // coins.
    EXPECT_EQ(Balances(), std::pair(150, 60));
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());

    // The next pack is too dear itself, and no other would help.
    ScreenRequests::onOpenNotEnoughBucks(70);
    // 10 are missing, but 150 coins do not pay for that pack, so the popup closes with a message.
    Tap("Goods/Buy");
    WaitFor("You can't afford this yet.");
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_EQ(Balances(), std::pair(150, 60));
}

TEST_F(Shop, NoticesAndPopupsOverAllScenesAreDrawnByTheirOwnCamera) {
    auto drawn = [] {
        Wait(0.5);
        Batch batch;
        DrawOrder::Update();
        // Only the view of CommonCamera is begun, so what other cameras would show does not enter
        // the count.
        for (Camera* camera : Camera::All())
            if (camera->object->name == "CommonCamera") batch.Begin(camera->GetView());
        DrawOrder::Draw(batch);
        return batch.Vertices().size();
    };
    StartInMenu();
    size_t atRest = drawn();
    ShowNotice("FT_SOMETHINGWENTWRONG");
    EXPECT_GT(drawn(), atRest);
    // Gives the notice time to go, so that the popup has to account for the next increase.
    Wait(2);
    ScreenRequests::onOpenNotEnoughBucks(100);
    EXPECT_GT(drawn(), atRest);
}

TEST_F(Shop, AChestShowsItsContentsFirst) {
    StartWith(0, 5000);
    Tap("PageBar/Shop");
    Tap("Chest_Gold/Card");
    WaitFor("Chest Info Popup");
    UIPopupGroup::CloseAll();

    const Lootbox& box = *Resources::FindAsset<InitData>("InitData")->GetLootbox("Chest_Gold", 1);
    // Calls the button's handler directly, past the info popup that a tap on the card opens.
    Scenes::FindFirst<UIShopMenu>()->OnShopChestsButtonClick(UIShopSingleChestElementDM(box));
    WaitForAnswer();
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen(TypeOf<UIOpenChestPopupDM>()));
    // He began without coins, so these came out of the chest.
    EXPECT_GT(Balances().first, 0);
}

TEST_F(Shop, TheOfferHasARowFromItsFirstShowingUntilItIsBought) {
    StartWith(0, 50);
    Tap("PageBar/Shop");
    Wait(0.5);
    EXPECT_FALSE(Sees("Special offer"));
    // The height of the chest serves as a ruler: the offer's row moves it, and it returns when the
    // row is gone.
    float chestsAt = PlaceOf(Find("Chest_Gold")).y;

    UISpecialOfferPopup::Offer(Starter());
    WaitFor("x1,500");
    Tap("SpecialOffer/Window/Close");
    EXPECT_TRUE(Sees("Special offer"));
    EXPECT_EQ(TextOf("Plate/Rewards"),
              "- 1,500x Gold Coins\n- 3x Champion Cards\n- 10x Balls\nAll in one pack!");
    EXPECT_NE(PlaceOf(Find("Chest_Gold")).y, chestsAt);

    LogListener log;
    // The row must outlast a reload, as the offer has not been bought yet.
    Reload();
    Tap("PageBar/Shop");
    Tap("Plate/Price");
    DoubleTap("SpecialOffer/Window/Content/Buy");
    WaitForAnswer();
    Wait(0.5);
    auto chest = std::dynamic_pointer_cast<UIOpenChestPopupDM>(UIPopupGroup::CurrentPopupDM());
    // The cast gives null if another kind of popup is on top; the checks below need both pointers.
    ASSERT_TRUE(chest && chest->Reward);
    EXPECT_FALSE(Sees("It's yours!")) << "over the chest";
    EXPECT_THAT(log.lines, testing::Contains("Success buy bundleItem with Bundle_StarterPack"));
    EXPECT_EQ(chest->Reward->SoftCurrency, 1500);
    EXPECT_EQ(Balances(), std::pair(1500, 10));
    auto* ball = dynamic_cast<BallItem*>(Catalogue().Find("Ball_Bubble"));
    EXPECT_EQ(ball->Count(), 10);
    EXPECT_EQ(ball->Tier(), 1) << "no other arena is open when the pack is offered";
    EXPECT_FALSE(Sees("Special offer"));
    EXPECT_EQ(PlaceOf(Find("Chest_Gold")).y, chestsAt);
}

TEST_F(Shop, TheStarterPackIsOfferedOnceAfterADuelThatWasNotGivenUp) {
    StartInMenu();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    struct Case {
        bool isFound, hasQuit;  // an opponent, and the player
        bool isOffered;
    } cases[] = {{true, true, false}, {false, false, false}, {true, false, true}, {true, false, false}};
    // Only the third case gets the offer: an opponent was found and the player did not quit. The
    // fourth repeats it and gets nothing, since the offer has been made by then.
    for (auto [isFound, hasQuit, isOffered] : cases) {
        ArenaSet& arenas = *Resources::FindAsset<ArenaSet>("ArenaSet");
        arenas.SelectArena(arenas.GetAffordableArena(0)->Id());
        GameStateManager::GoToState(GameStateType::GamePVP);
        auto hasBegun = [] {
            auto* duel = Scenes::FindFirst<GameplayControllerPVP>();
            return duel && duel->PvpGameInfo() && duel->PvpGameInfo() == duel->LastPVPGameInfo();
        };
        if (isFound) WaitUntil(hasBegun, "the duel", 30);
        Wait(1);
        if (PVPGameInfo* last = GameplayControllerPVP::LastPVPGameInfo()) last->PlayerQuit = hasQuit;
        GameStateManager::GoToState(GameStateType::MainMenu);
        WaitForMenu();
        EXPECT_EQ(UIPopupGroup::IsPopupOpen(TypeOf<UISpecialOfferPopupDM>()), isOffered);
        UIPopupGroup::CloseAll();
    }
}

TEST_F(Shop, AnOfferWithoutABundleDoesNotStartAndOneThatIsOverCloses) {
    StartInMenu();
    // The promotion is shared, so its real id is kept and put back below. With an id that leads to
    // no bundle, Offer opens nothing and leaves the promotion unstarted.
    std::string bundle = std::exchange(Starter()->BundleId, "Nothing");
    UISpecialOfferPopup::Offer(Starter());
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_FALSE(Starter()->IsRunning());

    Starter()->BundleId = bundle;
    UISpecialOfferPopup::Offer(Starter());
    Tap("SpecialOffer/Window/Close");
    // A negative length means that the promotion is over already, so no popup may be left open
    // after a second.
    Starter()->Length = -1;
    UISpecialOfferPopup::Offer(Starter());
    Wait(1);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_FALSE(Sees("SpecialOffer"));
}

TEST_F(Shop, AllThatIsSoldAndShownHasItsWordsInBothLanguages) {
    StartInMenu();
    const InitData& config = *Resources::FindAsset<InitData>("InitData");
    // English comes last and so stays set when the test ends.
    for (const char* language : {"pl", "en"}) {
        Ref<LocalizationService> texts = LocalizationService::Instance();
        texts->SetLanguage(language);
        for (const auto* packs : {&Catalogue().HardCurrencyPacks, &Catalogue().SoftCurrencyPacks})
            for (BundleItem* pack : *packs) texts->CheckText("GUI", PackNameKey(pack->ItemId()));
        for (const std::string& id : config.LootboxConfigs.LootboxesInShop)
            texts->CheckText("GUI", ChestNameKey(id));
        for (AvatarItem* avatar : Catalogue().Avatars) texts->CheckText("GUI", ArenaTitleKey(avatar->Tier()));
        for (const SingleRewardDescription& line :
             BundleItemExtension::GetSingleRewards(*BundleOf(*Starter()), Catalogue()))
            texts->CheckText("GUI", UISingleRewardPanel::KeyOf(line));
        // A brace left in the text would be a placeholder that got no value.
        for (const SkillDataPVP& skill : config.SkillsPVP.SkillsPVP)
            EXPECT_EQ(SkillText(skill.Description, skill, 0, 1).find('{'), std::string::npos) << skill.Id;
    }
}
}  // namespace
