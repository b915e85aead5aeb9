#pragma once
#include "protocol/functions/function.h"
#include "protocol/player/social.h"

// Friends and their challenges. Ids are those of accounts, and a refusal has the Status 1.
namespace cloud {

// The Status of an invitation, or of a yes to one, where one of the two has no room for another friend.
inline constexpr int ownFriendsAreFull = 2, othersFriendsAreFull = 3;

struct InviteFriend {
    static constexpr const char* name = "InviteFriend";
    ShortUserInfo CurrentUserInfo;
    ShortUserInfo FriendUserInfo;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(InviteFriend, (), (CurrentUserInfo, FriendUserInfo), (), ())
};

struct AcceptFriend {
    static constexpr const char* name = "AcceptFriend";
    std::string Id;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(AcceptFriend, (), (Id), (), ())
};

struct DeleteFriendInvitation {
    static constexpr const char* name = "DeleteFriendInvitation";
    std::string Id;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(DeleteFriendInvitation, (), (Id), (), ())
};

struct DeleteFriend {
    static constexpr const char* name = "DeleteFriend";
    std::string Id;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(DeleteFriend, (), (Id), (), ())
};

struct StartChallenge {
    static constexpr const char* name = "StartChallenge";
    std::string PlayerId;  // the challenged
    std::string ArenaId;
    std::string PlayerName;  // the challenger
    std::string Region;
    std::string Version;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(StartChallenge, (), (PlayerId, ArenaId, PlayerName, Region, Version), (), ())
};

struct DeleteChallenge {
    static constexpr const char* name = "DeleteChallenge";
    std::string PlayerId;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(DeleteChallenge, (), (PlayerId), (), ())
};

}  // namespace cloud
