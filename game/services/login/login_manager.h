#pragma once
#include "base/event.h"
#include "core/singleton.h"
#include "services/analytics/analytics_types.h"

class UIWindow;
struct LoginResult;

// Logs the player in at the start, in the way that he chose, and links his account to other services.
class LoginManager : public Behaviour, public IInitializable {
public:
    Event<> onLoginSuccess;
    Event<> onOfflineLogin;  // never raised: there is no login without the server

    // The player's choices, which last, and are kept for each server. At most one of the first two is on.
    static bool UseFacebookToLogin();
    static bool UseGuestToLogin();
    static bool UseGooglePlayServices();
    static void SetUseFacebookToLogin(bool use);
    static void SetUseGuestToLogin(bool use);
    static void SetUseGooglePlayServices(bool use);

    static void StartLogInProcedure();
    static bool CanAutoGoToMainMenu();  // he has chosen a way in, and is logged in
    static void LinkAccountWithFacebook(AnalyticsSocialLoginPlace place);
    static void UnlinkFacebook();  // on this device: the account keeps its link
    static void LinkAccountWithGooglePlayOrGamecenter(AnalyticsSocialLoginPlace place);
    static void ReloadGame();

    void Offline();  // no request is sent from now on

    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override;
    void Start() override;
    // Spare from here on: no caller in the game yet.
    static void InitPlatforms() {}  // each service starts with its first use
    static bool FacebookStatusOnAppStart() { return _facebookStatusOnAppStart; }
    static Routine WaitToOpenConfirmation(Ref<UIWindow> window);  // opens it once it has stopped moving
    void Retry();  // logs in again, two seconds later each time
    void StartLoginAfterSeconds() { Retry(); }

private:
    static inline bool _facebookStatusOnAppStart = false;
    bool _firstRun = false;  // set in the scene: the next Init notes the choice of the social login
    bool _isInit = false;
    int _waitingTime = 0;  // seconds

    void OnLoggedIn(const LoginResult& result);
    Routine LogInAfter(int seconds);

    BOOST_DESCRIBE_CLASS(LoginManager, (Behaviour), (Offline, Retry, StartLoginAfterSeconds), (), (_firstRun))
};
