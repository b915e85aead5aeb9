#pragma once
#include <string>
#include "base/event.h"
#include "engine/app/per_run.h"
#include "services/analytics/analytics_types.h"

struct LoginResult;

enum class PlayFabAPIMethods {
    Generic,
    RegisterPlayFabUser,
    LoginWithPlayFab,
    LoginWithDeviceId,
    GetAccountInfo,
    UpdateDisplayName,
    SendAccountRecoveryEmail,
    AddUsernamePassword,
    LinkAndroidDeviceID,
    LinkIOSDeviceID,
    LinkFacebookId,
    LinkGameCenterId,
    UnlinkAndroidDeviceID,
    UnlinkIOSDeviceID,
    UnlinkFacebookId,
    UnlinkGameCenterId
};
BOOST_DESCRIBE_ENUM(PlayFabAPIMethods, Generic, RegisterPlayFabUser, LoginWithPlayFab, LoginWithDeviceId,
                    GetAccountInfo, UpdateDisplayName, SendAccountRecoveryEmail, AddUsernamePassword,
                    LinkAndroidDeviceID, LinkIOSDeviceID, LinkFacebookId, LinkGameCenterId,
                    UnlinkAndroidDeviceID, UnlinkIOSDeviceID, UnlinkFacebookId, UnlinkGameCenterId)

// The ways into an account, and the links between it and other services. What is under way ends with a
// reload.
class PlayFabLoginCalls {
public:
    static inline Event<const LoginResult&> OnLoginSuccess;
    static inline Event<const std::string&> OnLoginFail;  // with the text for the player
    static inline Event<> OnNewPlayerRefused;             // too many came from here today
    static inline Event<> OnDeviceIdRefused;              // by this machine's own disk
    // The social login is of no use.
    static inline Event<const std::string&, PlayFabAPIMethods> OnPlayFabError;
    static inline Event<> OnFBLoginFail;  // also when he cancelled it
    static inline Event<> OnFBLinkSuccess;
    static inline Event<> OnFBLinkFail;           // and no reload follows
    static inline Event<> OnMayLeaveLoginScreen;  // a link is complete while the app still starts
    // Never raised.
    static inline Event<const std::string&, PlayFabAPIMethods> OnPlayfabCallbackSuccess;
    static inline Event<> StartSpinnerRequest;

    static inline PerRun<bool> fbLoginCancelled = false;  // until the program ends

    static void StartSocialLogin() { LoginWithDeviceId(true); }
    static void LoginWithDeviceId(bool createAccount);
    static void UnlinkDeviceId();

    // Logs in through the social network, or links the account that is logged in.
    static void StartFacebookLogin(AnalyticsSocialLoginPlace place);
    // For an account that is linked and still opened by the device, too: an answer was lost on the way. The
    // device is unlinked once this folder can do without.
    static void CompleteLink();
    static void LinkGamesService(AnalyticsSocialLoginPlace place);  // after signing in to it
    // Spare from here on: no caller in the game yet.
    static bool CheckForSupportedPlatform();  // it has a device id
    static void AuthCallback(bool success);   // takes the games service's answer, then logs in by device id
};
