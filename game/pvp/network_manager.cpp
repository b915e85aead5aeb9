/*
 * Signs the player in to the chat and stores the token for it in his profile, where the search for
 * a duel looks for it too. JoinChat runs once the profile is initialized, and uses the stored
 * token or requests one. A refused token and a failed request both lead to JoinChatLater, which
 * tries again after a pause.
 */
#include "pvp/network_manager.h"
#include "backend/backend_client.h"
#include "backend/offline_manager.h"
#include "backend/requests/friend_requests.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "profile/user_profile.h"
#include "protocol/functions/login.h"
#include "social/friends_client.h"

namespace {
constexpr float retryTime = 5;  // seconds until a token is asked for again
}

ZelmotChatFriendsClient* NetworkManager::FriendsClient() {
    return Instance() ? Instance()->_friendsClient.get() : nullptr;
}

void NetworkManager::Awake() {
    Singleton::Awake();
    if (Instance() != this) return;
    _friendsClient = std::make_shared<ZelmotChatFriendsClient>(this);
    _friendsClient->onTokenRefused.Add(this, [this] {
        // Without this the next JoinChat would find the refused token still stored and offer it
        // again.
        _userProfile->Token.clear();
        JoinChatLater();
    });
}

void NetworkManager::Start() {
    PlayFabChallengeRequest::currentRegion = CurrentGameRegion = "eu";
    _userProfile->onUserInitialized.Add(this, [this](UserProfile*) { JoinChat(); });
}

void NetworkManager::Update() { _friendsClient->Service(); }

void NetworkManager::OnPause(bool isPaused) { _friendsClient->OnPause(isPaused); }

void NetworkManager::JoinChat() {
    // Offline nothing is asked for, and no later attempt is planned either.
    if (OfflineManager::OfflineMode) return;
    if (!_userProfile->Token.empty()) return _friendsClient->Init(_userProfile);
    BackendClient::Call(
        direct::GetRoomToken{},
        [self = Ref(this)](const direct::GetRoomToken::Response& answer) {
            if (!self) return;
            self->_userProfile->Token = answer.Token;
            self->_friendsClient->Init(self->_userProfile);
        },
        [self = Ref(this)](const BackendError& error) {
            LogError("get token failed ", error.Message);
            if (self) self->JoinChatLater();
        });
}

// Each tap may bring another refusal.
void NetworkManager::JoinChatLater() {
    // While one pause is running, further refusals start no second one: three within it still lead
    // to a single attempt.
    if (!_joining) _joining = StartRoutine(JoinChatAfterPause());
}

Routine NetworkManager::JoinChatAfterPause() {
    co_await RealSeconds{retryTime};
    // JoinChat looks at the profile afresh, so a token stored there during the pause is used
    // without another request.
    JoinChat();
}

REGISTER(NetworkManager);
