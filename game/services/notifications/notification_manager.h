#pragma once
#include <memory>
#include <vector>
#include "base/date_time.h"
#include "base/event.h"
#include "core/singleton.h"

class INotificationPlatform;

// Registers for push messages once the menu's tutorial is over. Hands its reminders to the platform when the
// player leaves, and takes them back when he returns.
class NotificationManager : public Singleton<NotificationManager>, public IInitializable {
public:
    struct Notification {
        static inline int IdCounter = 0;
        int Id = ++IdCounter;
        DateTime FireTime;  // local
        std::string Title, Subtitle;
    };

    static inline Event<> onSchedule;  // the last moment to add a reminder
    static inline Event<> onRegistrationCompleted;

    // The player's switch: while it is off there are neither reminders nor pushes.
    static bool Notifications();
    static void SetNotifications(bool areOn);

    void RegisterForNotifications();
    void ScheduleNotification(const Notification& notification);  // once
    void CancelAll();
    void SetLocalScheduled(bool areScheduled);

    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override;

    void Awake() override;
    void Start() override { CancelAll(); }
    void OnFocus(bool hasFocus) override { SetLocalScheduled(!hasFocus); }
    void OnPause(bool isPaused) override { SetLocalScheduled(isPaused); }
    void OnQuit() override { SetLocalScheduled(true); }
    void OnDestroy() override { DeInit(); }
    // Spare from here on: no caller in the game yet.
    void RemoveLocal(const Notification& notification);
    bool AreNotificationsEnabled() const { return true; }  // by the system; Notifications is his own switch
    bool LocalScheduled() const { return _localScheduled; }

private:
    std::shared_ptr<INotificationPlatform> _notificationPlatform;
    std::vector<Notification> _notifications;
    bool _localScheduled = false, _isInit = false;

    void OnTokenAvailable(const std::string& pushToken);

    BOOST_DESCRIBE_CLASS(NotificationManager, (Singleton<NotificationManager>), (), (), ())
};

std::string ToText(const NotificationManager::Notification& notification);  // for logs
