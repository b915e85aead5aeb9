#include "pvp/network_manager.h"
#include "backend/backend_client.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "profile/user_profile.h"
#include "protocol/functions/login.h"

void NetworkManager::Start() {
    CurrentGameRegion = "eu";
    _userProfile->onUserInitialized.Add(this, &NetworkManager::OnUserInitialized);
}

void NetworkManager::OnUserInitialized(UserProfile* profile) {
    if (!profile->Token.empty()) return;
    BackendClient::Call(
        direct::GetRoomToken{},
        [profile = Ref(profile)](const direct::GetRoomToken::Response& answer) {
            if (profile) profile->Token = answer.Token;
        },
        [](const BackendError& error) { LogError("get token failed ", error.Message); });
}

REGISTER(NetworkManager);
