/*
 * Runs each way into an account, by device id or by the social network's token, and the links
 * between the account and other services. A social login passes through WhenNetworkIsReady and
 * OnSocialNetworkReady to LinkOrLogIn, which logs in when nobody is logged in yet and links
 * otherwise. Results leave as the static events of PlayFabLoginCalls and as analytics, while the
 * choice for the next start is stored through LoginManager. Answers from the device's services are
 * wrapped in UnlessReloaded, because they may arrive after the game that asked for them is gone.
 */
#include "services/login/login_calls.h"
#include "backend/backend_client.h"
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "engine/app/prefs.h"
#include "platform/facebook_platform.h"
#include "platform/games_service.h"
#include "platform/social_network.h"
#include "profile/user_profile.h"
#include "protocol/functions/login.h"
#include "services/analytics/analytics_manager.h"
#include "services/login/device_id.h"
#include "services/login/login_manager.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"

namespace {
using Calls = PlayFabLoginCalls;
constexpr auto socialNetwork = AnalyticsSocialType::Facebook;
constexpr auto gamesService = AnalyticsSocialType::GooglePlayGameServices;

// For the answers of the device's services, which know nothing of reloads.
template <class Handler>
auto UnlessReloaded(Handler handler) {
    // The root is captured when the handler is wrapped, not when the answer comes. An answer is
    // thus dropped both while a reload runs and after it, when a new root stands in the old one's
    // place.
    return [root = Ref(GlobalManager::Instance()), handler](const auto&... answer) {
        if (root && !GameStateManager::IsReloading()) handler(answer...);
    };
}

void LoadMe(std::function<void()> done) {
    // The success flag is ignored, so done runs even when the profile can't be loaded: a login or
    // link must not hang on it.
    FacebookPlatform::Instance()->fbLocalUser->LoadMe(UnlessReloaded([done](bool) { done(); }));
}

// Both ways of logging in end here. The listeners hear of the login before analytics does.
void ReportLogin(const LoginResult& result) {
    Calls::OnLoginSuccess(result);
    // An account without an earlier login has just been created, so it counts as a registration.
    if (result.LastLoginTime)
        AnalyticsManager::LogLoginSuccess(result.PlayFabId);
    else
        AnalyticsManager::LogRegister(result.PlayFabId);
}

std::string TextForPlayer(const BackendError& error) {
    switch (error.Code) {
        case ErrorCode::InvalidArguments:
            // Password is looked for first, so details that name both fields give "Invalid
            // Password". With neither, the text is empty.
            if (error.Details.contains("Password")) return "Invalid Password";
            return error.Details.contains("Username") ? "Invalid Username" : "";
        case ErrorCode::AccountNotFound:
            return "Account Not Found, you must have a linked PlayFab account. Start by registering a new "
                   "account or using your device id";
        case ErrorCode::AccountBanned: return "Account Banned";
        case ErrorCode::InvalidCredentials: return "Invalid Username or Password";
        // A status of 503 with the message "Busy" reads "Error 503: Busy".
        default: return Concat("Error ", error.HttpStatus, ": ", error.Message);
    }
}

// The listeners and the log get the player's text, but analytics gets the server's own message.
void OnLoginError(const BackendError& error) {
    std::string text = TextForPlayer(error);
    LogError("Login error: ", text);
    Calls::OnLoginFail(text);
    AnalyticsManager::LogLoginFailed(error.Message);
}

void LogInWithToken(const std::string& token) {
    AnalyticsManager::LogLoginAttempt(AnalyticsLoginType::Facebook);
    auto onResult = [](const LoginResult& result) {
        LogInfo("OnLoginToPlayfabWithFacebookResult OK");
        // Stored before the profile loads, so the next start takes this way even if the program
        // ends in between.
        LoginManager::SetUseFacebookToLogin(true);
        LoadMe([result] { ReportLogin(result); });
    };
    // On a missing account or a refused token, OnPlayFabError makes LoginManager clear the choice,
    // log out and reload, so the next start goes by device id. After other errors the choice stays
    // as it was.
    BackendClient::Call(direct::LoginWithSocialToken{token}, onResult, [](const BackendError& error) {
        OnLoginError(error);
        // No later start would fare better with this token.
        if (error.Code == ErrorCode::AccountNotFound || error.Code == ErrorCode::InvalidSocialToken)
            Calls::OnPlayFabError(error.Message, PlayFabAPIMethods::Generic);
    });
}

// While the start still runs, the screen waits for its end.
void LeaveLoginScreen() {
    if (GameStateManager::CurrentType() == GameStateType::Initializing &&
        GlobalManager::GameInitialized.IsInited())
        Calls::OnMayLeaveLoginScreen();
}

// Shared by Link and CompleteLink, so a link completed late has the same effects as one that the
// player asked for.
void OnLinked() {
    UserProfile::FacebookLinked = true;
    // This setter saves as well but doesn't pass on the result, hence the second Save, whose
    // answer decides about the device.
    LoginManager::SetUseFacebookToLogin(true);
    // Only when that is on the disk: the next start would else log in by device, and get a new account.
    if (Prefs::Save()) Calls::UnlinkDeviceId();
    // The events below don't wait for the profile; only leaving the login screen does.
    LoadMe(LeaveLoginScreen);
    Calls::OnFBLinkSuccess();
    AnalyticsManager::LogSocialLinked(socialNetwork);
}

void OnLinkError(const BackendError& error) {
    // The account already has a person linked. The flag is corrected, but the player still gets
    // the notice and OnFBLinkFail, and the stored choice is left alone.
    if (error.Code == ErrorCode::AccountHasPerson) {
        LogError("FB Already linked, this should not happened ");
        UserProfile::FacebookLinked = true;
    }
    if (error.Code == ErrorCode::InvalidSocialToken) {
        LogError("InvalidFacebookToken");
        SocialNetwork::instance->LogOut();  // or every later try would send this token, without a dialog
    }
    // This person already belongs to another account. The choice must be stored before the reload,
    // since the new start reads it to pick the way in. The other errors leave the player in the
    // present account.
    if (error.Code == ErrorCode::PersonHasAccount) {
        LoginManager::SetUseFacebookToLogin(true);  // the next start logs in to that account
        LoginManager::ReloadGame();
    } else {
        ShowNotice("FT_SOMETHINGWENTWRONG");
        Calls::OnFBLinkFail();
    }
    AnalyticsManager::LogSocialLinkedFailed(socialNetwork, error.Message);
}

// The throbber keeps a second tap away.
void Link(const std::string& token) {
    // Shared by the throbber's condition and both answers, since all of them outlive this call.
    // Each answer sets it before doing anything else.
    auto isAnswered = std::make_shared<bool>(false);
    if (GlobalLoadingThrobber::Instance()) GlobalLoadingThrobber::Show([isAnswered] { return *isAnswered; });
    auto onResult = [isAnswered](const cloud::EmptyResponse&) {
        *isAnswered = true;
        OnLinked();
    };
    BackendClient::Call(direct::LinkSocialToken{token}, onResult, [isAnswered](const BackendError& error) {
        *isAnswered = true;
        OnLinkError(error);
    });
}

void LinkOrLogIn(const std::string& token) {
    LogInfo("[PlayFabLoginCalls] Facebook login success!");
    // Also for an account that is linked: only the server can tell whether this key opens it.
    UserProfile::IsLoggedIn ? Link(token) : LogInWithToken(token);
}

// Runs the step at once if the network is ready, otherwise after its start, unless a reload comes
// between. The instance must not be null, which the callers check first.
void WhenNetworkIsReady(std::function<void()> then) {
    if (SocialNetwork::instance->IsInitialized()) return then();
    SocialNetwork::instance->Init(UnlessReloaded(then), [](bool isShown) {
        LogInfo("[PlayFabLoginCalls] Is game showing: ", isShown);
    });
}

// LoginManager answers the first event by clearing the choice, logging out and asking for a
// reload, so the rest of this function runs with that already requested.
void FailSocialLogin(const std::string& reason) {
    Calls::OnPlayFabError("Facebook Error: " + reason, PlayFabAPIMethods::Generic);
    LogInfo("Facebook Error: ", reason);
    Calls::OnFBLoginFail();
    AnalyticsManager::LogSocialLoginFailed(socialNetwork, reason);
}

void OnSocialLoginAnswered(const SocialNetwork::LoginResult& answer) {
    LogInfo("FbLogInCallback, Cancelled: ", answer.cancelled);
    if (!answer.error.empty()) return FailSocialLogin(answer.error);
    // The network's own state decides here, not the cancelled flag: no error and still nobody
    // logged in counts as a cancellation.
    if (!SocialNetwork::instance->IsLoggedIn()) {
        Calls::fbLoginCancelled = true;
        LoginManager::SetUseFacebookToLogin(false);
        return FailSocialLogin("Login cancelled by Player");
    }
    AnalyticsManager::LogSocialLoginSuccess(socialNetwork);
    LinkOrLogIn(answer.accessToken);
}

void OnSocialNetworkReady() {
    SocialNetwork& network = *SocialNetwork::instance;
    LogInfo("[PlayFabLoginCalls] FB.Init completed: Is user logged in: ", network.IsLoggedIn());
    // A session that is still open gives its token directly, without a dialog.
    if (network.IsLoggedIn()) return LinkOrLogIn(network.AccessToken());
    LogInfo("FB LogInWithReadPermissions");
    network.LogInWithReadPermissions({"public_profile,email"}, UnlessReloaded(OnSocialLoginAnswered));
}

// Signing in and linking are separate results. The choice of the games service is stored as soon
// as the sign-in succeeds, while GooglePlayLinked waits for the server's answer. A device without
// the service arrives here with false.
void OnAuthenticated(bool success) {
    if (!success) return AnalyticsManager::LogSocialLoginFailed(gamesService, "UNKNOWN");
    auto onLinked = [](const cloud::EmptyResponse&) {
        UserProfile::GooglePlayLinked = true;
        AnalyticsManager::LogSocialLinked(gamesService);
    };
    auto onError = [](const BackendError& error) {
        LogInfo("OnLinkGooglePlayFailed", error.CodeName);
        AnalyticsManager::LogSocialLinkedFailed(gamesService, error.Message);
    };
    BackendClient::Call(direct::LinkGamesService{GamesService::instance->UserId()}, onLinked, onError);
    LoginManager::SetUseGooglePlayServices(true);
    AnalyticsManager::LogSocialLoginSuccess(gamesService);
}
}  // namespace

void PlayFabLoginCalls::LoginWithDeviceId(bool createAccount) {
    std::string id = DeviceId::Get();
    AnalyticsManager::LogLoginAttempt(AnalyticsLoginType::Device);
    // The id is empty when the disk refuses to keep it. Logging in with an id that can't be found
    // again would leave the player without his account at the next start.
    if (id.empty()) {
        LogError("No Id to log in");
        return OnDeviceIdRefused();
    }
    LogInfo("Logging in with the device id");
    auto onResult = [](const LoginResult& result) {
        LogInfo("OnLoginResult OK");
        ReportLogin(result);
    };
    auto onError = [createAccount](const BackendError& error) {
        OnLoginError(error);
        // The server was asked to create a missing account, so "not found" here means that it
        // declined to. Without createAccount the same code only says that there is none.
        if (createAccount && error.Code == ErrorCode::AccountNotFound) OnNewPlayerRefused();
    };
    BackendClient::Call(direct::LoginWithDeviceId{id, createAccount}, onResult, onError);
}

// Neither answer changes anything on this side. After a failure, CompleteLink sends the request
// again as long as the social login is the stored choice.
void PlayFabLoginCalls::UnlinkDeviceId() {
    LogInfo("Unlinking the device id");
    BackendClient::Call(
        direct::UnlinkDevice{}, [](const cloud::EmptyResponse&) { LogInfo("Unlinking succeeded!"); },
        [](const BackendError&) { LogError("Unlinking failed!"); });
}

void PlayFabLoginCalls::StartFacebookLogin(AnalyticsSocialLoginPlace place) {
    AnalyticsManager::LogSocialLoginAttempt(socialNetwork, place);
    if (!SocialNetwork::instance) return FailSocialLogin("This device has no social network");
    WhenNetworkIsReady(OnSocialNetworkReady);
}

// Works without dialog or notice: it uses only a session that is already open, and an error is
// merely logged.
void PlayFabLoginCalls::CompleteLink() {
    if (LoginManager::UseFacebookToLogin()) return UnlinkDeviceId();  // he has come in by his key
    if (!SocialNetwork::instance) return;
    WhenNetworkIsReady([] {
        if (!SocialNetwork::instance->IsLoggedIn()) return;  // his key is elsewhere
        BackendClient::Call(
            direct::LinkSocialToken{SocialNetwork::instance->AccessToken()},
            [](const cloud::EmptyResponse&) { OnLinked(); },
            [](const BackendError& error) { LogWarning("The link is not complete: ", error.Message); });
    });
}

void PlayFabLoginCalls::LinkGamesService(AnalyticsSocialLoginPlace place) {
    AnalyticsManager::LogSocialLoginAttempt(gamesService, place);
    if (!GamesService::instance) return OnAuthenticated(false);
    GamesService::instance->Authenticate(UnlessReloaded(OnAuthenticated));
}

// More than a query: Get creates the id and writes it to the disk if there is none yet.
bool PlayFabLoginCalls::CheckForSupportedPlatform() { return !DeviceId::Get().empty(); }

void PlayFabLoginCalls::AuthCallback(bool success) {
    // Success without a games service is treated as a failure, which turns the stored choice off.
    if (success && GamesService::instance) {
        LogInfo("Social authentication successful, user: ", GamesService::instance->UserName());
    } else {
        LogInfo("Authentication failed");
        LoginManager::SetUseGooglePlayServices(false);
    }
    LoginWithDeviceId(true);
}
