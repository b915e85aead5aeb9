/*
 * Follows two kinds of notice: reminders, which the game writes to a file when the player leaves
 * and clears when he returns, and pushes, which come from the server. The tests pause and resume
 * the app, move the clock and read the file, the banner, the events or the server's account.
 * Registering for pushes depends on the tutorial and on the switch in the settings, so some tests
 * set these by hand.
 */
#include "config/build_info.h"
#include "profile/tutorial_controller.h"
#include "protocol/functions/social.h"
#include "protocol/player/record_keys.h"
#include "screens/settings/settings_popup.h"
#include "services/notifications/notification_platforms.h"
#include "social/popup_queue.h"
#include "testing/chatter.h"
#include "tests/services/services_test.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr const char* tokenReport = "UpdateNotificationsData";

class Notifications : public ServicesTest {
protected:
    // The file holds due times in milliseconds since 1970. Dividing by 3.6e6 gives hours, and the
    // negative age of the epoch takes off the present: due at hour 1024 with now at 1000 gives 24.
    // Rounding hides the moments that pass in between. No file counts as no reminders.
    static std::vector<int> HoursOfReminders() {
        std::vector<Reminder> reminders;
        std::string path = App::DataFolder() + "/reminders.json";
        if (std::filesystem::exists(path)) FromJson(ReadFile(path), reminders);
        std::vector<int> hours;
        for (const Reminder& reminder : reminders)
            hours.push_back(
                int(std::lround((DateTime::UnixEpoch() - DateTime::UtcNow()).TotalSeconds() / 3600 +
                                double(reminder.dueAt) / 3.6e6)));
        return hours;
    }
    // A type has texts numbered from 0 to 3, and the banner may show any of them.
    static bool BannerTellsOf(const char* type) {
        WaitFor("Reminder/Text");
        for (int number = 0; number < 4; ++number)
            if (TextOf("Reminder/Text") ==
                LocalizationService::Instance()->Get(Concat("Notification.", type, number)))
                return true;
        return false;
    }
    static void FlipTheSwitch() {
        UIPopupGroup::Open(std::make_shared<UISettingsPopupDM>());
        Tap("Notifications/Switch");
        UIPopupGroup::CloseAll();
        Wait(0.5);
    }
};

TEST_F(Notifications, RemindersWaitOnlyWhileThePlayerIsAway) {
    Launch();
    Frames(2);
    App::SetFocused(false);
    EXPECT_THAT(HoursOfReminders(), IsEmpty()) << "nobody is logged in";
    App::SetFocused(true);
    WaitForMenu();

    App::SetPaused(true);
    // Pause and loss of focus both come here; the list must not be written double.
    App::SetFocused(false);
    EXPECT_THAT(HoursOfReminders(), ElementsAre(24, 72, 167, 335, 671));
    App::SetPaused(false);
    App::SetFocused(true);
    EXPECT_THAT(HoursOfReminders(), IsEmpty());
    Wait(1);
    EXPECT_FALSE(Sees("Reminder/Text"));

    FlipTheSwitch();
    App::SetPaused(true);
    EXPECT_THAT(HoursOfReminders(), IsEmpty());
    App::SetPaused(false);
}

TEST_F(Notifications, TheLastReminderOfMoreThanADayAgoShowsOnceAtHisReturn) {
    StartInMenu();
    // A reminder counts when it fell due more than a day before the return. After 47 hours the one
    // of hour 24 is 23 hours old, too fresh; after 73 it is 49 hours old and shows. After 97 the
    // one of hour 72 is 25 hours old and takes its place. A clock set back shows none.
    struct Case {
        double hours;
        const char* reminder;
    } cases[] = {{47, nullptr}, {-100, nullptr}, {73, "Daily"}, {97, "Retention"}};
    for (auto [hours, reminder] : cases) {
        SCOPED_TRACE(hours);
        App::SetPaused(true);
        MoveClock(hours);
        App::SetPaused(false);  // so long an absence reloads the game
        WaitForMenu();
        Wait(0.5);
        ASSERT_EQ(Sees("Reminder/Text"), reminder != nullptr);
        if (!reminder) continue;
        EXPECT_TRUE(BannerTellsOf(reminder));
        Tap("Reminder/Text");
        Wait(0.5);
        EXPECT_FALSE(Sees("Reminder/Text"));
    }

    Prefs::onLeaving.Add(&listener, [] { MoveClock(49); });  // after the game has quit
    Relaunch();
    // Taken off again, or the next leaving would move the clock once more. The 49 hours leave the
    // first reminder 25 hours old.
    Prefs::onLeaving.RemoveAll(&listener);
    EXPECT_TRUE(BannerTellsOf("Daily"));
    EXPECT_THAT(HoursOfReminders(), IsEmpty());
    Skip(7);
    EXPECT_FALSE(Sees("Reminder/Text"));
}

TEST_F(Notifications, TheGameRegistersOnceTheMenusTutorialIsOverAndTheSwitchIsOn) {
    Prefs::SetInt("NotificationsOnOff", 0);
    DateTime::SetClock(DateTime::UtcNow(), TimeSpan::Hours(5.5));
    StartInMenu();
    // False makes the tutorial count as unfinished, so turning the switch on is not enough to
    // register.
    TutorialController::isSkipped = false;
    FlipTheSwitch();
    EXPECT_EQ(server->Count(tokenReport), 0);
    TutorialController::CompleteTutorialStep(TutorialStep::MainMenuFTUEEnd);
    TutorialController::isSkipped = true;
    Wait(0.2);
    server->WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
        auto stored = account.Record<NotificationsData>(PlayerDataType::NotificationsData);
        EXPECT_NE(stored->PushToken, "");
        // 5.5 hours are 19800 seconds.
        EXPECT_EQ(stored->TimeZoneOffsetInSeconds, 19800);
    });
    // Walking through the pages must not register again; a reload does.
    for (const char* page : {"PageBar/Shop", "PageBar/Main"}) Tap(page), Wait(1);
    EXPECT_EQ(server->Count(tokenReport), 1);
    Reload();
    Wait(0.2);
    EXPECT_EQ(server->Count(tokenReport), 2);
}

TEST_F(Notifications, APushedChallengeReachesItsPopupAndGoesFirstAfterAnAbsence) {
    StartInMenu();
    // The same device id logs in to the game's own account, so the test can make the friendship
    // from outside.
    TestPlayer own(*server, UserProfile::Current()->DeviceId), bea(*server);
    Befriend(*server, own, bea);
    Reload();
    Wait(1);
    std::vector<bool> opened;
    BaseFirebaseNotificationPlatform::onChallengePushed.Add(
        &listener, [&](const ChallengePush&, bool wasOpened) { opened.push_back(wasOpened); });
    auto challenge = [&] {
        server->Skip(61);
        bea.Call(cloud::StartChallenge{
            .PlayerId = own.id, .ArenaId = "arena_1", .Version = BuildInfo::Instance()->ReleaseVersion});
    };

    App::SetPaused(true);
    challenge();
    App::SetPaused(false);
    WaitFor("ChallengePopup/Window/Close");
    EXPECT_EQ(PopUpQueue::Instance()->Current()->PlayerId, bea.id);
    challenge();
    Wait(0.2);
    // The first push came while the game was paused and counts as opened, the second while it was
    // running.
    EXPECT_THAT(opened, ElementsAre(true, false));
    EXPECT_EQ(Events("notification_received").at(1)["type"], "ChallengeReceived");

    // A number for an object, no notificationId, one of the wrong type, and a challenge without
    // its ArenaId: none of them may reach the listener.
    for (const char* data : {"7", R"({"FromId":"a","ArenaId":"arena_1"})", R"({"notificationId":{}})",
                             R"({"notificationId":"ChallengeReceived","FromId":"a"})"})
        BackendClient::onPush("Notification", data);
    NotificationManager::SetNotifications(false);
    challenge();
    Wait(0.2);
    EXPECT_EQ(opened.size(), 2u);
    TakeErrors();
}

TEST_F(Notifications, TheOtherPhoneAsksOnceTheTutorialIsOverAndNotTwiceInAQuarterOfAnHour) {
    StartInMenu();
    iOSNotificationPlatform platform(nullptr);
    struct Case {
        bool isTutorialOver;
        std::optional<int> lastCheck;  // minutes ago
        bool registers;
    } cases[] = {{false, {}, false}, {true, {}, true}, {true, 14, false}, {true, 16, true}};
    for (auto [isTutorialOver, lastCheck, registers] : cases) {
        TutorialController::isSkipped = isTutorialOver;
        // Set anew in every round, so no case depends on what the one before stored. The limit
        // lies between 14 and 16 minutes.
        Prefs::SetString(
            "NotificationsCheckTime",
            lastCheck ? DateTime::UtcNow().AddMinutes(-*lastCheck).Format("yyyy-MM-dd\\THH:mm:ss.fff\\Z")
                      : "");
        EXPECT_EQ(platform.RegisterForNotifications(), registers) << lastCheck.value_or(-1);
    }
}
}  // namespace
