#pragma once
#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

// A player as others see him in lists and logs.
struct ShortUserInfo {
    std::string Id;  // of the account
    std::string DisplayName;
    std::string AvatarId;
    int AvatarLevel = 0;
    std::string BallId;
    int Trophies = 0;
    std::string ABTestGroupName;
    bool IsVip = false;

    BOOST_DESCRIBE_CLASS(ShortUserInfo, (),
                         (Id, DisplayName, AvatarId, AvatarLevel, BallId, Trophies, ABTestGroupName, IsVip),
                         (), ())
};

// A challenge that waits for a friend who was away.
struct Challenge {
    int64_t Created = 0;  // Unix milliseconds
    std::string PlayerId;
    std::string ArenaId;

    BOOST_DESCRIBE_CLASS(Challenge, (), (Created, PlayerId, ArenaId), (), ())
};

// Where push messages reach the player, and how many he has had.
struct NotificationsData {
    std::string PushToken;
    std::string Language;
    int TimeZoneOffsetInSeconds = 0;
    std::string LastTime;
    int TotalToday = 0;
    int MinorToday = 0;

    BOOST_DESCRIBE_CLASS(NotificationsData, (),
                         (PushToken, Language, TimeZoneOffsetInSeconds, LastTime, TotalToday, MinorToday), (),
                         ())
};
