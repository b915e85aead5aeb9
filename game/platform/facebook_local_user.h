#pragma once
#include <functional>
#include <string>
#include <vector>
#include "base/describe.h"
#include "core/events/init_event.h"

class FacebookPlatform;
class Texture;

// A user of the social network, as its graph tells him.
struct FacebookFriend {
    std::string id, name, first_name, last_name, link, gender, email, timezone, locale, verified,
        updated_time, username;
    int score = 0;
    std::string token_for_business;

    BOOST_DESCRIBE_CLASS(FacebookFriend, (),
                         (id, name, first_name, last_name, link, gender, email, timezone, locale,
                          updated_time, token_for_business),
                         (), ())
};

struct FacebookUserProfile {
    std::string id, userName;
    const Texture* image = nullptr;
    bool isFriend = false;
};

// Who is logged in to the social network. His names are empty until he is loaded.
class FacebookLocalUser : public Referable {
public:
    using Callback = std::function<void(bool success)>;

    InitEvent<> OnUserLoaded;  // the profile is there, the picture may still be on its way
    std::vector<FacebookUserProfile> friends;
    const Texture* Image = nullptr;

    explicit FacebookLocalUser(FacebookPlatform* platform) : _platform(platform) {}

    const std::string& id() const { return _me.id; }
    const std::string& userName() const { return _me.name; }
    const std::string& firstName() const { return _me.first_name; }
    const std::string& email() const { return _me.email; }
    const std::string& token_for_business() const { return _me.token_for_business; }
    bool authenticated() const;

    void Authenticate(Callback callback);
    void LoadMe(Callback callback);  // calls back when the picture has come, too
    void LoadFriends(Callback callback);
    // Spare from here on: no caller in the game yet.
    const Texture* ImageSmaller();  // none when the picture is small enough as it is
    void LoadInvitableFriends();

private:
    FacebookPlatform* _platform;  // its owner
    FacebookFriend _me;
    const Texture *_imageSmaller = nullptr, *_scaledImage = nullptr;  // the copy, and of what

    void OnProfile(const std::string& json, Callback callback);
};
