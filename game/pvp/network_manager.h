#pragma once
#include <memory>
#include <string>
#include "core/singleton.h"

class ArenaSet;
class UserProfile;
class ZelmotChatFriendsClient;

// Fetches the token for rooms and chat as soon as the player is known, so that no search has to wait for it,
// and keeps him connected to the chat.
class NetworkManager : public Singleton<NetworkManager> {
public:
    std::string CurrentGameRegion;

    static ZelmotChatFriendsClient* FriendsClient();  // none without a manager

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnPause(bool isPaused) override;
    void OnDestroy() override { _friendsClient.reset(); }
    class ArenaSet* ArenaSet() const {
        return _arenaSet;
    }

private:
    Ref<UserProfile> _userProfile;
    Ref<class ArenaSet> _arenaSet;
    std::shared_ptr<ZelmotChatFriendsClient> _friendsClient;
    RoutineHandle _joining;

    void JoinChat();
    void JoinChatLater();
    Routine JoinChatAfterPause();

    BOOST_DESCRIBE_CLASS(NetworkManager, (Singleton<NetworkManager>), (), (), (_userProfile, _arenaSet))
};
