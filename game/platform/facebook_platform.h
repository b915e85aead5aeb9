#pragma once
#include "engine/objects/behaviour.h"
#include "platform/facebook_local_user.h"

// The game's end of the social network. It comes with its first use and outlives reloads. All that asks
// something needs a SocialNetwork::instance.
class FacebookPlatform : public Behaviour {
public:
    using Callback = FacebookLocalUser::Callback;

    const std::unique_ptr<FacebookLocalUser> fbLocalUser = std::make_unique<FacebookLocalUser>(this);

    static FacebookPlatform* Instance();
    static void InitializeInstance();
    static FacebookPlatform* Init(Callback callback);  // calls back once the network is ready

    void Init_Internal(Callback callback) { StartRoutine(WaitForNetwork(std::move(callback))); }
    void Authenticate(Callback callback);  // logs in, and loads the local user
    bool IsAuthenticated() const;
    // Spare from here on: no caller in the game yet.
    static void RefreshUser();
    static void RefreshFriends();                           // those who play become friends in the game
    void LoadAchievements(std::function<void()> onFailed);  // only logs them
    static FacebookPlatform* Activate(Callback callback);

private:
    static inline Ref<FacebookPlatform> sInstance;

    Routine WaitForNetwork(Callback callback);
    Routine LogIn(Callback callback);
    void OnGetFriends(bool ok);
};
