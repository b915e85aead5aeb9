/*
 * Builds the logged-in player's profile from one combined answer of the server and ties it to
 * testers, linked accounts and the one-time gift for linking. Initialize replaces the settings,
 * inventory, statistics and data as a whole, then opens the profile to Current() and tells its
 * listeners. The reward check claims at once when the social network is linked, and otherwise
 * waits for the link event.
 */
#include "profile/user_profile.h"
#include "backend/requests/shop_requests.h"
#include "backend/requests/startup_requests.h"
#include "backend/untold.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/sound/play_sound.h"
#include "core/sound/sound_manager.h"
#include "engine/scenes/resources.h"
#include "platform/facebook_platform.h"
#include "profile/items/base_item_set.h"
#include "profile/player_props.h"
#include "profile/unsent_settings.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "services/analytics/analytics_manager.h"
#include "services/login/device_id.h"
#include "services/login/login_calls.h"

UserProfile* UserProfile::Current() {
    return IsLoggedIn ? Resources::FindAsset<UserProfile>("UserProfile") : nullptr;
}

void UserProfile::Initialize(const CombinedInfo& payload) {
    DeviceId = GetDeviceId();
    PlayFabId = payload.PlayFabId;
    SetDisplayName(payload.DisplayName);
    auto settings = payload.UserData;
    // Works on a copy, as the payload is const. It must run before the settings object is built,
    // which takes the map over with the unsent changes already in it.
    UnsentSettings::MakeUp(settings);
    Settings = std::make_shared<UserProfileSettings>(std::move(settings));
    if (Inventory) Inventory->Dispose();
    Inventory =
        std::make_shared<UserProfileInventory>(payload.Inventory, payload.Balances, BaseItemSet, Settings);
    Statistics = std::make_shared<UserProfileStatistics>(payload.Statistics);
    Data = std::make_shared<UserProfileData>(payload.ReadOnlyData);

    // A tester the server already knows needs only the flag. One known only to analytics goes
    // through SetTester, which also reports him to the server.
    if (Data->IsTester)
        IsTester = true;
    else if (AnalyticsManager::IsTester)
        SetTester();
    FacebookLinked = payload.Linked.SocialNetwork;
    GameCenterLinked = false;  // the one games service counts as the other kind
    GooglePlayLinked = payload.Linked.GamesService;
    // Set before the event fires, so that listeners calling Current() get this profile and not
    // null.
    IsLoggedIn = true;
    onUserInitialized.FireEvents(this);

    if (FacebookLinked && payload.Linked.Device) PlayFabLoginCalls::CompleteLink();
}

// Leaves the inventory, settings, statistics and data in place; it is the cleared flag that makes
// Current() answer null.
void UserProfile::Clear() {
    Token.clear();
    IsLoggedIn = false;
    PlayFabId.clear();
}

std::string UserProfile::DisplayName() const {
    if (!_displayName.empty()) return _displayName;
    if (!FacebookLinked) return DefaultName();
    const std::string& fullName = FacebookPlatform::Instance()->fbLocalUser->userName();
    // Takes the part before the first space: "Ann Lee" becomes "Ann". Without a space, find gives
    // npos and substr returns the whole name.
    return fullName.substr(0, fullName.find(' '));
}

void UserProfile::SetDisplayName(const std::string& name) {
    _displayName = name;
    AnalyticsManager::LogUserProperty(AnalyticsUserProperty::UserName, name);
}

std::string UserProfile::GetDefaultName(std::string_view accountId) {
    // An id of "ABCDEF1234" gives "Guest_ABCDEF"; a shorter id is used whole, since substr stops
    // at its end.
    return Concat(GUEST_PREFIX, accountId.substr(0, COUNT_OF_CHARS_OF_ID_IN_NAME));
}

std::string UserProfile::GetDeviceId() { return ::DeviceId::Get(); }

ShortUserInfo UserProfile::ToShortUserInfo() const {
    ShortUserInfo info = PlayerProps(*this).GetShortUserInfo();
    info.IsVip = Data->IsVip;
    return info;
}

void UserProfile::SetTester() {
    // The exchange sets the flag and tells whether it was set before, so the request and the
    // analytics property go out once while the flag stays up.
    if (std::exchange(IsTester, true)) return;
    std::make_shared<PlayFabSetTesterRequest>()->Call();
    AnalyticsManager::LogUserProperty(AnalyticsUserProperty::IsTester, "True");
}

void UserProfile::CheckOneTimeRewards(const std::vector<ShortRewardInfo>& rewards) {
    if (FacebookLinked) return TryClaimOneTimeReward(OneTimeRewardIds::FbReward, rewards);
    // An asset outlives every reload, and so does its subscription.
    PlayFabLoginCalls::OnFBLinkSuccess.RemoveAll(this);
    PlayFabLoginCalls::OnFBLinkSuccess.Add(this, &UserProfile::OnSocialNetworkLinked);
}

void UserProfile::OnSocialNetworkLinked() {
    if (!IsLoggedIn) return;  // the start-up that is under way will check
    CheckOneTimeRewards(Resources::FindAsset<InitData>("InitData")->OneTimeRewards.OneTimeRewards);
}

void UserProfile::TryClaimOneTimeReward(const std::string& id, const std::vector<ShortRewardInfo>& rewards) {
    if (std::ranges::count(Data->OneTimeRewardsClaimed, id)) return LogInfo("FBReward Reward was granted");
    auto listed = std::ranges::find(rewards, id, &ShortRewardInfo::Id);
    if (listed == rewards.end()) LogError("No ", id, " reward to claim");
    // With no listed reward the claim is still sent, with a default one.
    ShortRewardInfo reward = listed == rewards.end() ? ShortRewardInfo() : *listed;
    // Copied out of the reward here because the request below moves it away.
    const Untold gift{"CONNECT_GIFT", "", {{reward.SC, reward.HC, {}}}};
    // Marked before the answer comes, so a second check in the meantime stops at the count above.
    // A failed answer doesn't take the mark back; the next Initialize builds the data anew from
    // the server's records.
    Data->OneTimeRewardsClaimed.push_back(id);
    std::make_shared<PlayFabClaimOneTimeRewardRequest>(id, Inventory.get(), std::move(reward))
        ->Call([gift](const auto& response) {
            if (!response || response->Status != 0) return;
            Untold::Note(gift);
            if (SoundManager::Instance()) PlaySound(SoundId::menu_reward_claim);
        });
}

REGISTER(UserProfile);
