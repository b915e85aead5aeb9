#pragma once
#include <string>
#include "base/date_time.h"

// A friend as the backend has last listed him.
struct FriendInfo {
    std::string PlayFabId;
    std::string Name, FirstName;  // written by another player
    std::string PersonId;         // of his picture; empty when he shows none
    std::string AvatarId;         // his face then
    bool Installed = true;
    bool NotFacebook = false;  // a friend made in the game, not on the social network
    int Level = 1, TotalWinnings = 0, RankingPoints = 0;
    DateTime LastLogin;  // UTC
};
