#pragma once
#include "engine/objects/behaviour.h"

class UserProfile;

// The reminders for a player who stays away: after a day, three days, and one, two and four weeks.
class QuorvelNotifications : public Behaviour {
public:
    enum class NotificationType { FREECoinsReady, Daily, Retention, Lapser, Reengage, Longterm };
    BOOST_DESCRIBE_NESTED_ENUM(NotificationType, FREECoinsReady, Daily, Retention, Lapser, Reengage, Longterm)

    void Start() override;
    void OnCurrentUserInitialized(UserProfile*) { OnSchedule(); }  // another player is to be reminded
    static void CancelAll();
    static void ScheduleAll();

private:
    void OnSchedule();
    static std::string GetRandomNotification(NotificationType type);

    BOOST_DESCRIBE_CLASS(QuorvelNotifications, (Behaviour), (), (), ())
};
