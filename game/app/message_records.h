#pragma once
#include "app/config_section.h"
#include <vector>

// A message that the backend or the device itself can send to a player who is away.
struct Notification {
    std::string Id;
    std::string Type;
    bool IsEnabled = false;
    bool Vibration = false;
    bool IsLocal = false;
    std::vector<std::string> Parameters;
    std::string LocKey;
    std::vector<std::string> ParamLocKeys;

    BOOST_DESCRIBE_CLASS(Notification, (),
                         (Id, Type, IsEnabled, Vibration, IsLocal, Parameters, LocKey, ParamLocKeys), (), ())
};

struct NotificationConfig : ConfigSection {
    std::vector<Notification> Notifications;

    BOOST_DESCRIBE_CLASS(NotificationConfig, (ConfigSection), (Notifications), (), ())
};

// A timed offer of one bundle.
struct BasePromotion {
    std::string Id;
    std::string TitleLocKey;
    std::string DescLocKey;
    std::string BundleId;
    std::string Version;
    std::string Type;
    int Discount = 0;
    int Length = 0; // minutes

    BOOST_DESCRIBE_CLASS(BasePromotion, (), (Id, TitleLocKey, DescLocKey, BundleId, Version, Type, Discount, Length),
                         (), ())
};
