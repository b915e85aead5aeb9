#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>
#include "base/describe.h"
#include "protocol/functions/function.h"
#include "protocol/player/items.h"

// What an account holds, and the little of it that its player writes himself.

// Which kinds of id are linked. Never the ids: the game keeps this in the clear.
struct LinkedIds {
    bool Device = false;
    bool SocialNetwork = false;
    bool GamesService = false;
    BOOST_DESCRIBE_CLASS(LinkedIds, (), (Device, SocialNetwork, GamesService), (), ())
};

struct CombinedInfo {
    std::string PlayFabId;
    LinkedIds Linked;
    std::string DisplayName;  // empty until one is chosen
    std::map<std::string, std::string> UserData;
    std::map<std::string, std::string> ReadOnlyData;
    std::vector<ItemInstance> Inventory;  // in the order in which they were first got
    std::map<std::string, int> Balances;  // by currency code
    std::map<std::string, int> Statistics;
    BOOST_DESCRIBE_CLASS(CombinedInfo, (),
                         (PlayFabId, Linked, DisplayName, UserData, ReadOnlyData, Inventory, Balances,
                          Statistics),
                         (), ())
};

// The keys of the user data, by name.
enum class PlayerSettingsType {
    PVPTutorialState,
    PVPBallHistory,
    FTUETutorialState,
    SelectedAvatar,
    NotifyAboutMyStatus,
    NotifyAboutFriendStatus,
    LastTimeOnlinePushMessagesSent,
    SelectedBall
};
BOOST_DESCRIBE_ENUM(PlayerSettingsType, PVPTutorialState, PVPBallHistory, FTUETutorialState, SelectedAvatar,
                    NotifyAboutMyStatus, NotifyAboutFriendStatus, LastTimeOnlinePushMessagesSent,
                    SelectedBall)

namespace direct {

struct GetCombinedInfo {
    static constexpr const char* name = "GetCombinedInfo";
    BOOST_DESCRIBE_CLASS(GetCombinedInfo, (), (), (), ())
    using Response = CombinedInfo;
};

struct UpdateUserData {
    static constexpr const char* name = "UpdateUserData";
    std::string Key;    // the name of a PlayerSettingsType
    std::string Value;  // at most 4 KB
    BOOST_DESCRIBE_CLASS(UpdateUserData, (), (Key, Value), (), ())
    using Response = cloud::EmptyResponse;
};

struct UpdateDisplayName {
    static constexpr const char* name = "UpdateDisplayName";
    std::string DisplayName;  // 3 to 16 characters, once trimmed
    BOOST_DESCRIBE_CLASS(UpdateDisplayName, (), (DisplayName), (), ())

    struct Response {
        std::string DisplayName;  // as it was stored
        BOOST_DESCRIBE_CLASS(Response, (), (DisplayName), (), ())
    };
};

}  // namespace direct
