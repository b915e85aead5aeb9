/*
 * Checks when the game asks for a rating: enough points from wins, ten minutes gone by, a store
 * address, the tutorial over, and a fitting moment such as the way back to the menu or the closing
 * of a chest. Some tests play for these, others lift the pause and raise the closing event
 * themselves. An answer of later puts the question off, and a visit to the store ends it.
 */
#include "profile/tutorial_controller.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/inventory/upgrade_avatar_popup.h"
#include "screens/settings/rate_us_manager.h"
#include "screens/settings/rate_us_popup.h"
#include "screens/settings/settings_popup.h"
#include "tests/services/services_test.h"

namespace {
class RateUs : public ServicesTest {
protected:
    void SetUp() override {
        ServicesTest::SetUp();
        StoreAddress() = "https://store.example";
    }
    static bool Asks() {
        Wait(0.6);
        return UIPopupGroup::IsPopupOpen(TypeOf<UIRateUsPopupDM>());
    }
    // Clears what is open, since a popup would cover the way back, and goes into the arenas first
    // if there is nothing to return from.
    static bool AsksOnTheWayBack() {
        UIPopupGroup::CloseAll();
        Wait(0.6);
        if (!CanTap("Bar/Return")) OpenArenas();
        Tap("Bar/Return");
        return Asks();
    }
};

TEST_F(RateUs, ThreeWinsAskAfterTenMinutesUntilHeHasBeenToTheStore) {
    StartInMenu();
    // 0.17 hours are 10.2 minutes, just over the ten. Two wins and a defeat are not enough; the
    // third win is.
    MoveClock(0.17);
    for (MatchResult result : {MatchResult::Win, MatchResult::Lose, MatchResult::Win}) {
        PlayDuel(result);
        EXPECT_FALSE(AsksOnTheWayBack());
    }
    PlayDuel(MatchResult::Win);
    EXPECT_TRUE(Asks());
    // Takes six minutes off, so the ten are not over and even three wins bring no question.
    // Closing the popup without an answer did not use it up: it comes again once the time is
    // restored.
    MoveClock(-0.1);
    EXPECT_FALSE(AsksOnTheWayBack());
    MoveClock(0.1);
    ASSERT_TRUE(AsksOnTheWayBack());
    Tap("Content/Later");
    EXPECT_THAT(Events("rate_us_later").at(0)["instance_id"].as_string().c_str(), HasSubstr("RateUsPopUp_"));
    EXPECT_FALSE(AsksOnTheWayBack());
    MoveClock(71);
    ASSERT_TRUE(AsksOnTheWayBack());
    Tap("Content/Yes");
    EXPECT_FALSE(AsksOnTheWayBack());
}

TEST_F(RateUs, WonMissionsCountButNobodyIsAskedBeforeTheLastLesson) {
    StartInMenu();
    RateUsManager::PauseFor(-1);
    RateUsManager::Instance()->PVEPointsToTrigger = 1;
    EXPECT_FALSE(AsksOnTheWayBack());
    WinMission();
    EXPECT_TRUE(Asks());
    TutorialController::isSkipped = false;
    // With isSkipped off the steps count one by one, and the last of the three opens the way.
    for (auto [done, mayAsk] : {std::pair(TutorialStep::win_screen, false),
                                {TutorialStep::tutorial_end, false},
                                {TutorialStep::MainMenuFTUEEnd, true}}) {
        TutorialController::CompleteTutorialStep(done);
        EXPECT_EQ(RateUsManager::Instance()->CanShowPopup(), mayAsk) << TutorialController::NameOf(done);
    }
}

TEST_F(RateUs, AChestAsksWhenItClosesAndNotWhenItIsCoveredAndNeverTwice) {
    StartInMenu();
    RateUsManager::PauseFor(-1);
    Tap("Free Chest");
    WaitFor("Tap to open!");
    // Opening or closing something above the chest is not the moment; the chest's own closing is.
    UIPopupGroup::Open(std::make_shared<UISettingsPopupDM>());
    EXPECT_FALSE(Asks());
    UIPopupGroup::Close(TypeOf<UISettingsPopupDM>());
    EXPECT_FALSE(Asks());
    UIPopupGroup::Close(TypeOf<UIOpenChestPopupDM>());
    ASSERT_TRUE(Asks());

    // Asked for twice more, once from beneath another popup; after one No nothing is left, so the
    // question was never stacked.
    RateUsManager::Instance()->ShowPopup();
    UIPopupGroup::Open(std::make_shared<UISettingsPopupDM>());
    Wait(0.6);
    RateUsManager::Instance()->ShowPopup();
    Tap("Window/Close");
    Tap("Content/No");
    Wait(0.6);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}

TEST_F(RateUs, TheBackKeyPutsItOff) {
    StartInMenu();
    RateUsManager::PauseFor(-1);
    // The event is raised by hand, with no chest open. Escape then counts as an answer of later.
    UIPopupGroup::onPopupClosed(TypeOf<UIOpenChestPopupDM>());
    WaitFor("Content/No");
    Wait(0.6);
    PressKey("Escape");
    WaitUntil([] { return !UIPopupGroup::IsPopupOpen(); });
    EXPECT_FALSE(RateUsManager::Instance()->CanShowPopup());
}

TEST_F(RateUs, NobodyIsAskedForWhatHasNoAddressYet) {
    StartInMenu();
    RateUsManager::PauseFor(-1);
    for (const char* address : {"", "https://store.example"}) {
        StoreAddress() = address;
        UIPopupGroup::onPopupClosed(TypeOf<UIOpenChestPopupDM>());
        EXPECT_EQ(Asks(), *address != 0);
        if (!*address) RateUsManager::OpenStore();  // by the settings, which only tell so
    }
}

TEST_F(RateUs, TheUpgradePopupAsksOnlyAfterAnUpgrade) {
    StartInMenu();
    RateUsManager::PauseFor(-1);
    UIPopupGroup::onPopupClosed(TypeOf<UIUpgradeAvatarPopupDM>());
    EXPECT_FALSE(Asks());
    // The event alone marks the upgrade; the next closing of the popup may then ask.
    AvatarItem::onAvatarUpgraded(Inventory().GetCurrentlySelectedAvatar().get(), 10);
    UIPopupGroup::onPopupClosed(TypeOf<UIUpgradeAvatarPopupDM>());
    EXPECT_TRUE(Asks());
}
}  // namespace
