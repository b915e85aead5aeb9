#pragma once
#include "platform/notifications/push_service.h"
#include "services/notifications/notification_manager.h"

struct ChallengePush;

// What the notification manager needs of a device.
class INotificationPlatform : public Referable, public IInitializable {
public:
    Event<const std::string&> onTokenAvailable;
    Event<> onRegistrationCompleted;

    virtual bool RegisterForNotifications() = 0;  // true: it is under way, and its end will be raised
    virtual void ScheduleLocalNotification(const NotificationManager::Notification& notification) = 0;
    virtual void CancelAll() = 0;
};

// The push messages of a platform.
class BaseFirebaseNotificationPlatform : public INotificationPlatform {
public:
    // With whether the player came back to it: it then goes before all that waits.
    static inline Event<const ChallengePush&, bool> onChallengePushed;

    explicit BaseFirebaseNotificationPlatform(PushService* pushes) : _pushes(pushes) {}

    bool IsAvailable() const { return _isAvailable; }
    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override;
    bool RegisterForNotifications() override;

    static void HandleNotificationReceived(const PushService::Data& data) { PassOn(data, false); }
    static void HandleNotificationOpened(const PushService::Data& data) { PassOn(data, true); }

private:
    Ref<PushService> _pushes;
    bool _isInit = false, _isAvailable = false, isRegistered = false;

    Routine Register();
    void OnTokenReceived(const std::string& token);
    void OnMessageReceived(const PushService::Data& data, bool cameWhileHidden);
    static void PassOn(PushService::Data data, bool wasOpened);
};

// Adds reminders, and notes their ids in the preferences.
class GCMNotificationPlatform : public BaseFirebaseNotificationPlatform {
public:
    using BaseFirebaseNotificationPlatform::BaseFirebaseNotificationPlatform;
    static constexpr std::string_view PrefsKey = "GCMNotifications";  // the ids of those that are scheduled

    void Init() override;
    void ScheduleLocalNotification(const NotificationManager::Notification& notification) override;
    void CancelAll() override;

private:
    std::vector<int> scheduledNotifications;
};

// The other phone's. It asks at most every quarter of an hour, and has no reminders.
class iOSNotificationPlatform : public BaseFirebaseNotificationPlatform {
public:
    using BaseFirebaseNotificationPlatform::BaseFirebaseNotificationPlatform;

    bool RegisterForNotifications() override;
    void ScheduleLocalNotification(const NotificationManager::Notification& notification) override;
    void CancelAll() override {}
};

// For a device without notifications.
class MockNotificationPlatform : public INotificationPlatform {
public:
    bool IsInit() const override { return true; }
    void Init() override {}
    void DeInit() override {}
    bool RegisterForNotifications() override { return false; }
    void ScheduleLocalNotification(const NotificationManager::Notification&) override {}
    void CancelAll() override {}
};
