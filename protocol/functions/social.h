#pragma once
#include <optional>
#include <vector>
#include "base/describe.h"
#include "protocol/functions/function.h"

// The social network's persons, the friend list, and what a friend's challenge pushes.

// A member of the social network. Both values are public.
struct LinkedPerson {
    std::string Id;  // 8 hexadecimal digits
    std::string Name;
    BOOST_DESCRIBE_CLASS(LinkedPerson, (), (Id, Name), (), ())
};

// A player as the lists show him.
struct PublicPlayer {
    std::string PlayFabId;
    std::string DisplayName;  // his guest name until he chooses one; empty when a person stands in for it
    std::optional<LinkedPerson> Person;
    std::string AvatarId = {};  // empty from an older server
    BOOST_DESCRIBE_CLASS(PublicPlayer, (), (PlayFabId, DisplayName, Person, AvatarId), (), ())
};

struct ListedFriend : PublicPlayer {
    int SoftCurrencyWon = 0;
    int RankingPoints = 0;
    std::optional<int> Last_Login;  // Unix minutes
    BOOST_DESCRIBE_CLASS(ListedFriend, (PublicPlayer), (SoftCurrencyWon, RankingPoints, Last_Login), (), ())
};

// Comes unasked over the backend's connection.
struct ChallengePush {
    static constexpr const char* name = "Notification";
    std::string notificationId = "ChallengeReceived";
    std::string FromId;
    std::string ArenaId;
    std::string Version;  // of the challenger's game
    BOOST_DESCRIBE_CLASS(ChallengePush, (), (notificationId, FromId, ArenaId, Version), (), ())
};

namespace direct {

// Replaces the person that the account made before, unless somebody has linked him. Error 1011 for an account
// that has one.
struct CreatePerson {
    static constexpr const char* name = "CreatePerson";
    std::string Name;  // 3 to 16 characters, once trimmed
    BOOST_DESCRIBE_CLASS(CreatePerson, (), (Name), (), ())

    struct Response {
        std::string Id;
        std::string Name;  // as it was stored
        std::string Key;   // a secret, told only here: the access token
        BOOST_DESCRIBE_CLASS(Response, (), (Id, Name, Key), (), ())
    };
};

// Two persons who have each entered the other's id are friends. The answer doesn't tell whether there is such
// a person. Refused for an account without a person, for what is no id, and beyond 500 ids.
struct EnterPersonId {
    static constexpr const char* name = "EnterPersonId";
    std::string PersonId;  // in either case
    BOOST_DESCRIBE_CLASS(EnterPersonId, (), (PersonId), (), ())
    using Response = cloud::EmptyResponse;
};

struct GetFriendsList {
    static constexpr const char* name = "GetFriendsList";
    bool IncludeSocialFriends = false;
    BOOST_DESCRIBE_CLASS(GetFriendsList, (), (IncludeSocialFriends), (), ())

    struct Response {
        std::vector<ListedFriend> Friends;
        BOOST_DESCRIBE_CLASS(Response, (), (Friends), (), ())
    };
};

// The caller's address as the server sees it: 127.0.0.1 on its own socket.
struct GetAddress {
    static constexpr const char* name = "GetAddress";
    BOOST_DESCRIBE_CLASS(GetAddress, (), (), (), ())

    struct Response {
        std::string Address;
        BOOST_DESCRIBE_CLASS(Response, (), (Address), (), ())
    };
};

}  // namespace direct
