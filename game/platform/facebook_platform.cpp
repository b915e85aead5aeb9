/*
 * Connects the game to the social network through one behaviour that survives scene loads. Init
 * and LogIn start something on the network and then poll its state in a routine, instead of
 * relying on the network's own callbacks. After a login the local user loads his profile. Friends
 * take a longer way: the graph's ids go to the backend, which answers with player ids, and each of
 * those is added as a friend by a call of its own.
 */
#include "platform/facebook_platform.h"
#include "backend/backend_client.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "platform/social_network.h"
#include "protocol/functions/function.h"

// Brickvolley's own server has neither of these calls: it knows the network's friendships by itself.
namespace person_calls {
struct GetPlayFabIDsFromFacebookIDs {
    static constexpr const char* name = "GetPlayFabIDsFromFacebookIDs";
    std::vector<std::string> FacebookIDs;
    BOOST_DESCRIBE_CLASS(GetPlayFabIDsFromFacebookIDs, (), (FacebookIDs), (), ())

    struct Response {
        std::vector<std::string> PlayFabIds;
        BOOST_DESCRIBE_CLASS(Response, (), (PlayFabIds), (), ())
    };
};

struct AddFriend {
    static constexpr const char* name = "AddFriend";
    std::string FriendPlayFabId;
    BOOST_DESCRIBE_CLASS(AddFriend, (), (FriendPlayFabId), (), ())
    using Response = cloud::EmptyResponse;
};
}  // namespace person_calls

namespace {
constexpr float checkTime = 0.25f, loginTime = 60;  // seconds

// The graph wraps a list in a "data" member. The entries are read as FacebookFriend, of which
// LoadAchievements uses only the id.
struct GraphList {
    std::vector<FacebookFriend> data;
    BOOST_DESCRIBE_CLASS(GraphList, (), (data), (), ())
};

void AddFriends(const person_calls::GetPlayFabIDsFromFacebookIDs::Response& players) {
    LogInfo("You have ", players.PlayFabIds.size(), " friends on FB that plays this game");
    for (const std::string& id : players.PlayFabIds)
        BackendClient::Call(
            person_calls::AddFriend{id}, [](const auto&) { LogInfo("Added friend to frinedlist"); },
            PlayFabCalls::OnPlayFabCallbackError);
    LogError("show invite friends result");
}
}  // namespace

FacebookPlatform* FacebookPlatform::Instance() {
    if (!sInstance) InitializeInstance();
    return sInstance;
}

void FacebookPlatform::InitializeInstance() {
    if (sInstance) return LogWarning("PlayGamesPlatform already initialized. Ignoring this call.");
    sInstance = Object::Create("FacebookPlatform")->Add<FacebookPlatform>();
    sInstance->object->SurviveSceneLoads();
}

FacebookPlatform* FacebookPlatform::Init(Callback callback) {
    // Both callbacks are empty because WaitForNetwork watches IsInitialized itself. That also
    // covers a network that was ready before, or that another caller is already initialising.
    if (!SocialNetwork::instance->IsInitialized()) SocialNetwork::instance->Init([] {}, [](bool) {});
    Instance()->Init_Internal(std::move(callback));
    return Instance();
}

// Has no time limit: while the network isn't ready, the callback simply doesn't come, and when it
// comes it says true. A network that is ready already is answered without a wait.
Routine FacebookPlatform::WaitForNetwork(Callback callback) {
    while (!SocialNetwork::instance->IsInitialized()) co_await RealSeconds{checkTime};
    callback(true);
}

bool FacebookPlatform::IsAuthenticated() const {
    // A missing network counts as not logged in.
    return SocialNetwork::instance && SocialNetwork::instance->IsLoggedIn();
}

void FacebookPlatform::Authenticate(Callback callback) {
    LogInfo("LogInWithReadPermissions");
    StartRoutine(LogIn(std::move(callback)));
}

Routine FacebookPlatform::LogIn(Callback callback) {
    SocialNetwork::instance->LogInWithReadPermissions({"public_profile", "email", "user_friends"},
                                                      [](const SocialNetwork::LoginResult&) {});
    for (double start = Time::SinceStart(); !IsAuthenticated() && Time::SinceStart() - start <= loginTime;)
        co_await RealSeconds{checkTime};
    if (!IsAuthenticated()) {
        LogInfo("[FacebookPlayform] Login failed");
        co_return callback(false);
    }
    LogInfo("[FacebookPlatform] Login success");
    // Passes the callback on, so it comes only after the profile and the picture were answered.
    fbLocalUser->LoadMe(std::move(callback));
}

void FacebookPlatform::OnGetFriends(bool ok) {
    if (!ok) return;
    LogInfo("You have ", fbLocalUser->friends.size(), " friends on FB");
    person_calls::GetPlayFabIDsFromFacebookIDs call;
    for (const FacebookUserProfile& person : fbLocalUser->friends) call.FacebookIDs.push_back(person.id);
    // Without friends there is nothing to translate, and the backend isn't asked.
    if (!call.FacebookIDs.empty())
        BackendClient::Call(call, AddFriends, PlayFabCalls::OnPlayFabCallbackError);
}

void FacebookPlatform::RefreshUser() {
    Instance()->fbLocalUser->Authenticate([](bool) { LogInfo("FB user authenticated"); });
}

void FacebookPlatform::RefreshFriends() {
    InitializeInstance();
    sInstance->fbLocalUser->LoadFriends([](bool ok) { sInstance->OnGetFriends(ok); });
}

void FacebookPlatform::LoadAchievements(std::function<void()> onFailed) {
    SocialNetwork& network = *SocialNetwork::instance;
    network.Api("/" + network.AppId() + "/achievements",
                [onFailed](const SocialNetwork::GraphResult& result) {
                    GraphList list;
                    // An answer that can't be parsed counts as failed, like an error from the
                    // network. onFailed is called unchecked, so it must not be empty; success
                    // isn't reported to the caller.
                    if (!result.error.empty() || !FromJson(result.json, list)) return onFailed();
                    LogInfo("Achievements: ", list.data.size());
                    for (const auto& entry : list.data) LogInfo("Ach:", entry.id);
                });
}

FacebookPlatform* FacebookPlatform::Activate(Callback callback) {
    LogInfo("Activating FacebookPlatform...");
    return Init([callback](bool isReady) {
        isReady ? LogInfo("FacebookPlatform activated") : LogError("FacebookPlatform failed to init");
        callback(isReady);
    });
}
