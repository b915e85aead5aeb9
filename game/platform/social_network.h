#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

// The social network with which a player may log in. Answers come on the main thread, in a later frame.
class SocialNetwork {
public:
    static inline std::shared_ptr<SocialNetwork> instance;  // none where the device has none

    struct LoginResult {
        std::string error;  // empty when all went well, or the player cancelled
        bool cancelled = false;
        std::string accessToken;
    };

    struct User {
        std::string name, firstName, email;
    };

    virtual ~SocialNetwork() = default;
    // `onGameShown` hears when a dialog of the network covers the game, and when it has gone.
    virtual void Init(std::function<void()> done, std::function<void(bool isShown)> onGameShown) = 0;
    virtual bool IsInitialized() const = 0;

    virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions,
                                          std::function<void(const LoginResult&)> answer) = 0;
    virtual void LogOut() = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual std::string AccessToken() const = 0;  // a secret

    virtual void LoadMe(std::function<void()> done) = 0;  // the record of who is logged in
    virtual User Me() const { return {}; }                // empty until it is loaded

    // Offers to post the link. The error is empty when all went well; a network without a feed never answers.
    virtual void FeedShare(const std::string& /*link*/, std::function<void(const std::string& error)>) {}
};
