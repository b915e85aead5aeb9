/*
 * Plays the inventory pages through the real menu: avatars and balls are opened, upgraded,
 * selected and bought by tapping widgets found by path, and then the texts, the catalogue and the
 * server's call counts are compared. OpenWolvane and OpenMarble prepare the server's account,
 * reload the game and end with an info popup open, which is where many of the tests begin. Several
 * tests use slow or failing answers to see that a tap is neither paid twice nor misread.
 */
#include <gmock/gmock.h>
#include "config/init_data.h"
#include "engine/ui/text.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_settings.h"
#include "screens/inventory/avatar_info_popup.h"
#include "screens/inventory/avatar_parts.h"
#include "screens/inventory/avatars_tab.h"
#include "screens/inventory/balls_tab.h"
#include "tests/shop/shop_game.h"

namespace {
class Inventory : public ShopGame {
protected:
    static std::string Avatar(const std::string& id) { return "Avatar Panel(Clone) (" + id + ")/Card"; }
    static std::string Ball(const std::string& id) { return "Ball Panel(Clone) (" + id + ")/Card"; }
    // The live catalogue item, so a change made to it reaches the screens. The cast throws if the
    // item is no avatar.
    static AvatarItem& Wolvane() { return dynamic_cast<AvatarItem&>(*Catalogue().Find("wolvane")); }

    void OpenWolvane(int coins, int cards, int level = 0) {
        StartWith(coins, 0, [&](Account& account) {
            // The parameter is the total wanted, so only the difference to what the account
            // already has is added.
            account.AddItem("wolvane", cards - account.ItemCount("wolvane"));
            account.SetItemData("wolvane", ItemInstance::levelKey, std::to_string(level));
        });
        // Steps to count up, whatever the avatars are tuned to.
        const_cast<AvatarStat&>(Wolvane().Stat()).HPPerLevel = {20, 21, 23, 25, 27, 29, 31, 34, 37, 40};
        auto& skills = Resources::FindAsset<InitData>("InitData")->SkillsPVP.SkillsPVP;
        std::ranges::find(skills, Wolvane().SkillId(), &SkillDataPVP::Id)->Value1 = {7, 8, 9};
        Tap("PageBar/Inventory");
        Tap(Avatar("wolvane"));
        WaitFor("Upgrade Button");
    }

    void OpenMarble(int bucks) {
        StartWith(0, bucks, [](Account& account) { account.AddItem("Ball_Marble", 12); });
        UserProfile::Current()->Settings->AddToBallHistory("Ball_Marble", 0);
        Tap("PageBar/Inventory");
        Tap("Tabs/Balls");
        Tap(Ball("Ball_Marble"));
        WaitFor("Stage/Stock");
    }
};

// Of 9 cards the level already reached has used 2, so 7/4 is shown. The upgrade uses 4 more, and 3
// of the next 10 remain, which fills the bar to 0.3. Health goes from 21 to 23, coins from 1000 to
// 850. Levels are shown one higher than they are stored, so level 1 reads as 2.
TEST_F(Inventory, AnUpgradeIsPaidOnceAndCelebratedStepByStep) {
    OpenWolvane(1000, 9, 1);
    EXPECT_EQ(TextOf("Content/Cards"), "7/4");
    EXPECT_EQ(TextOf("Health/Line/Gain"), "+2");
    EXPECT_FALSE(Sees("Balls/Line/Gain"));
    EXPECT_EQ(TextOf("Upgrade Button"), "Upgrade\n 150<sprite=0>");

    DoubleTap("Upgrade Button");
    WaitFor("Level up!");
    std::string content = "Upgrade Avatar Popup/Window/Content/";
    // The celebration opens with the state before the upgrade and without the stats; the new level
    // and cards are expected only with the glow.
    EXPECT_EQ(TextOf(content + "Stage/Avatar/Level"), "2");
    EXPECT_EQ(TextOf(content + "Cards"), "7/4");
    EXPECT_FALSE(Sees(content + "Stats"));
    WaitFor("21<color=green>+2</color>");
    auto tells = [&](const char* gain) {
        return TextOf(content + "Stats/Skill/Description").find(gain) != std::string::npos;
    };
    EXPECT_TRUE(tells(" 8<color=green> +1</color> damage"));
    WaitFor("Stage/Glow");
    EXPECT_EQ(TextOf(content + "Stage/Avatar/Level"), "3");
    EXPECT_EQ(TextOf(content + "Cards"), "3/10");
    // The gain is counted into the value point by point: 21 +2, then 22 +1, then 23.
    WaitFor("22<color=green>+1</color>");
    WaitFor("23");
    EXPECT_FLOAT_EQ(Find(content + "Cards")->Get<CardProgressBar>()->Fill(), 0.3f);
    WaitUntil([&] { return tells(" 9 damage"); }, "the skill's gain to be counted in");

    Tap("Continue");
    // 3 of 10 cards are too few, so this tap ends in a message and sends nothing. The count of 1
    // below covers both this tap and the double tap before.
    Tap("Upgrade Button");
    WaitFor("You need more cards of this champion.");
    EXPECT_EQ(TextOf(Avatar("wolvane") + "/Cards"), "3/10");
    EXPECT_EQ(server->Count("UpgradeAvatar"), 1);
    EXPECT_EQ(Balances().first, 850);
}

TEST_F(Inventory, AnUpgradeWithoutCoinsOrWithoutTheServersWordChangesNothing) {
    // One coin short of the price, so the client refuses by itself and does not ask the server.
    OpenWolvane(49, 2);
    Tap("Upgrade Button");
    WaitFor("You need more coins for this upgrade.");
    EXPECT_EQ(server->Count("UpgradeAvatar"), 0);

    // Raises only the client's wallet; the server still holds 49 and refuses the request that now
    // goes out.
    UserProfile::Current()->Inventory->SetSoftCurrency(50);  // the server knows better
    Wait(1);
    Tap("Upgrade Button");
    WaitFor("Something went wrong. Please try again.");
    WaitForAnswer();
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(Wolvane().Level, 0);
    EXPECT_TRUE(UIPopupGroup::IsPopupOpen(TypeOf<UIAvatarInfoPopupDM>()));
}

TEST_F(Inventory, TheLastUpgradeEndsAtMax) {
    // Ten health values cover levels 0 to 9, so level 8 has a single upgrade left.
    OpenWolvane(40000, 1586, 8);
    Tap("Upgrade Button");
    WaitFor("Stage/Glow");
    EXPECT_EQ(TextOf("Content/Cards"), "Max");
    Tap("Continue");
    Tap("Upgrade Button");
    WaitFor("This champion has reached the top level.");
    EXPECT_EQ(TextOf("Upgrade Button"), "Max");
    EXPECT_FALSE(Sees("Health/Line/Gain"));
    EXPECT_EQ(TextOf("Skill/Description").find("green"), std::string::npos);
}

TEST_F(Inventory, CardsNeverReadBelowZeroWhenTheDataAsksForMoreThanItDid) {
    // The first three upgrades take 2, 4 and 10 cards, so level 4 stands for at least 16, and 3
    // cards would leave a negative number. Text and bar stop at 0.
    OpenWolvane(1000, 3, 4);
    EXPECT_THAT(TextOf("Content/Cards"), testing::StartsWith("0/"));
    EXPECT_EQ(Find("Content/Cards")->Get<CardProgressBar>()->Fill(), 0);
}

TEST_F(Inventory, ASelectedAvatarSpeaksAndStaysSelected) {
    OpenWolvane(0, 1);
    Tap("Select Button");
    WaitFor("Avatar Info Popup/Window/Content/Speech");
    EXPECT_NE(TextOf("Content/Speech"), "");
    EXPECT_EQ(TextOf("Select Button"), "Selected");
    EXPECT_FALSE(Sees(Avatar("felisko") + "/Selected"));
    Wait(1);
    // After the reload the mark has to come from the stored choice, not from the screen that was
    // just tapped.
    Reload();
    Tap("PageBar/Inventory");
    WaitFor(Avatar("wolvane") + "/Selected");
}

TEST_F(Inventory, WhatIsLockedSaysWhy) {
    StartInMenu();
    Tap("PageBar/Inventory");
    Tap(Avatar("tumbrock"));
    WaitFor("Look for this champion in chests.");
    // With no arena reached the same avatar is locked for another reason, and the message changes
    // with it.
    UserProfile::Current()->Data->ArenasProgress.clear();
    Tap(Avatar("tumbrock"));
    WaitFor("This champion waits for you in arena 1.");
    Tap("Tabs/Balls");
    Tap(Ball("Ball_Bubble"));
    WaitFor("Look for this ball in chests. You may need a higher arena first.");
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());

    Tap("PageBar/Main");
    Wait(0.5);
    Tap("PageBar/Inventory");
    WaitFor(Avatar("tumbrock"));  // it opens with its first tab
}

TEST_F(Inventory, ANewItemIsMarkedUpToThePageBarUntilItIsTapped) {
    StartInMenu();
    Tap("PageBar/Inventory");
    Wait(0.5);
    ItemInstance bubbles;
    bubbles.ItemId = "Ball_Bubble";
    bubbles.RemainingUses = 5;
    // The only new item here, so tapping its tile clears the marks on tile, tab and page bar
    // together.
    UserProfile::Current()->Inventory->AddChestRewardItems({bubbles});
    EXPECT_TRUE(Sees("Tabs/Balls/Badge"));
    EXPECT_FALSE(Sees("Tabs/Avatars/Badge"));
    EXPECT_TRUE(Sees("PageBar/Inventory/Badge"));

    Tap("Tabs/Balls");
    EXPECT_TRUE(Sees(Ball("Ball_Bubble") + "/New"));
    Tap(Ball("Ball_Bubble"));
    EXPECT_FALSE(Sees(Ball("Ball_Bubble") + "/New"));
    EXPECT_FALSE(Sees("Tabs/Balls/Badge"));
    EXPECT_FALSE(Sees("PageBar/Inventory/Badge"));
    EXPECT_EQ(TextOf("Ball Info Popup/Window/Content/Stage/Stock"), "Balls: 5")
        << "found, though never played";
}

TEST_F(Inventory, ATileIsDirtyFromAChangeOfItsItemUntilItIsDrawn) {
    StartInMenu();
    auto& tab = *Scenes::FindFirst<UIAvatarsInventoryPanel>();
    for (UIAvatarPanel* tile : Scenes::FindAll<UIAvatarPanel>()) {
        UIAvatarPanelDM& model = *tile->DataModel();
        EXPECT_EQ(model.RarityUpgradeCost().AmountToUpgrade,
                  tab.FindRarityUpgradeCost(tile->Avatar().Tier()).AmountToUpgrade);
        if (&tile->Avatar() != &Wolvane()) continue;
        Wolvane().SetCount(77);
        EXPECT_TRUE(model.IsDirty);
        tab.UpdateView();
        EXPECT_FALSE(model.IsDirty);
        // A disposed model no longer listens to its item, so the next change leaves it as it is.
        model.Dispose();
        Wolvane().SetCount(78);
        EXPECT_FALSE(model.IsDirty);
    }
}

TEST_F(Inventory, BallsThatGetNoAnswerAskForNoBucks) {
    OpenMarble(450);
    // 450 bucks are enough for the pack; what fails is the request, and this must not be taken for
    // a lack of bucks.
    server->Fail("BuyBalls", Fault::LostBefore, TestServer::always);
    Tap("Medium/Buy");
    WaitForAnswer();
    Wait(0.5);
    EXPECT_TRUE(Sees("LostConnectionPopup"));
    EXPECT_FALSE(Sees("NotEnoughBucks"));
    TakeErrors();
}

TEST_F(Inventory, AHostMaySellABallForCoinsOrNotAtAll) {
    StartWith(20, 1000, [](Account& account) { account.AddItem("Ball_Marble", 12); });
    UserProfile::Current()->Settings->AddToBallHistory("Ball_Marble", 0);
    BaseItem& marble = *Catalogue().Find("Ball_Marble");
    marble.AddPriceToItem({{"SC", 50}});
    Tap("PageBar/Inventory");
    Tap("Tabs/Balls");
    Tap(Ball("Ball_Marble"));
    WaitFor("Stage/Stock");
    // The small pack holds 10 balls, at 50 coins each.
    EXPECT_EQ(TextOf("Small/Buy"), "<sprite=0>500");
    Tap("Small/Buy");
    WaitFor("You can't afford this yet.");
    EXPECT_FALSE(Sees("NotEnoughBucks"));
    Tap("Ball Info Popup/Window/Close");

    marble.AddPriceToItem({{"NA", 0}});
    Tap(Ball("Ball_Marble"));
    WaitFor("Stage/Stock");
    EXPECT_FALSE(Sees("Small/Buy"));
}

TEST_F(Inventory, BallsAreBoughtInPacksAndTheStockFollows) {
    OpenMarble(100);
    EXPECT_EQ(TextOf("Stage/Stock"), "Balls: 12");
    EXPECT_EQ(TextOf("Large/Buy"), "<sprite=1>100");
    // Keeps the answer away long enough for the second tap to fall into the wait. One pack is
    // booked: 12 + 30 = 42 balls, 100 - 30 = 70 bucks.
    server->Delay("BuyBalls", 0.3);
    DoubleTap("Medium/Buy");
    WaitForAnswer();
    EXPECT_EQ(TextOf("Stage/Stock"), "Balls: 42");
    EXPECT_EQ(TextOf(Ball("Ball_Marble") + "/Stock"), "Balls: 42");
    EXPECT_EQ(Balances().second, 70);
    Tap("Small/Buy");  // this one is meant
    WaitForAnswer();
    EXPECT_EQ(Balances().second, 60);

    Tap("Large/Buy");
    WaitFor("Goods/Amount");
    // 60 bucks are left for a pack of 100, so 40 are missing and the pack of 80 is offered.
    EXPECT_EQ(TextOf("Goods/Amount"), "<sprite=1>80");
    Tap("NotEnoughBucks/Window/Close");
    Tap("Ball Info Popup/Window/Close");

    EXPECT_EQ(TextOf(Ball("Ball_White") + "/Stock"), "Unlimited");
    Tap(Ball("Ball_White"));
    WaitFor("Content/Rarity");
    EXPECT_FALSE(Sees("Small/Buy"));
    EXPECT_FALSE(Sees("Stage/Stock"));
}

TEST_F(Inventory, BallsAreNotBoughtTwiceByOneWhoTapsWhileTheServerIsAsked) {
    OpenMarble(450);
    server->Delay("BuyBalls", 0.6);
    WaitFor("Medium/Buy");
    Wait(1.2);
    // Kept as a point, since the throbber may lie over the button. The second tap comes after 0.5
    // seconds, before the answer at 0.6, and the third 0.3 seconds after the throbber has gone;
    // only the first may buy. A tap made more than a second later counts as a new wish.
    const Vector2 place = PlaceOf(Find("Medium/Buy"));
    TapAt(place);
    Wait(0.5);
    EXPECT_TRUE(GlobalLoadingThrobber::IsShown());
    TapAt(place);
    WaitForAnswer();
    Wait(0.3);
    TapAt(place);
    Wait(1);
    WaitForAnswer();
    EXPECT_EQ(server->Count("BuyBalls"), 1);
    Wait(1);
    TapAt(place);  // this one is meant
    WaitForAnswer();
    EXPECT_EQ(server->Count("BuyBalls"), 2);
}
}  // namespace
