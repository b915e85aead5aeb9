/*
 * Checks how a player gets into an account: with the device's secret id, or through a social
 * network once the account is linked to it. The fakes are set as the services' instances before
 * the game starts; a test then taps buttons or calls LoginManager, and waits for the reload that a
 * change of account brings. The chosen way in is stored, so a relaunch shows which one the next
 * start takes. A second client, `thief`, tries ids from outside to show that they open no account.
 */
#include "protocol/functions/login.h"
#include "backend/line/server_route.h"
#include "config/web_addresses.h"
#include "core/store/tamso_prefs.h"
#include "engine/scenes/resources.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "services/login/device_id.h"
#include "services/login/login_calls.h"
#include "services/login/login_manager.h"
#include "tests/start/start_test.h"
#include "ui/windows/ui_window.h"

namespace fs = std::filesystem;

namespace {
// Gives the answers set in `next`. They go through App::Post and so arrive after the call has
// returned, as from a real dialog. Being logged in means no more than having a token.
struct FakeNetwork : SocialNetwork {
    LoginResult next;  // what the player does in its dialog
    std::string token;
    bool isInitialized = false;

    void Init(std::function<void()> done, std::function<void(bool)>) override {
        isInitialized = true;
        App::Post(done);
    }
    bool IsInitialized() const override { return isInitialized; }
    void LogInWithReadPermissions(const std::vector<std::string>&,
                                  std::function<void(const LoginResult&)> answer) override {
        // A cancelled dialog has an empty token, so the network then counts as logged out.
        token = next.accessToken;
        // The result is copied now, so a test may change `next` before the answer is delivered.
        App::Post([answer, result = next] { answer(result); });
    }
    void LogOut() override { token = ""; }
    bool IsLoggedIn() const override { return !token.empty(); }
    std::string AccessToken() const override { return token; }
    std::string UserId() const override { return "ada"; }
    void Api(const std::string&, std::function<void(const GraphResult&)> answer) override {
        App::Post([answer] { answer({"", R"({"id": "ada"})"}); });
    }
};

struct FakeGamesService : GamesService {
    bool isAuthenticated = false;
    int views = 0;

    void Authenticate(std::function<void(bool)> answer) override {
        isAuthenticated = true;
        App::Post([answer] { answer(true); });
    }
    bool IsAuthenticated() const override { return isAuthenticated; }
    // As long as a device id, so that the server can be tried with it in a device login.
    std::string UserId() const override { return std::string(64, 'a'); }
    std::string UserName() const override { return "Ada"; }
    void ReportProgress(const std::string&, double, std::function<void(bool)>) override {}
    void ShowAchievements() override { ++views; }
};
}  // namespace

class Login : public StartTest {
protected:
    static constexpr const char* socialButton = "Buttons/Social";
    std::shared_ptr<FakeNetwork> network = std::make_shared<FakeNetwork>();

    void SetUp() override {
        StartTest::SetUp();
        SocialNetwork::instance = network;
        // The token comes from the server itself, which will therefore accept it.
        network->next.accessToken = server->NewSocialToken();
    }
    void WaitForReload() {
        // Waits for the reload to begin before waiting for its end; otherwise the start-up already
        // finished could pass for the new one.
        WaitUntil(GameStateManager::IsReloading, "a reload");
        WaitForStartUp();
    }
};

TEST_F(Login, TheDeviceIdIsASecretThatOutlivesTheStore) {
    std::string id = DeviceId::Get();
    EXPECT_EQ(id.size(), 64u);
    const fs::path logins = folder / "data/logins";
    // Nobody but the owner may read, write or run these files, since the id in them is enough to
    // log in.
    for (const auto& entry : fs::directory_iterator(logins))
        EXPECT_EQ(entry.status().permissions() & (fs::perms::group_all | fs::perms::others_all),
                  fs::perms::none);
    // The id has a file of its own, so emptying the store must not change it.
    TamsoPrefs::DeleteAll();
    EXPECT_EQ(DeviceId::Get(), id);

    StartInMenu();
    // Looks through everything else the game has written, caches and analytics included, for the
    // id in plain text.
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && entry.path().parent_path() != logins) {
            EXPECT_THAT(ReadFile(entry.path()), Not(HasSubstr(id))) << entry.path();
        }
}

TEST_F(Login, TheDeviceIdSurvivesDamageToItsFile) {
    const std::string id = DeviceId::Get();
    const std::string file = folder / "data/logins" / (BackendClient::ServerKey() + ".device");
    std::string otherDigit = ReadFile(file);
    // Length and alphabet stay right, so only a check of the content can notice the change. The
    // other two kinds of damage are a file cut to 20 characters and an empty one.
    otherDigit[7] = otherDigit[7] == '0' ? '1' : '0';  // it still looks like an id
    for (const std::string& damaged : {otherDigit, id.substr(0, 20), std::string()}) {
        WriteFile(file, damaged);
        // The id comes back from the copy, the file is restored for the next pass, and the damaged
        // text is set aside under another name.
        EXPECT_EQ(DeviceId::Get(), id);
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is damaged")));
        EXPECT_EQ(ReadFile(file + ".damaged"), damaged);
    }

    const std::string byHand(64, 'b');
    // A bare id of the right length is accepted, and the line's end is not part of it. It replaces
    // the id in use, whose copy is kept under a number.
    WriteFile(file, byHand + "\n");
    EXPECT_EQ(DeviceId::Get(), byHand);
    EXPECT_THAT(ReadFile(file + ".copy.1"), StartsWith(id)) << "it was the only way into an account";
    fs::remove(file);
    EXPECT_EQ(DeviceId::Get(), byHand) << "the copy follows the file";

    // With the file and its copy both damaged nothing is left to restore, so a new id is made.
    // Each of the two costs an error.
    for (const char* ending : {"", ".copy"}) WriteFile(file + ending, "?");
    EXPECT_THAT(DeviceId::Get(), testing::AllOf(testing::SizeIs(64), testing::Ne(byHand)));
    EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(Login, AnotherServerLearnsNeitherTheDeviceIdNorTheChoice) {
    // A route that leads nowhere is enough here: only its key matters, because the id and the
    // choice are stored under the server's key.
    struct Elsewhere : ServerRoute {
        std::unique_ptr<Line> Open(const std::string&) override { return nullptr; }
        std::string Key() const override { return "elsewhere"; }
    };
    std::string id = DeviceId::Get();
    LoginManager::SetUseGuestToLogin(true);
    BackendClient::SetRoute(std::make_shared<Elsewhere>());
    EXPECT_NE(DeviceId::Get(), id);
    EXPECT_FALSE(LoginManager::UseGuestToLogin());
}

TEST_F(Login, LinkingMakesTheSocialNetworkTheOnlyWayIn) {
    // Runs on the server as each call arrives, and so checks the order: the choice of the social
    // network must be stored before the device is unlinked. A game ended between the two would
    // otherwise come back with a device id that opens nothing. Returning no value lets the call
    // through.
    server->chooseFault = [](const std::string& call) {
        EXPECT_TRUE(call != "UnlinkDevice" || LoginManager::UseFacebookToLogin())
            << "a kill now loses the account";
        return std::nullopt;
    };
    Launch();
    Tap(socialButton);
    std::string player = PlayerId();
    WaitForMenu();
    Wait(0.2);
    EXPECT_TRUE(UserProfile::FacebookLinked && LoginManager::UseFacebookToLogin());
    TestPlayer thief(*server, TestPlayer::WithoutLogin{});
    // The device id no longer leads to the account, although the device still has it.
    EXPECT_EQ(thief.ErrorOf(direct::LoginWithDeviceId{DeviceId::Get(), false}), ErrorCode::AccountNotFound);

    Relaunch();
    WaitForMenu();
    EXPECT_EQ(PlayerId(), player);
    EXPECT_EQ(server->Count("LoginWithSocialToken"), 1);

    LoginManager::UnlinkFacebook();
    WaitForReload();
    EXPECT_TRUE(Sees(guestButton));
    // After the unlinking the game is a new player's; the old account waits for its person.
    EXPECT_NE(PlayerId(), player);

    Tap(socialButton);  // the person has an account: the game changes over to it
    WaitForReload();
    EXPECT_EQ(PlayerId(), player);
}

TEST_F(Login, ACancelledDialogTakesItsButtonAway) {
    network->next = {.error = "", .cancelled = true, .accessToken = ""};
    Launch();
    Tap(socialButton);
    WaitForReload();
    EXPECT_TRUE(Sees(guestButton));
    EXPECT_FALSE(Sees(socialButton));
    EXPECT_THAT(TakeErrors(),
                ElementsAre("PlayFab Error in Generic : Facebook Error: Login cancelled by Player"));
}

TEST_F(Login, ALinkThatFailsShowsTheButtonsAgain) {
    Launch();
    // AccountHasPerson comes last because it alone sets FacebookLinked, which the passes before it
    // expect to be false. NoAnswer logs no error, so three failures leave two.
    for (ErrorCode code : {ErrorCode::InvalidSocialToken, ErrorCode::NoAnswer, ErrorCode::AccountHasPerson}) {
        server->Refuse("LinkSocialToken", code, 1);
        Tap(socialButton);
        EXPECT_FALSE(Sees(guestButton));
        WaitFor(guestButton);
        EXPECT_FALSE(LoginManager::UseFacebookToLogin());
        EXPECT_EQ(UserProfile::FacebookLinked, code == ErrorCode::AccountHasPerson);
    }
    EXPECT_THAT(TakeErrors(), ElementsAre("InvalidFacebookToken", StartsWith("FB Already linked")));
}

TEST_F(Login, AStoredSocialLoginIsGivenUpOnlyWhenTheServerRefusesIt) {
    for (std::string token : {server->NewSocialToken(), std::string(64, 'f')}) {  // no account; no token
        network->token = token;
        LoginManager::SetUseFacebookToLogin(true);
        Relaunch();
        WaitFor(guestButton);
        // In both cases the server did answer, so the stored choice is dropped and the network is
        // logged out.
        EXPECT_FALSE(LoginManager::UseFacebookToLogin() || network->IsLoggedIn());
    }
    EXPECT_EQ(server->Count("LoginWithSocialToken"), 2);

    LoginManager::SetUseFacebookToLogin(true);
    // A fault on the way says nothing about the login. Giving up the choice here would cost a
    // player the account over a bad connection.
    server->Fail("LoginWithSocialToken", Fault::ErrorBefore);
    Relaunch();
    WaitFor(lostConnection, 16);
    EXPECT_TRUE(LoginManager::UseFacebookToLogin());
    TakeErrors();
}

TEST_F(Login, TheGamesServiceIsLinkedButLogsNobodyIn) {
    auto games = std::make_shared<FakeGamesService>();
    GamesService::instance = games;
    StartInMenu();
    LoginManager::LinkAccountWithGooglePlayOrGamecenter(AnalyticsSocialLoginPlace::Settings);
    WaitUntil([] { return UserProfile::GooglePlayLinked; });
    TestPlayer thief(*server, TestPlayer::WithoutLogin{});
    EXPECT_EQ(thief.ErrorOf(direct::LoginWithDeviceId{games->UserId(), false}), ErrorCode::AccountNotFound);

    // Once linked, the same call shows the achievements and sends no second link.
    LoginManager::LinkAccountWithGooglePlayOrGamecenter(AnalyticsSocialLoginPlace::Settings);
    EXPECT_EQ(games->views, 1);
    EXPECT_EQ(server->Count("LinkGamesService"), 1);
}

TEST_F(Login, ARefusedGamesServiceIsSwitchedOffAndTheDeviceLogsIn) {
    GamesService::instance = std::make_shared<FakeGamesService>();
    StartInMenu();
    for (bool success : {true, false}) {
        // Taken before the callback, so that the wait below sees a new login and not the one from
        // the start.
        int logins = server->Count("PostLoginUserUpdate");
        PlayFabLoginCalls::AuthCallback(success);
        WaitUntil([&] { return server->Count("PostLoginUserUpdate") > logins; });
        EXPECT_EQ(LoginManager::UseGooglePlayServices(), success);
    }
}

TEST_F(Login, EachRetryWaitsTwoSecondsLongerUntilTheGameGoesOffline) {
    // Enough faults for the first attempt and the two retries that follow; the fourth attempt
    // succeeds.
    server->Fail("LoginWithDeviceId", Fault::ErrorBefore, 3);
    Launch();
    WaitUntil([&] { return server->Count("LoginWithDeviceId") == 1; });
    auto* manager = GlobalManager::Instance()->Get<LoginManager>();
    // Looks 0.2 seconds before and after the expected moment. For 2 seconds there must be no new
    // login at 1.8 and exactly one at 2.2.
    auto expectRetryAfter = [&](double seconds) {
        int logins = server->Count("LoginWithDeviceId");
        manager->Retry();
        Wait(seconds - 0.2);
        EXPECT_EQ(server->Count("LoginWithDeviceId"), logins) << seconds;
        Wait(0.4);
        EXPECT_EQ(server->Count("LoginWithDeviceId"), logins + 1) << seconds;
    };
    expectRetryAfter(2);
    expectRetryAfter(4);
    EXPECT_FALSE(manager->IsInit());

    manager->Offline();
    // Going offline sets the wait back: it is 2 seconds again, not 6.
    expectRetryAfter(2);
    EXPECT_TRUE(manager->IsInit());
    EXPECT_EQ(server->Count("PostLoginUserUpdate"), 0);
    TakeErrors();
}

TEST_F(Login, AConfirmationOpensOnceItsWindowHasStoppedMoving) {
    auto* window = Object::Create("Confirmation")->Add<UIWindow>();
    window->CloseInstantly();
    // The window is closed but still counts as moving, so the routine has to wait and three frames
    // change nothing.
    window->SetIsTweening(true);
    Object::Create("Host")->Add<LoginManager>()->StartRoutine(LoginManager::WaitToOpenConfirmation(window));
    Frames(3);
    EXPECT_FALSE(window->object->IsActive());
    window->SetIsTweening(false);
    Frames(1);
    EXPECT_TRUE(window->object->IsActive());
}

TEST_F(Login, AReturnAfterSevenWholeDaysIsReported) {
    StartInMenu();
    // Seven days are 168 hours, so 167 is one hour short. The clock is moved on from where it
    // stands, so each value is the gap since the start just before it.
    for (double hours : {167, 168}) {
        DateTime::SetClock(DateTime::UtcNow().AddHours(hours), {});
        Relaunch();
        WaitForMenu();
        EXPECT_EQ(std::ranges::count(Names(), "return_d7"), hours == 168) << hours;
    }
}

TEST_F(Login, TheTermsAreSeenOnceTheyHaveAddressesAndOnlyTheirLinksAnswerATap) {
    auto* pages = Resources::FindAsset<WebAddresses>("WebAddresses");
    Launch();
    // Each pass fills in one address, first the terms' and then the privacy policy's, and reloads
    // so that the start looks at them again. The panel appears only with both.
    for (const char* missing : {"both", "the privacy policy's"}) {
        WaitFor(guestButton);
        EXPECT_FALSE(Sees("Panel/Terms")) << missing;
        (pages->terms.empty() ? pages->terms : pages->privacy) = "no web address";
        GameStateManager::ReloadGame();
        WaitForReload();
    }
    WaitFor("Panel/Terms");
    Frames(1);
    auto* terms = Find("Panel/Terms")->Get<Text>();
    // Tries points four units apart around the middle of the text until one lies on the wanted
    // link. An empty name finds a place with no link.
    auto placeOf = [&](std::string_view link) {
        for (float y = -16; y <= 16; y += 4)
            for (float x = -160; x <= 160; x += 4)
                if (Vector2 at = PlaceOf(terms->object) + Vector2{x, y}; terms->LinkAt(at) == link) return at;
        throw std::runtime_error("no such link");
    };
    for (const char* link : {"", "tos", "pp"}) {
        // The addresses can't be opened, so a link that answers the tap shows itself by one error,
        // while a tap beside the links leaves none.
        TapAt(placeOf(link));
        Wait(0.3);
        EXPECT_EQ(TakeErrors().size(), *link ? 1 : 0) << link;  // nothing else can be opened
    }
}
