/*
 * Checks which popups the menu puts before a player who comes back from a duel or a mission, and
 * in what order: the rating, the login, the special offer. The tests start the game, play a match
 * and then read the top popup by its type name. A prompt that was seen is used up, one that lay
 * covered is not.
 */
#include "platform/stand_ins/person_network.h"
#include "screens/settings/rate_us_manager.h"
#include "tests/services/services_test.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
// What the menu opens for a player who comes back from a match.
class Homecoming : public ServicesTest {
protected:
    // Waits out the opening or closing move first, since the answer is whatever is on top at that
    // moment; no popup gives an empty name.
    static std::string Popup() {
        Wait(0.6);
        auto current = UIPopupGroup::CurrentPopupDM();
        return current ? std::string(NameOf(*TypeOfObject(*current))) : "";
    }
    static void AskForARatingAfterEveryWin() {
        StoreAddress() = "https://store.example";
        // A pause of -1 is over before it begins, and one point is enough, so a single win brings
        // the question.
        RateUsManager::PauseFor(-1);
        RateUsManager::Instance()->PVPWinPointsToTrigger = RateUsManager::Instance()->PVEPointsToTrigger = 1;
    }
};

TEST_F(Homecoming, AfterAWinThePromptsComeOneAfterTheOther) {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    StartInMenu();
    AskForARatingAfterEveryWin();
    PlayDuel(MatchResult::Win);
    ASSERT_EQ(Popup(), "UIRateUsPopupDM");
    Tap("Content/Later");
    ASSERT_EQ(Popup(), "UIFacebookLoginPopupDM");
    Tap("Connect Popup/Window/Close");
    ASSERT_EQ(Popup(), "UISpecialOfferPopupDM");
    Tap("SpecialOffer/Window/Close");
    EXPECT_EQ(Popup(), "");
    EXPECT_TRUE(CanTap("Duel!"));
}

TEST_F(Homecoming, APromptThatWasNeverSeenComesAgain) {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    StartInMenu();
    AskForARatingAfterEveryWin();
    // The prompts lie on top of each other and Escape closes the whole pile. Just the top one was
    // seen, so the first win shows the rating, the second the login and the third the offer.
    for (const char* prompt : {"UIRateUsPopupDM", "UIFacebookLoginPopupDM", "UISpecialOfferPopupDM"}) {
        PlayDuel(MatchResult::Win);
        EXPECT_EQ(Popup(), prompt);
        PressKey("Escape");  // it closes those beneath, too
        EXPECT_EQ(Popup(), "");
    }
}

TEST_F(Homecoming, ATapOnThePackThatIsJustComingUpIsNoLostPurchase) {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    StartInMenu();
    PlayDuel(MatchResult::Win);
    Tap("Connect Popup/Window/Close");
    constexpr const char* buy = "SpecialOffer/Window/Content/Buy";
    Wait(0.9);  // he was about to tap something below it
    // A tap by place and not by name hits the button while the window is still coming up. It must
    // neither buy nor close the pack; the second tap, once it stands, buys.
    TapAt(PlaceOf(Find(buy)));
    Wait(0.5);
    EXPECT_EQ(Popup(), "UISpecialOfferPopupDM");
    Tap(buy);
    EXPECT_EQ(Popup(), "UIOpenChestPopupDM");
}

TEST_F(Homecoming, AfterAMissionTheMapLiesUnderThePromptsAndEveryWayOutShowsThePages) {
    StartInMenu();
    struct Case {
        const char *tap, *page;
    } cases[] = {{"Bar/Return", "UIMainMenuDM"},
                 {nullptr, "UIMainMenuDM"},  // the back key
                 {"Bar/Coins", "UIShopMenuDM"}};
    for (auto [tap, page] : cases) {
        SCOPED_TRACE(tap ? tap : "Escape");
        AskForARatingAfterEveryWin();
        WinMission();
        ASSERT_EQ(Popup(), "UIRateUsPopupDM");
        Tap("Content/Later");
        // Compares pointers, which holds in the first round alone.
        if (tap == cases[0].tap) Tap("SpecialOffer/Window/Close");  // it is made once
        EXPECT_EQ(Popup(), "");
        EXPECT_TRUE(CanTap("Level 1/Button"));
        EXPECT_TRUE(Sees("Hud/Lives"));
        EXPECT_FALSE(Sees("Bar/Settings"));

        tap ? Tap(tap) : PressKey("Escape");
        Wait(1);
        EXPECT_EQ(NameOf(*UITivaneMenuGroup::Instance()->CurrentMenuType()), page);
        EXPECT_FALSE(Sees("Level 1/Button") || Sees("Hud/Lives") || Sees("Bar/Return"));
        EXPECT_TRUE(CanTap("Bar/Settings") && CanTap("Bar/Profile"));
        EXPECT_TRUE(CanTap("PageBar/Inventory"));
    }
}
}  // namespace
