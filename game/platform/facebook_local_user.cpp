/*
 * Loads the logged-in user from the social network's graph and keeps his profile and picture. Each
 * request goes through Ask, which adds the access token and drops answers that come after the user
 * is gone. LoadMe takes two steps: OnProfile stores the names and asks for the picture, and the
 * callback waits for that second answer. Logging in is left to the platform.
 */
#include "platform/facebook_local_user.h"
#include "base/json.h"
#include "core/extensions/texture_scale.h"
#include "engine/draw/texture.h"
#include "platform/facebook_platform.h"
#include "platform/social_network.h"

namespace {
constexpr int smallerSize = 128;  // pixels

using GraphResult = SocialNetwork::GraphResult;

void Ask(FacebookLocalUser* user, const std::string& query, std::function<void(const GraphResult&)> answer) {
    // The token is joined on with "&", so the query must already contain a "?".
    SocialNetwork::instance->Api(query + "&access_token=" + SocialNetwork::instance->AccessToken(),
                                 [user = Ref(user), answer](const GraphResult& result) {
                                     // The answers capture a bare this, so they may run only while
                                     // the user exists.
                                     if (user) answer(result);
                                 });
}
}  // namespace

bool FacebookLocalUser::authenticated() const { return _platform->IsAuthenticated(); }
void FacebookLocalUser::Authenticate(Callback callback) { _platform->Authenticate(std::move(callback)); }

void FacebookLocalUser::LoadMe(Callback callback) {
    Ask(this, "/me?fields=name,id,last_name,first_name,gender,email,timezone,locale,updated_time",
        [this, callback](const GraphResult& profile) { OnProfile(profile.json, callback); });
}

void FacebookLocalUser::OnProfile(const std::string& json, Callback callback) {
    // Emptied first, so that a field missing from this answer can't keep the value of an earlier
    // load.
    _me = {};
    FromJson(json, _me);
    if (_me.id.empty()) {
        _me.id = SocialNetwork::instance->UserId();
        LogError("no id in me callback using ", _me.id);
    }
    Ask(this, "/me/picture?type=square&width=200&height=200", [this, callback](const GraphResult& picture) {
        Image = picture.texture;
        if (callback) callback(true);
    });
    // When the game was reloaded while it logged in, the start before it has asked, too.
    if (!OnUserLoaded.IsInited()) OnUserLoaded.FireEvents();
}

void FacebookLocalUser::LoadFriends(Callback callback) {
    Ask(this, "/me/friends?fields=id,name,picture.width(100).height(100).type(square)",
        [this, callback](const GraphResult& result) {
            if (!result.error.empty()) {
                LogInfo("Getting friends Error: ", result.error);
                friends.clear();
            }
            callback(result.error.empty());
        });
}

void FacebookLocalUser::LoadInvitableFriends() {
    Ask(this, "/me/invitable_friends?limit=5000&fields=id,name,picture.width(60).height(60).type(normal)",
        [](const GraphResult& result) {
            if (result.error.empty()) LogInfo("Got some new friends:");
        });
}

const Texture* FacebookLocalUser::ImageSmaller() {
    // _scaledImage remembers which picture the last call looked at, so the scaling runs once for
    // each new Image. A picture of 200 by 200 is over 128 and gets a copy of 128 by 128; one of
    // 100 by 100 gives null, which is remembered as well.
    if (std::exchange(_scaledImage, Image) == Image) return _imageSmaller;
    bool isLarge = Image && std::max(Image->Width(), Image->Height()) > smallerSize;
    return _imageSmaller =
               isLarge ? TextureScale::ThreadedScale(Image, smallerSize, smallerSize, true) : nullptr;
}
