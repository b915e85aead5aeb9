/*
 * Keeps the list of reminders and ties the game's events to a notification platform. Menu changes,
 * the end of the tutorial and the player's switch lead to RegisterForNotifications; a token comes
 * back through OnTokenAvailable and goes on to the backend. Leaving the game hands the list over
 * through SetLocalScheduled, and returning cancels it on the platform. Awake creates the platform,
 * so it has to run before Init, CancelAll or a registration.
 */
#include "services/notifications/notification_manager.h"
#include <algorithm>
#include <cmath>
#include "backend/requests/startup_requests.h"
#include "base/register.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "profile/tutorial_controller.h"
#include "services/notifications/notification_platforms.h"
#include "ui/framework/ui_tivane_menu.h"

void NotificationManager::Awake() {
    Singleton::Awake();
    // A second instance stops here without a platform, a case that the null test in DeInit covers.
    if (Instance() != this) return;
    _notificationPlatform = std::make_shared<GCMNotificationPlatform>(Get<PushService>());
    _notificationPlatform->onTokenAvailable.Add(this, &NotificationManager::OnTokenAvailable);
    _notificationPlatform->onRegistrationCompleted.Add(this, [] { onRegistrationCompleted(); });
    UITivaneMenuGroup::onMenuChanged.Add(this, [this](const Type& page) {
        if (NameOf(page) == "UIMainMenuDM") RegisterForNotifications();
    });
    TutorialController::onTutorialStepCompleted.Add(this, [this](TutorialStep step, const auto&) {
        if (step == TutorialStep::MainMenuFTUEEnd) RegisterForNotifications();
    });
}

void NotificationManager::Init() {
    LogInfo("[Notification Manager] Started initialize ... ");
    _notificationPlatform->Init();
    // Says only that the platform was started; its Firebase check may still be running, and
    // Register waits for that.
    _isInit = true;
}

void NotificationManager::DeInit() {
    if (_notificationPlatform) _notificationPlatform->DeInit();
}

bool NotificationManager::Notifications() { return Prefs::GetInt(PrefsKeys::Notifications, 1) == 1; }

void NotificationManager::SetNotifications(bool areOn) {
    Prefs::SetInt(PrefsKeys::Notifications, areOn);
    if (Instance()) Instance()->RegisterForNotifications();  // the switch may have held it back
}

void NotificationManager::RegisterForNotifications() {
    if (!Notifications() || !TutorialController::StepCompleted(TutorialStep::MainMenuFTUEEnd)) return;
    // False means that nothing was started, so the completion is raised here and not by the
    // platform.
    if (!_notificationPlatform->RegisterForNotifications()) onRegistrationCompleted();
}

void NotificationManager::OnTokenAvailable(const std::string& pushToken) {
    Prefs::SetInt(PrefsKeys::NotificationsAccepted, 1);
    Prefs::Save();
    // Rounded, for the clock moves on between the two readings.
    const int offset = int(std::lround((DateTime::Now() - DateTime::UtcNow()).TotalSeconds()));
    // Two hours ahead of UTC gives 7200; a cast alone would turn a measured 7199.999 into 7199.
    std::make_shared<PlayFabNotificationsDataRequest>(pushToken, "English", offset)->Call();
}

void NotificationManager::ScheduleNotification(const Notification& notification) {
    // The id alone decides: one reminder passed in twice is kept once, two with equal texts are
    // both kept.
    if (!std::ranges::count(_notifications, notification.Id, &Notification::Id))
        _notifications.push_back(notification);
}

void NotificationManager::CancelAll() {
    _notificationPlatform->CancelAll();
    _notifications.clear();
    // Ids may start at 1 again only because the list has just been emptied.
    Notification::IdCounter = 0;
}

void NotificationManager::SetLocalScheduled(bool areScheduled) {
    // Focus, pause and quit can all report one departure; only a change of state gets past, so
    // nothing is handed over twice.
    if (std::exchange(_localScheduled, areScheduled) == areScheduled) return;
    if (!areScheduled) return _notificationPlatform->CancelAll();
    if (!Notifications()) return;
    // Listeners may rebuild the list during this event, so the loop has to follow it.
    onSchedule();
    for (const Notification& notification : _notifications)
        _notificationPlatform->ScheduleLocalNotification(notification);
}

void NotificationManager::RemoveLocal(const Notification& notification) {
    // The id is copied first, as the argument may refer to an element of this list, which the
    // erasing moves about.
    std::erase_if(_notifications, [id = notification.Id](const Notification& held) { return held.Id == id; });
}

std::string ToText(const NotificationManager::Notification& notification) {
    return Concat("(Noticiation): Title=\"", notification.Title, "\" Subtitle=\"", notification.Subtitle,
                  "\" FireTime=\"", notification.FireTime, "\"");
}

REGISTER(NotificationManager);
