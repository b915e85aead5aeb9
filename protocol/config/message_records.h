#pragma once
#include <boost/describe/enum.hpp>
#include <vector>
#include "base/date_time.h"
#include "protocol/config/config_section.h"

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
struct PromotionRecord {
    std::string Id;
    std::string TitleLocKey;
    std::string DescLocKey;
    std::string BundleId;
    std::string Version;
    std::string Type;
    int Discount = 0;
    int Length = 0;  // minutes

    BOOST_DESCRIBE_CLASS(PromotionRecord, (),
                         (Id, TitleLocKey, DescLocKey, BundleId, Version, Type, Discount, Length), (), ())
};

// What the makers want to tell everybody, for some time.
struct WelcomeMessage {
    enum class MessageType { Maintanance, Link, Message };
    BOOST_DESCRIBE_NESTED_ENUM(MessageType, Maintanance, Link, Message)

    DateTime start;
    DateTime end;
    std::string text;
    std::string title;
    std::vector<std::string> rotationTexts;  // shown in turn after the first time
    MessageType type = MessageType::Maintanance;
    std::string link;
    bool showOnce = false;
    int displayedCount = -1;  // in this run

    BOOST_DESCRIBE_CLASS(WelcomeMessage, (),
                         (start, end, text, title, rotationTexts, type, link, showOnce, displayedCount), (),
                         ())
};
