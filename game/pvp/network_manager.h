#pragma once
#include <string>
#include "core/singleton.h"

class ArenaSet;
class UserProfile;

// Fetches the token for rooms and chat as soon as the player is known, so that no search has to wait for it.
class NetworkManager : public Singleton<NetworkManager> {
public:
    std::string CurrentGameRegion;

    void Start() override;
    class ArenaSet* ArenaSet() const {
        return _arenaSet;
    }

private:
    Ref<UserProfile> _userProfile;
    Ref<class ArenaSet> _arenaSet;

    void OnUserInitialized(UserProfile* profile);

    BOOST_DESCRIBE_CLASS(NetworkManager, (Singleton<NetworkManager>), (), (), (_userProfile, _arenaSet))
};
