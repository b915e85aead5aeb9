/*
 * Checks when the menu asks the player to connect, that connecting from there pays the promised
 * amount, and that achievements and the own avatar are shown rightly. The prompt depends on three
 * things that the tests set in turn: whether the last match was won, the time kept in Prefs until
 * which it rests, and whether the account is linked already. The achievements test relaunches to
 * see what was kept on the device.
 */
#include "base/date_conversions.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "profile/achievement_manager.h"
#include "profile/items/item_kinds.h"
#include "screens/common/start_popups.h"
#include "tests/persons/persons_test.h"

class ConnectPrompt : public PersonsTest {
protected:
    static constexpr const char* connect = "Connect Popup/Window/Content/Connect";

    bool IsShownAfter(bool win) {
        // Set before the reload, since the prompt is decided on the way back into the menu.
        UIFacebookLoginPopupDM::LastMatchWasWon = win;
        Reload();
        Wait(0.5);
        return Sees(connect);
    }
};

TEST_F(ConnectPrompt, ComesAfterAWinAndThenRestsForTwoDays) {
    StartInMenu();
    EXPECT_FALSE(IsShownAfter(false));
    UIFacebookLoginPopupDM::LastMatchWasWon = true;
    UIFacebookLoginPopup::OpenIfDue();
    UILostConnectionPopup::Open();  // he never gets to see the prompt
    Wait(1);
    UIPopupGroup::CloseAll();
    Wait(1);
    // The covered prompt hasn't used up its turn, so it is still due.
    ASSERT_TRUE(IsShownAfter(true));

    UILostConnectionPopup::Open();
    Wait(1);
    UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>());
    Tap("Connect Popup/Window/Close");
    Wait(1);
    EXPECT_EQ(std::ranges::count(Names(), "fb_pop_up"), 1) << "a covering is no new opening";
    int64_t now = ToTimestamp(DateTime::UtcNow());
    EXPECT_NEAR(double(std::stoll(Prefs::GetString(PrefsKeys::FBPopupShowTime)) - now), 48 * 3600e3, 60e3);
    EXPECT_FALSE(IsShownAfter(true));

    // The times are milliseconds: 1e10 is some 115 days, more than the two days that a closing can
    // set, so it counts as due like a past or unreadable one.
    const int64_t afterMonths = now + int64_t(1e10);  // the clock was ahead when he closed it
    for (const std::string& time :
         {std::to_string(now - 1), std::to_string(afterMonths), std::string("damaged")}) {
        Prefs::SetString(PrefsKeys::FBPopupShowTime, time);
        EXPECT_TRUE(IsShownAfter(true)) << time;
    }
    // One showing before the loop and three in it; the one that stayed covered isn't counted.
    EXPECT_EQ(Prefs::GetInt(PrefsKeys::FBPopupShowCount), 4);
}

TEST_F(ConnectPrompt, PaysWhatItPromisesAndNeverAsksAgain) {
    StartInMenu();
    ASSERT_TRUE(IsShownAfter(true));
    const int bucks = Bucks();
    const std::string promised = TextOf("Connect Popup/Window/Content/Amount");
    server->Delay("LinkSocialToken", 2);
    Tap(connect);
    JoinAs("Ada");
    Wait(1.5);
    EXPECT_FALSE(CanTap(connect)) << "while the link is under way";
    WaitForLink();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_EQ(promised, Concat("<sprite=1>", Bucks() - bucks));

    // Without the kept time only the link can hold the prompt back.
    Prefs::Delete(PrefsKeys::FBPopupShowTime);
    EXPECT_FALSE(IsShownAfter(true));
}

TEST_F(PersonsTest, AchievementsOutlastTheRunAndAreListed) {
    // The achievements outlive a single test, so earlier reports are wiped first.
    for (const auto& achievement : AchievementManager::Achievements()) achievement->reported = false;
    StartInMenu();
    games->answers.fail = true;
    AchievementManager::OnLevelGain(5);
    games->answers.fail = false;
    for (int twice = 0; twice < 2; ++twice) AchievementManager::OnWin("arena_1", 5);

    for (int run = 0; run < 2; ++run) {
        LaunchIn("data");
        WaitForMenu();
        TapInSettings("Achievements");
        WaitFor("3 of 20, kept on this device");
        auto isTicked = [](const char* task) {
            return Find(task)->Parent()->FindChild("Tick")->IsActiveSelf();
        };
        WaitFor("Win 5 duels");
        EXPECT_TRUE(isTicked("Win 5 duels"));
        EXPECT_FALSE(isTicked("Win 10 duels"));
        WaitUntil([] { return UserProfile::GooglePlayLinked; });
    }
    EXPECT_EQ(server->Count("LinkGamesService"), 1);
}

TEST_F(PersonsTest, TheOwnRowOfABoardShowsTheOwnAvatar) {
    StartInMenu();
    Tap("PageBar/Leaderboards");
    WaitFor("Plate/Face/Picture");
    EXPECT_EQ(Find("Plate/Face/Picture")->Get<Image>()->sprite->name,
              UserProfile::Current()->Inventory->GetCurrentlySelectedAvatar()->Icon()->name);
}
