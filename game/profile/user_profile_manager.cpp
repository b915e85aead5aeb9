/*
 * Fills the player's profile from a single combined answer of the backend. Init first settles the
 * kept match reports, then LoadProfile sends the request and OnCombinedInfo books the answer,
 * caches it on the device and marks the manager as initialized. OnOfflineLogin fills the profile
 * from that cache by the same FillProfile.
 */
#include "profile/user_profile_manager.h"
#include "backend/backend_client.h"
#include "backend/match_reports.h"
#include "base/register.h"
#include "engine/app/prefs.h"
#include "platform/facebook_platform.h"
#include "profile/quest/daily_quest_observable.h"
#include "profile/user_profile.h"
#include "protocol/functions/account.h"
#include "protocol/player/currency.h"
#include "services/login/vask.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr const char* sessionKey = "Session";
constexpr const char* cacheKey = "UserCombinedInfo";

void OnVASKInited() {
    const FacebookLocalUser& user = *FacebookPlatform::Instance()->fbLocalUser;
    if (user.authenticated() && !user.email().empty())
        VASK::Instance()->AddEmailToVask(user.email(), user.firstName());
}
}  // namespace

// What was left unreported comes first, for the profile that is read then must hold it. When it is unknown
// whether it does, a late answer could not be booked rightly: the start waits, as for any call without an
// answer.
void UserProfileManager::Init() {
    // The answer may come after this object is gone, so the callback holds a Ref and tests it
    // rather than capturing a bare this.
    MatchReports::SendKept([manager = Ref(this)](bool isSettled) {
        if (manager && isSettled) manager->LoadProfile();
    });
}

void UserProfileManager::LoadProfile() {
    auto onResult = [manager = Ref(this)](const CombinedInfo& info) {
        if (manager) manager->OnCombinedInfo(info);
    };
    BackendClient::Call(direct::GetCombinedInfo{}, onResult, PlayFabCalls::OnPlayFabCallbackError);
}

void UserProfileManager::OnCombinedInfo(const CombinedInfo& info) {
    FillProfile(info);
    Prefs::SetString(cacheKey, ToJson(info));
    // Set after FillProfile, so whoever sees IsInit as true finds the profile filled.
    _isInit = true;
    LogInfo("[UserProfileManager] Initialization SUCCESS");
    VASK::Instance()->Init(info.PlayFabId, OnVASKInited);
}

void UserProfileManager::FillProfile(const CombinedInfo& info) {
    // Counted here and not in OnCombinedInfo, so a fill from the cache is a session too.
    _sessionCount = AddClamped(Prefs::GetInt(sessionKey), 1);
    Prefs::SetInt(sessionKey, _sessionCount);
    _userProfile->Initialize(info);
}

// Can run twice, since OnDestroy calls it as well, and the profile may be gone by then.
void UserProfileManager::DeInit() {
    _isInit = false;
    if (_userProfile) _userProfile->Clear();
    DailyQuestObservable::StopWaiting();
}

void UserProfileManager::SetDisplayName(const std::string& name) {
    if (name.empty()) return;
    auto onResult = [profile = _userProfile](const direct::UpdateDisplayName::Response& stored) {
        // Takes the name that the backend returned, which need not be the one sent, and does so
        // before onRenamed, so listeners read the new one.
        profile->SetDisplayName(stored.DisplayName);
        onRenamed();
    };
    auto onError = [](const BackendError& error) {
        PlayFabCalls::OnPlayFabCallbackError(error);
        FloatingTextController::Show(GuiText("CHANGE_NAME_FAILED"));
    };
    BackendClient::Call(direct::UpdateDisplayName{name}, onResult, onError);
}

void UserProfileManager::OnOfflineLogin() {
    CombinedInfo info;
    // The profile is touched only when the stored text could be read.
    if (FromJson(Prefs::GetString(cacheKey), info))
        FillProfile(info);
    else
        LogError("[UserProfileManager] No profile is stored on this device");
}

REGISTER(UserProfileManager);
