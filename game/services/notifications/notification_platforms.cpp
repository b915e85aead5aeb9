/*
 * Handles push messages through Firebase, and schedules reminders on one of the two phones. Init
 * asks for the Firebase check and returns without its answer; Register runs as a routine on the
 * manager, waits for that answer, then hooks the push service's events and registers. A token goes
 * on to onTokenAvailable, while a message is filtered, logged and, if it is a challenge, raised
 * through onChallengePushed. The ids of scheduled reminders are held in memory and in the
 * preferences, where Init reads them back.
 */
#include "services/notifications/notification_platforms.h"
#include "base/json.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "platform/analytics_service.h"
#include "platform/notifications/reminders.h"
#include "profile/tutorial_controller.h"
#include "protocol/functions/social.h"
#include "services/analytics/analytics_manager.h"

namespace {
constexpr const char* tag = "[BaseFirebaseNotificationPlatform] ";
constexpr double checkPause = 15;  // minutes
}  // namespace

void BaseFirebaseNotificationPlatform::Init() {
    AnalyticsService::Instance().CheckDependencies([self = Ref(this)](const std::string& status) {
        // The answer may arrive after the platform is gone, so the callback holds a Ref and tests
        // it before use.
        if (!self) return;
        self->_isAvailable = status == AnalyticsService::available;
        // Set after a failure too, or Register would wait for ever.
        self->_isInit = true;
        if (self->_isAvailable) return LogInfo(tag, "Initialized!");
        LogError(tag, "Initialization failed. Could not resolve all Firebase dependencies: ", status);
    });
}

void BaseFirebaseNotificationPlatform::DeInit() {
    // Clearing the flag makes a second call do nothing, and lets a later Register hook the
    // handlers again.
    if (!std::exchange(isRegistered, false) || !_pushes) return;
    _pushes->onTokenReceived.RemoveAll(this);
    _pushes->onMessageReceived.RemoveAll(this);
}

bool BaseFirebaseNotificationPlatform::RegisterForNotifications() {
    LogInfo(tag, "Registering for notifications...");
    NotificationManager::Instance()->StartRoutine(Register());
    return true;
}

Routine BaseFirebaseNotificationPlatform::Register() {
    while (!_isInit) co_await NextFrame{};
    if (!_isAvailable) {
        LogError(tag, "Registration failed. Firebase is not available!");
    } else if (!std::exchange(isRegistered, true)) {
        LogInfo(tag, "Registering handlers...");
        // Both handlers are in place before the service registers, so a token that is delivered at
        // once finds its listener.
        _pushes->onTokenReceived.Add(this, &BaseFirebaseNotificationPlatform::OnTokenReceived);
        _pushes->onMessageReceived.Add(this, &BaseFirebaseNotificationPlatform::OnMessageReceived);
        _pushes->Register();
    }
    // Reached after a failure and after a repeated call as well, so whoever waits for the end
    // hears of it in those cases too.
    onRegistrationCompleted();
}

void BaseFirebaseNotificationPlatform::OnTokenReceived(const std::string& token) {
    LogInfo(tag, "Received a push token");
    onTokenAvailable(token);
}

void BaseFirebaseNotificationPlatform::OnMessageReceived(const PushService::Data& data,
                                                         bool cameWhileHidden) {
    auto kind = data.find("notificationId");
    if (kind == data.end() || !NotificationManager::Notifications()) return;
    LogInfo(tag, "Received notification of type: ", kind->second);
    AnalyticsManager::LogNotificationReceived(kind->second);
    // The default value of the field names the kind; messages of another kind are logged and go no
    // further.
    if (kind->second != ChallengePush{}.notificationId) return;
    cameWhileHidden ? HandleNotificationOpened(data) : HandleNotificationReceived(data);
}

// Taken by value because operator[] adds a missing key with an empty text. A challenge without
// sender or arena is then dropped, while a missing Version passes.
void BaseFirebaseNotificationPlatform::PassOn(PushService::Data data, bool wasOpened) {
    ChallengePush challenge{.FromId = data["FromId"], .ArenaId = data["ArenaId"], .Version = data["Version"]};
    if (!challenge.FromId.empty() && !challenge.ArenaId.empty()) onChallengePushed(challenge, wasOpened);
}

void GCMNotificationPlatform::Init() {
    BaseFirebaseNotificationPlatform::Init();
    // Returns when nothing is stored as well as when the list was read; only a failed read goes on
    // to the clearing, which removes what it may have left behind.
    if (!Prefs::Has(PrefsKey) || FromJson(Prefs::GetString(PrefsKey), scheduledNotifications)) return;
    LogError("[GCMNotificationPlatform] The stored ids of the reminders can't be read");
    scheduledNotifications.clear();
}

void GCMNotificationPlatform::ScheduleLocalNotification(
    const NotificationManager::Notification& notification) {
    // The reminder takes a delay, with fractions dropped: 24 hours set a moment ago come to 86399
    // seconds.
    const auto seconds = int64_t((notification.FireTime - DateTime::Now()).TotalSeconds());
    scheduledNotifications.push_back(Reminders::Schedule(seconds, notification.Title, notification.Subtitle));
    Prefs::SetString(PrefsKey, ToJson(scheduledNotifications));
}

void GCMNotificationPlatform::CancelAll() {
    for (int id : std::exchange(scheduledNotifications, {})) Reminders::Cancel(id);
    Reminders::CancelAll();  // also those of a run whose ids are not read yet
}

bool iOSNotificationPlatform::RegisterForNotifications() {
    if (!TutorialController::StepCompleted(TutorialStep::MainMenuFTUEEnd)) return false;
    const auto lastCheck = DateTime::Parse(Prefs::GetString(PrefsKeys::NotificationsCheckTime));
    // A check 15 minutes ago still holds the next one back, one 16 minutes ago does not. Without a
    // readable time there is no pause.
    if (lastCheck && (DateTime::UtcNow() - *lastCheck).TotalMinutes() <= checkPause) return false;
    // A missing value reads as -1, so registration needs a stored value above 0.
    if (Prefs::GetInt(PrefsKeys::NotificationsCheck, -1) > 0)
        BaseFirebaseNotificationPlatform::RegisterForNotifications();
    return true;
}

void iOSNotificationPlatform::ScheduleLocalNotification(
    const NotificationManager::Notification& notification) {
    LogInfo("Notification: ", notification.Title, " scheduled on ", notification.FireTime);
}
