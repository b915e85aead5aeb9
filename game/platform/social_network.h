#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Texture;

// The social network with which a player may log in. Answers come on the main thread, in a later frame.
class SocialNetwork {
public:
    static inline std::shared_ptr<SocialNetwork> instance;  // none where the device has none

    struct LoginResult {
        std::string error;  // empty when all went well, or the player cancelled
        bool cancelled = false;
        std::string accessToken;
    };
    struct RequestResult {
        std::string error;
        bool cancelled = false;
    };
    struct GraphResult {
        std::string error;
        std::string json = {};
        const Texture* texture = nullptr;  // when a picture was asked for
    };

    virtual ~SocialNetwork() = default;
    // `onGameShown` hears when a dialog of the network covers the game, and when it has gone.
    virtual void Init(std::function<void()> done, std::function<void(bool isShown)> onGameShown) = 0;
    virtual bool IsInitialized() const = 0;
    virtual std::string AppId() const { return {}; }

    virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions,
                                          std::function<void(const LoginResult&)> answer) = 0;
    virtual void LogOut() = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual std::string AccessToken() const = 0;          // a secret
    virtual std::string UserId() const = 0;               // of the token's owner
    virtual std::string KnownName() const { return {}; }  // as whom the player may continue when he logs in

    // Asks the graph: "/me?fields=name". A query may carry the access token, so never log one.
    virtual void Api(const std::string& query, std::function<void(const GraphResult&)> answer) = 0;

    // A network without requests, or without a feed, never answers these. The error is empty when all went
    // well.
    virtual void AppRequest(const std::string& /*message*/, const std::string& /*title*/,
                            std::function<void(const RequestResult&)>) {}
    virtual void FeedShare(const std::string& /*link*/, std::function<void(const std::string& error)>) {}
};
