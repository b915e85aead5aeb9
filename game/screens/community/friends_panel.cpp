/*
 * Fills the two friend lists and keeps them filtered and sorted while the panel is in use. Open
 * resets the shown state first, then subscribes and starts a routine that waits for the friends to
 * load before the lists are filled. Later reloads, changes of the online count and searches reach
 * both lists through the handlers. The subscriptions last until DeInitialize, which Initialize
 * also runs first, so opening twice doesn't subscribe twice.
 */
#include "screens/community/friends_panel.h"
#include "base/register.h"
#include "core/debug_console.h"
#include "engine/ui/input_field.h"
#include "platform/social_network.h"
#include "profile/user_profile.h"
#include "screens/community/friend_recycled_list.h"
#include "screens/shop/shop_texts.h"
#include "services/login/login_calls.h"
#include "services/login/login_manager.h"
#include "social/friends_manager.h"

namespace {
constexpr const char* productName = "Brickvolley";

// An empty error covers both a sent and a cancelled request, so only a real failure puts a notice
// before the player.
void FBInviteCallback(const SocialNetwork::RequestResult& result) {
    if (result.error.empty()) return LogInfo(result.cancelled ? "Cancelled" : "Sent");
    LogError(result.error);
    ShowNotice("FT_SOMETHINGWENTWRONG");
}

void SendInvite() {
    if (!SocialNetwork::instance) return;
    SocialNetwork::instance->AppRequest(GuiText("FRIENDS_FB_INVITE_MESSAGE"),
                                        GuiText("FRIENDS_FB_INVITE_TITLE", productName), FBInviteCallback);
}
}  // namespace

void FriendsPanel::Open() {
    Set(_removeFriendsOn, false, "RemoveFriendsOn");
    Set(_isInitialized, false, "IsInitialized");
    _facebookList->Init();
    _otherList->Init();
    _searchField->SetText("");
    // Called directly, because the handler is not yet subscribed on a first opening. It clears the
    // stored filter and that of both lists.
    OnSearchEndEdit("");
    if (!FriendsManager::Instance()) return;  // the scene is shown by itself
    FriendsManager::Instance()->RecomputeOnlineFriends();
    Initialize();
    // This has to follow Initialize, which goes through DeInitialize and so stops the routines of
    // this panel.
    StartRoutine(ShowWhenLoaded());
}

void FriendsPanel::Initialize() {
    DeInitialize();
    FriendsManager& friends = *FriendsManager::Instance();
    friends.onOnlineCountChange.Add(this, &FriendsPanel::OnOnlineCountChange);
    friends.onReloadStartOtherFriends.Add(this, &FriendsPanel::OnStartReloadingOtherFriends);
    friends.onReloadEndOtherFriends.Add(this, &FriendsPanel::OnReloadOtherFriends);
    _searchField->onEndEdit.Add(this, &FriendsPanel::OnSearchEndEdit);  // a binder would drop the empty text
    // The flag lives in the profile and not in a field here, so no Set announces its change.
    PlayFabLoginCalls::OnFBLinkSuccess.Add(this, [this] { NotifyProperty("IsConnectedToFb", true); });
    DebugConsole::RegisterCommand("Sendinviteto0", &FriendsPanel::SendInviteToZero);
}

std::string FriendsPanel::SendInviteToZero(const DebugConsole::Arguments&) {
    SendInvite();
    return "sent";
}

void FriendsPanel::DeInitialize() {
    StopRoutines();
    PlayFabLoginCalls::OnFBLinkSuccess.RemoveAll(this);
    // The login event and the field are detached before the check below, so that they are let go
    // even when the manager is already gone.
    if (_searchField) _searchField->onEndEdit.RemoveAll(this);
    FriendsManager* friends = FriendsManager::Instance();
    if (!friends) return;
    friends->onOnlineCountChange.RemoveAll(this);
    friends->onReloadStartOtherFriends.RemoveAll(this);
    friends->onReloadEndOtherFriends.RemoveAll(this);
}

Routine FriendsPanel::ShowWhenLoaded() {
    // Both sets must be there, since the reload reads the two together. If they are loaded
    // already, no frame is waited.
    Ref<FriendsManager> friends = FriendsManager::Instance();
    while (!friends->FriendsInitialized() || !friends->InvitableFriendsInitialized()) co_await NextFrame{};
    OnReloadOtherFriends();
    // Raised after the lists are filled, so whoever reacts to it finds them complete.
    Set(_isInitialized, true, "IsInitialized");
}

void FriendsPanel::OnReloadOtherFriends() {
    FriendsManager& friends = *FriendsManager::Instance();
    _facebookList->ReloadAllFriends(friends.FbFriendItems, friends.InvitableFriendItems);
    _otherList->ReloadAllFriends(friends.OtherFriendItems, friends.GetInvitableOtherFriends());
    Set(_isReloadingOtherFriends, false, "IsReloadingOtherFriends");
}

// The count itself is not needed: friends only change places, and the lists aren't rebuilt.
void FriendsPanel::OnOnlineCountChange(int) {
    _facebookList->UpdateOnlineSorting();
    _otherList->UpdateOnlineSorting();
}

void FriendsPanel::OnSearchEndEdit(const std::string& value) {
    Set(_filterString, value, "FilterString");
    _facebookList->UpdateFilter(value);
    _otherList->UpdateFilter(value);
}

bool FriendsPanel::IsConnectedToFb() const { return UserProfile::FacebookLinked; }

void FriendsPanel::OnConnectToFbClick() {
    LoginManager::LinkAccountWithFacebook(AnalyticsSocialLoginPlace::FriendList);
}

void FriendsPanel::OnInviteAllButtonClick() {
    LogInfo("Sending invite");
    SendInvite();
}

REGISTER(FriendsPanel);
