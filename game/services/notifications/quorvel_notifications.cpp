/*
 * Fills the manager's list with five reminders when onSchedule is raised and a player is logged
 * in. OnSchedule empties the old list first, then ScheduleAll adds one reminder for each entry of
 * the table, timed from now and with a text drawn by chance. The manager hands the list over right
 * after the event, so the adding has to be done within the call.
 */
#include "services/notifications/quorvel_notifications.h"
#include "base/random.h"
#include "base/register.h"
#include "profile/user_profile.h"
#include "services/analytics/analytics_names.h"
#include "services/login/login_calls.h"
#include "services/notifications/notification_manager.h"
#include "ui/localization/localization_service.h"

namespace {
using enum QuorvelNotifications::NotificationType;

// Hours. The weeks are one short, so that a player with a fixed time of day is met.
constexpr std::pair<QuorvelNotifications::NotificationType, int> times[] = {
    {Daily, 24}, {Retention, 72}, {Lapser, 167}, {Reengage, 335}, {Longterm, 671}};
// Shared by all types: one with fewer texts would be asked for a key it lacks.
constexpr int textsOfEachType = 4;
constexpr const char* title = "Brickvolley";
}  // namespace

void QuorvelNotifications::Start() {
    NotificationManager::onSchedule.Add(this, &QuorvelNotifications::OnSchedule);
    PlayFabLoginCalls::OnFBLinkSuccess.Add(this, [] { LogInfo("TO DO Implement notifications"); });
}

void QuorvelNotifications::OnSchedule() {
    // New reminders get new ids, so the manager's test for duplicates would not stop the old five
    // from staying beside them.
    CancelAll();
    ScheduleAll();
}

void QuorvelNotifications::CancelAll() { NotificationManager::Instance()->CancelAll(); }

void QuorvelNotifications::ScheduleAll() {
    // By way of OnSchedule the list is already empty here, so a logged-out player is left without
    // reminders.
    if (!UserProfile::IsLoggedIn) return;
    for (auto [type, hours] : times)
        NotificationManager::Instance()->ScheduleNotification({.FireTime = DateTime::Now().AddHours(hours),
                                                               .Title = title,
                                                               .Subtitle = GetRandomNotification(type)});
}

std::string QuorvelNotifications::GetRandomNotification(NotificationType type) {
    return LocalizationService::Instance()->Get(
        Concat("Notification.", AnalyticsNames::Of(type), SharedRandom::Range(0, textsOfEachType)));
}

REGISTER(QuorvelNotifications);
