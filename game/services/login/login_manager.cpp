/*
 * Decides at each start how the player logs in, and keeps that choice in Prefs. Init subscribes to
 * the events of PlayFabLoginCalls and then starts the login that the choice asks for; OnLoggedIn
 * follows with an update request, and only its answer makes the manager count as initialized. When
 * the social login is of no use, the choice is cleared and the game reloaded, so that the next
 * start goes by device id. The events are static and outlive this object, so DeInit has to take
 * its handlers off again.
 */
#include "services/login/login_manager.h"
#include <boost/describe/enum_to_string.hpp>
#include "backend/offline_manager.h"
#include "backend/requests/startup_requests.h"
#include "base/register.h"
#include "config/build_info.h"
#include "core/debug_console.h"
#include "core/game_state_manager.h"
#include "engine/app/prefs.h"
#include "platform/games_service.h"
#include "platform/social_network.h"
#include "profile/user_profile.h"
#include "protocol/functions/login.h"
#include "services/analytics/analytics_manager.h"
#include "services/login/login_calls.h"
#include "ui/windows/ui_window.h"

namespace {
constexpr int daysOfAWeek = 7;
constexpr int retryStep = 2;  // seconds that each retry waits longer

// The server's key is part of the name, as in "FacebookLogin_" plus the key. The default matters
// only until a choice is stored: GooglePlay then counts as on, the other two as off.
bool IsOn(std::string_view choice, bool byDefault = false) {
    return Prefs::GetString(Concat(choice, "_", BackendClient::ServerKey()), byDefault ? "Enabled" : "") ==
           "Enabled";
}

void Store(std::string_view choice, bool isOn) {
    Prefs::SetString(Concat(choice, "_", BackendClient::ServerKey()), isOn ? "Enabled" : "Disabled");
    Prefs::Save();
}

void GiveUpSocialLogin() {
    // Cleared before the reload, or the new start would try the same social login again.
    LoginManager::SetUseFacebookToLogin(false);
    if (SocialNetwork::instance) SocialNetwork::instance->LogOut();
    LoginManager::ReloadGame();
}
}  // namespace

bool LoginManager::UseFacebookToLogin() { return IsOn("FacebookLogin"); }
bool LoginManager::UseGuestToLogin() { return IsOn("GuestLogin"); }
bool LoginManager::UseGooglePlayServices() { return IsOn("GooglePlay", true); }
void LoginManager::SetUseGooglePlayServices(bool use) { Store("GooglePlay", use); }

void LoginManager::SetUseFacebookToLogin(bool use) {
    // Only switching on touches the other choice. Switching off just stores, so the two setters
    // can't call each other endlessly.
    if (use) SetUseGuestToLogin(false);
    Store("FacebookLogin", use);
}

void LoginManager::SetUseGuestToLogin(bool use) {
    if (use) SetUseFacebookToLogin(false);
    Store("GuestLogin", use);
}

// A player who came in by device id without choosing either way gets false, although he is logged
// in.
bool LoginManager::CanAutoGoToMainMenu() {
    return (UseFacebookToLogin() || UseGuestToLogin()) && UserProfile::IsLoggedIn;
}

void LoginManager::Start() {
    DebugConsole::RegisterCommand("Reload", [](const auto&) {
        ReloadGame();
        return std::string("Reload");
    });
    // Clears the stored choices at once but reloads nothing, hence the text. The device id is a
    // file of its own, not one of the Prefs.
    DebugConsole::RegisterCommand("Reset", [](const auto&) {
        Prefs::DeleteAll();
        return std::string("Restart Game");
    });
    DebugConsole::RegisterCommand("FB", [](const auto&) {
        LinkAccountWithFacebook(AnalyticsSocialLoginPlace::CommandLine);
        return std::string("FB login");
    });
}

// A failed login has no handler: the start waits, until its watchdog offers a reload.
void LoginManager::Init() {
    LogInfo("[LoginManager] Initialization started");
    // Subscribed before the login starts, since a failure can be raised within that very call, as
    // when the device has no social network.
    PlayFabLoginCalls::OnLoginSuccess.Add(this, &LoginManager::OnLoggedIn);
    PlayFabLoginCalls::OnPlayFabError.Add(this, [](const std::string& message, PlayFabAPIMethods method) {
        LogError("PlayFab Error in ", boost::describe::enum_to_string(method, ""), " : ", message);
        GiveUpSocialLogin();
    });
    BackendClient::onSessionExpired.Add(this, ReloadGame);
    // Taken before the login starts, which may change the choice, and only once for this object.
    if (std::exchange(_firstRun, false)) _facebookStatusOnAppStart = UseFacebookToLogin();
    StartLogInProcedure();
}

void LoginManager::DeInit() {
    PlayFabLoginCalls::OnLoginSuccess.RemoveAll(this);
    PlayFabLoginCalls::OnPlayFabError.RemoveAll(this);
    BackendClient::onSessionExpired.RemoveAll(this);
    _isInit = false;
}

void LoginManager::StartLogInProcedure() {
    if (UseFacebookToLogin())
        PlayFabLoginCalls::StartFacebookLogin(AnalyticsSocialLoginPlace::Auto);
    else
        PlayFabLoginCalls::StartSocialLogin();
}

void LoginManager::OnLoggedIn(const LoginResult& result) {
    const std::string& version = Ref(BuildInfo::Instance())->ReleaseVersion;
    LogInfo("[LoginManager] Initialization SUCCESS: ", result.PlayFabId);
    LogInfo("CLIENT VERSION: ", version);
    // Whole and part days count: 7.0 days since the last login are reported, 6.9 are not. A new
    // account has no last login and is skipped.
    if (result.LastLoginTime && (DateTime::UtcNow() - *result.LastLoginTime).TotalDays() >= daysOfAWeek)
        AnalyticsManager::LogReturnD7();

    auto update =
        std::make_shared<PlayFabPostLoginUserUpdateRequest>(AnalyticsManager::ABTestGroupName, version);
    update->Call(this, [this](const auto&) {
        // The login alone isn't enough: IsInit stays false until this update is answered.
        _isInit = true;
        onLoginSuccess();
    });
}

void LoginManager::Offline() {
    // A later Retry starts again from the shortest wait.
    _waitingTime = 0;
    OfflineManager::OfflineMode = true;
}

Routine LoginManager::LogInAfter(int seconds) {
    co_await Seconds{float(seconds)};
    // The choice is read after the wait, so a change made meanwhile still counts.
    StartLogInProcedure();
}

void LoginManager::LinkAccountWithFacebook(AnalyticsSocialLoginPlace place) {
    PlayFabLoginCalls::StartFacebookLogin(place);
}

void LoginManager::UnlinkFacebook() {
    if (!UseFacebookToLogin()) return;
    // With both choices off, CanAutoGoToMainMenu stays false after the reload until the player
    // chooses again.
    SetUseGuestToLogin(false);
    GiveUpSocialLogin();
}

void LoginManager::LinkAccountWithGooglePlayOrGamecenter(AnalyticsSocialLoginPlace place) {
    // A player who is already signed in sees his achievements instead; no link is requested.
    if (GamesService::instance && GamesService::instance->IsAuthenticated())
        GamesService::instance->ShowAchievements();
    else
        PlayFabLoginCalls::LinkGamesService(place);
}

void LoginManager::ReloadGame() { GameStateManager::ReloadGame(); }

// The first call waits 2 seconds, the second 4, the third 6.
void LoginManager::Retry() { StartRoutine(LogInAfter(_waitingTime += retryStep)); }

// The window may be destroyed during any frame of the wait, so it is tested in each round and once
// more before opening.
Routine LoginManager::WaitToOpenConfirmation(Ref<UIWindow> window) {
    while (window && window->IsTweening()) co_await NextFrame{};
    if (window) window->Open();
}

REGISTER(LoginManager);
