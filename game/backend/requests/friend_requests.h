#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/friends.h"

using PlayFabInviteFriendRequest = HookedRequest<cloud::InviteFriend>;
using PlayFabAcceptFriendRequest = HookedRequest<cloud::AcceptFriend>;
using PlayFabDeleteFriendInvitationRequest = HookedRequest<cloud::DeleteFriendInvitation>;
using PlayFabDeleteFriendRequest = HookedRequest<cloud::DeleteFriend>;
using PlayFabDeleteChallengeRequest = HookedRequest<cloud::DeleteChallenge>;

// Fills in the region and the game's version itself.
class PlayFabChallengeRequest : public HookedRequest<cloud::StartChallenge> {
public:
    static inline bool WasAtLeastOneSent = false;
    static inline std::string currentRegion = "eu";  // of the rooms; set by whoever chooses it

    PlayFabChallengeRequest(std::string playerId, std::string playerName, std::string arenaId);
    ~PlayFabChallengeRequest() override;
};
