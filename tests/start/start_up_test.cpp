/*
 * Drives the game from launch to menu, and through reloads, while the server, the disk, the clock
 * or the player misbehaves. Most tests prepare a fault, launch or start in the menu, wait for a
 * popup by its text and leave it through its button. A reload takes several frames and the old
 * menu is still there when it begins, so tests wait for IsReloading before they wait for the menu.
 * Errors that a test provokes are collected with TakeErrors().
 */
#include <sys/resource.h>
#include <csignal>
#include <regex>
#include "backend/line/server_route.h"
#include "base/file.h"
#include "config/arena_set.h"
#include "config/time_manager.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "profile/user_profile_inventory.h"
#include "protocol/functions/login.h"
#include "protocol/player/chests.h"
#include "protocol/player/record_keys.h"
#include "screens/common/start_popups.h"
#include "server/backend/transaction.h"
#include "server/config/configuration.h"
#include "server/storage/database.h"
#include "services/login/device_id.h"
#include "testing/temporary_folder.h"
#include "tests/start/start_test.h"
#include "ui/framework/loading_screen.h"
#include "ui/framework/loading_throbber.h"

// Comes from the sanitizer runtime, so this program links only when it is built with one that
// offers it. The memory check of the twenty reloads needs it.
extern "C" size_t __sanitizer_get_current_allocated_bytes();

class StartUp : public StartTest {};

TEST_F(StartUp, ANewPlayerIsAskedOnceAndComesBackAsHimself) {
    Launch();
    Frames(1);
    EXPECT_TRUE(Sees("Loading/Spinner"));
    EXPECT_FALSE(Sees(guestButton));
    WaitFor(guestButton);
    EXPECT_FALSE(Sees("Loading/Spinner"));
    EXPECT_FALSE(Sees("Buttons/Social")) << "the device has no social network";
    EXPECT_EQ(TextOf("Hud/Version"), "0.1.0 (main)");
    std::string player = PlayerId();

    // Three runs follow one another: the first only shows the button, the second shows it again
    // and gets the tap, and the third must reach the menu without it.
    Relaunch();  // he has not chosen yet
    Tap(guestButton);
    EXPECT_EQ(GameStateManager::CurrentType(), GameStateType::MainMenu);

    Relaunch();
    // The check runs at each poll of the wait, so a button that shows up for a moment on the way
    // fails the test too.
    auto isInMenu = [&] {
        EXPECT_FALSE(Sees(guestButton));
        return GameStateManager::CurrentType() == GameStateType::MainMenu;
    };
    WaitUntil(isInMenu);
    EXPECT_EQ(PlayerId(), player);
}

TEST_F(StartUp, TheClockIsTheServers) {
    server->Skip(3600);
    StartInMenu();
    // The server is an hour ahead of this machine, and the game's time must follow the server to
    // within a second.
    EXPECT_NEAR((TimeManager::UtcNow() - DateTime::UtcNow()).TotalSeconds(), 3600, 1);
}

TEST_F(StartUp, TheWatchdogCountsSeveralStepsAsOneAndStopsNothing) {
    // Neither delay alone reaches the watchdog's limit, which lies between 14.5 and 16.5 seconds
    // here; together they take 17. A watchdog that started afresh with each step would stay
    // silent.
    server->Delay("LoginWithDeviceId", 9);
    server->Delay("GetInitData", 8);
    Launch();
    Wait(14.5);
    EXPECT_FALSE(Sees(lostConnection));
    WaitFor(lostConnection, 2);
    EXPECT_THAT(TakeErrors(), ElementsAre("[LoadingSentinel] Waiting for LoginManager"));
    WaitForStartUp();
    // The start has ended behind the popup, which stays up: the watchdog reports and interrupts
    // nothing.
    EXPECT_TRUE(Sees(lostConnection));
}

TEST_F(StartUp, AFailedLoginWaitsForTheWatchdogWhoseButtonTriesAgain) {
    server->Refuse("LoginWithDeviceId", ErrorCode::AccountBanned, 1);
    Launch();
    WaitFor(lostConnection, 16);
    EXPECT_THAT(TakeErrors(), ElementsAre("Login error: Account Banned", StartsWith("[LoadingSentinel]")));
    // One request up to here means that the game has not retried by itself; the second login comes
    // from the button.
    EXPECT_EQ(server->Count("LoginWithDeviceId"), 1);
    Tap(tryAgain);
    WaitFor(guestButton);
    EXPECT_FALSE(Sees(lostConnection));
}

TEST_F(StartUp, AnotherServerAtTheAddressIsNamedAtOnce) {
    // A line that is closed from the start and blames the wrong server. No request gets through
    // it, so what the popup says can come only from this line's answers.
    struct Stranger : Line {
        State GetState() const override { return State::Closed; }
        void Send(std::string) override {}
        std::optional<std::string> Receive() override { return {}; }
        std::string Failure() const override { return "certificate verify failed"; }
        bool IsWrongServer() const override { return true; }
    };
    struct WrongAddress : ServerRoute {
        std::unique_ptr<Line> Open(const std::string&) override { return std::make_unique<Stranger>(); }
        std::string Key() const override { return "elsewhere"; }
    };
    BackendClient::SetRoute(std::make_shared<WrongAddress>());
    Launch();
    const char* reason = "This is not the server that the address names. Check the address.";
    WaitFor(reason, 1);
    // Longer than the watchdog needs, so its own popup would have had time to replace the precise
    // reason.
    Wait(20);
    EXPECT_TRUE(Sees(reason));

    server->ServeGame();
    Tap(tryAgain);
    WaitFor(guestButton);
    // A later loss without a reason must show the general text again and not the one left from the
    // wrong server.
    BackendClient::onConnectionLost("");
    WaitFor("The server does not answer. Check your connection and try again.");
    TakeErrors();
}

TEST_F(StartUp, AServerThatTakesNoMoreNewPlayersTodaySaysSoAtOnce) {
    server->Refuse("LoginWithDeviceId", ErrorCode::AccountNotFound, 1);
    Launch();
    // On a login by device, the code for an unknown account is told as the limit on newcomers. One
    // second is far below the watchdog's limit, so the refusal itself must have opened the popup.
    WaitFor("Too many newcomers from your network today. Try tomorrow.", 1);
    EXPECT_FALSE(Sees(lostConnection));
    Tap(tryAgain);
    WaitFor(guestButton);
    TakeErrors();
}

TEST_F(StartUp, AnOwnServerThatCannotStartIsToldAtOnceWithItsLog) {
    struct Closed : Line {
        State GetState() const override { return State::Closed; }
        void Send(std::string) override {}
        std::optional<std::string> Receive() override { return {}; }
        std::string Failure() const override { return "No such file or directory"; }
    };
    // What sets this route apart from one with a plain closed line is its failure log: the popup
    // then speaks of saving and ends with the path of the log on a line of its own.
    struct FailedServer : ServerRoute {
        std::unique_ptr<Line> Open(const std::string&) override { return std::make_unique<Closed>(); }
        std::string Key() const override { return "local"; }
        std::string FailureLog() const override { return "/home/ada/server.log"; }
    };
    BackendClient::SetRoute(std::make_shared<FailedServer>());
    Launch();
    WaitFor("Can't save", 1);
    EXPECT_THAT(TextOf("LostConnectionPopup/Window/Content/Text"),
                testing::EndsWith("\n/home/ada/server.log"));
    server->ServeGame();
    Tap(tryAgain);
    WaitFor(guestButton);
    TakeErrors();
}

TEST_F(StartUp, ADiskThatRefusesANewPlayersLoginIsToldAtOnce) {
    const std::string logins = folder / "data/logins";
    // A plain file takes the name that the server wants for its logins, so a new login cannot be
    // stored until the file is removed.
    WriteFile(logins, "in the way");
    Launch();
    // The first round taps with the obstacle still there and must get the same popup again; the
    // second removes it before the tap, and the start succeeds.
    for (bool isInTheWay : {true, false}) {
        WaitFor("Can't save", 1);
        EXPECT_THAT(TextOf("LostConnectionPopup/Window/Content/Text"), testing::EndsWith("/data"));
        if (!isInTheWay) std::filesystem::remove(logins);
        Tap(tryAgain);
        // Without this wait the next round could find the old popup, still on the screen, and take
        // it for a new one.
        WaitUntil(GameStateManager::IsReloading);
    }
    WaitFor(guestButton);
    TakeErrors();
}

TEST_F(StartUp, GoesOnWithoutRemoteValuesAndWithoutThePostLoginUpdate) {
    server->Fail("GetRemoteConfig", Fault::ErrorBefore);
    server->Fail("PostLoginUserUpdate", Fault::ErrorBefore, 3);
    Launch();
    WaitForStartUp();
    // The failures bring up the popup, but the start reaches its end beneath it.
    EXPECT_TRUE(Sees(lostConnection));
    TakeErrors();
}

class Reloads : public StartTest {
protected:
    // Any request will do.
    static void Ask() { UserProfile::SetTester(); }
    // Adds up objects and their behaviours over all scenes, so a leftover of either kind shows. A
    // root with two behaviours and one bare child counts 3 + 1 = 4. The lambda is kept in a
    // std::function because it has to call itself for the children.
    static size_t ObjectCount() {
        size_t count = 0;
        std::function<void(const Object*)> add = [&](const Object* object) {
            count += 1 + object->Behaviours().size();
            for (const Object* child : object->Children()) add(child);
        };
        for (Scene* scene : Scenes::All())
            for (const Object* root : scene->Roots()) add(root);
        return count;
    }
};

TEST_F(Reloads, AKilledServerIsStartedAnewByThePopupsButton) {
    StartInMenu();
    std::string player = PlayerId();
    server->Kill();
    // The game learns of the dead server through a request. No test code restarts the server
    // afterwards; the reload behind the button has to bring it back.
    Ask();
    Tap(tryAgain);
    WaitUntil(GameStateManager::IsReloading);
    WaitForMenu();
    EXPECT_EQ(PlayerId(), player);
    EXPECT_FALSE(Sees(lostConnection));
    TakeErrors();
}

// No file of this process can take any more.
struct FullDisk {
    rlimit before;
    // Writing past the limit raises SIGXFSZ, which would end the process; ignored, it leaves the
    // write to fail with an error. Only the soft limit drops to 0. The hard one stays, so the
    // destructor may raise the soft one again without special rights. The limit holds for the
    // whole process, and thus also for the test server living in it.
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        rlimit full{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
};

TEST_F(Reloads, AFullDiskIsToldAndNothingIsLostOnceThereIsRoom) {
    // Passes everything on to the test server's route and adds a log path once the route is
    // failing. That is what makes the popup say "Can't save" here.
    struct OwnServer : ServerRoute {
        std::shared_ptr<ServerRoute> route;
        explicit OwnServer(std::shared_ptr<ServerRoute> route) : route(std::move(route)) {}
        std::unique_ptr<Line> Open(const std::string& service) override { return route->Open(service); }
        std::string Key() const override { return route->Key(); }
        std::string FailureLog() const override { return isFailing ? "/home/ada/server.log" : ""; }
    };
    BackendClient::SetRoute(std::make_shared<OwnServer>(server->Route()));
    StartInMenu();
    const std::string player = PlayerId();
    // Puts a chest into the first slot on the server; the reload below brings it into the game.
    // The disk fills up only after that, so the tap on the chest is the first thing to meet it.
    server->WithAccount(player, [&](Account& account) {
        account.SetRecord(PlayerDataType::ChestSlotsData,
                          std::vector<ChestSlotData>{{0, "Chest_Silver", 1, 1}, {1}, {2}, {3}});
    });
    Reload();
    // An optional, so that the limit can be lifted in the middle of the test. The first round taps
    // with the disk still full and gets the popup again; the second makes room before its tap.
    std::optional<FullDisk> disk(std::in_place);
    Tap("Slot Chest Panel(Clone)");
    for (bool isInPlay : {true, false}) {
        SCOPED_TRACE(isInPlay);
        WaitFor("Can't save");
        if (!isInPlay) disk.reset();
        Tap(tryAgain);
        WaitUntil(GameStateManager::IsReloading);
    }
    WaitForMenu();
    EXPECT_EQ(PlayerId(), player);
    Tap("Slot Chest Panel(Clone)");
    // The chest is still in its slot and can be opened, so the failed attempts have cost the
    // player nothing.
    WaitFor("Tap to open!");
    TakeErrors();
}

TEST_F(Reloads, ThePopupsButtonLiesAboveWhateverStillWaits) {
    // The throbber's condition stays false, so it would wait forever by itself. The reload has to
    // remove it, and the popup's button must be within reach above it.
    std::function<void()> covers[] = {[] { GlobalLoadingThrobber::Show([] { return false; }); },
                                      [] { LoadingScreen::Show(0); }};
    StartInMenu();
    for (const auto& cover : covers) {
        cover();
        BackendClient::onConnectionLost("");
        Tap(tryAgain);
        WaitUntil(GameStateManager::IsReloading);
        WaitForMenu();
        EXPECT_FALSE(GlobalLoadingThrobber::IsShown());
    }
}

// A game that has stayed open finds out when its line is back. It takes no player from another machine.
TEST_F(Reloads, BringWhatHasChangedWithoutThisGame) {
    namespace fs = std::filesystem;
    // The server gets copies to work on: content holds the figures that a case edits, books the
    // accounts, and backup an earlier state of the books.
    TemporaryFolder content, books, backup;
    const std::string figures = content.path + "/data/ArenaConfig.json";
    fs::copy(BesideProgram("content/data"), content.path + "/data");
    server->options = {.dataFolder = books.path, .contentFolder = content.path};
    server->Restart();
    StartInMenu();
    const std::string player = PlayerId(), device = UserProfile::Current()->DeviceId;
    auto earn = [&] { server->WithAccount(player, [](Account& account) { account.AddBalance("SC", 5); }); };
    // Copies the files of "by" over those in "folder". The server is down meanwhile, so it neither
    // writes into the copy nor holds on to old data.
    auto replace = [&](const std::string& folder, const std::string& by) {
        server->Kill();
        fs::copy(by, folder, fs::copy_options::overwrite_existing | fs::copy_options::recursive);
        server->Restart();
    };
    // The backup is taken before the earning and before another login. If it holds a balance of B,
    // the books stand at B + 5 now, at B + 10 after the second case, and at B once the last case
    // restores them.
    replace(backup.path, books.path);
    earn();
    Reload();

    struct Case {
        const char* name;
        std::function<void()> meanwhile;
        // Tells when the game may reload after what has happened: not at all, at the player's next
        // tap, or by itself. A case that names nothing expects the last.
        enum { Never, AtATap, AtOnce } reloads = AtOnce;
    } cases[] = {{"his line was cut", [&] { server->CutLines(); }, Case::Never},
                 {"he has played elsewhere while he had no line",
                  [&] {
                      server->CutLines();
                      // Logs in with the same device and so takes over the player. This game must
                      // leave him there until somebody taps here.
                      TestPlayer elsewhere(*server, device);
                      earn();
                  },
                  Case::AtATap},
                 {"the host has changed a figure",
                  [&] {
                      WriteFile(figures,
                                std::regex_replace(ReadFile(figures), std::regex("\"EntryFee\": 20,"),
                                                   "\"EntryFee\": 30,"));
                      server->Restart();
                  }},
                 {"the host has restored a backup from before his last login",
                  [&] { replace(books.path, backup.path); }, Case::AtATap}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // The reference turns null when its object is destroyed. That shows a reload that began
        // and ended within the four seconds, which IsReloading would miss afterwards.
        const Ref<Object> before = Find("Bar/Settings");
        each.meanwhile();
        Wait(4);
        EXPECT_EQ(!before, each.reloads == Case::AtOnce);
        // A tap in the corner counts as a sign of the player.
        TapAt({1, 1});
        EXPECT_EQ(GameStateManager::IsReloading(), each.reloads == Case::AtATap);
        WaitForMenu();
        // However the game got here, its balance and the entry fee must now equal the server's.
        server->WithAccount(player, [](Account& account) {
            EXPECT_EQ(UserProfile::Current()->Inventory->SoftCurrency(), account.Balance("SC"));
            EXPECT_EQ(Resources::FindAsset<ArenaSet>("ArenaSet")->ItemDictionary.at("arena_1")->EntryFee(),
                      account.Config().ArenaConfig.ArenaData.front().EntryFee);
        });
    }
    EXPECT_THAT(TakeErrors(), testing::Each("This call needs a valid session"));  // until that tap
}

// Nobody may be there to tap "Try again".
TEST_F(Reloads, ThatNobodyHasAskedForAreRepeatedUntilHeTaps) {
    StartInMenu();
    // In the first round nobody taps, and the popup has to vanish by itself as the game tries
    // again. In the second a tap beside the button shows that somebody is there, so the popup
    // stays until he presses it.
    for (bool hasTapped : {false, true}) {
        SCOPED_TRACE(hasTapped);
        server->Restart();
        WaitUntil(GameStateManager::IsReloading);
        // The server must go down after the reload nobody asked for has ended. Waiting first for
        // its beginning makes sure that this is not the state before it.
        WaitUntil([] { return !GameStateManager::IsReloading(); });
        server->Kill();
        WaitFor(lostConnection, 20);
        if (hasTapped) TapAt({1, 1});
        Wait(20);
        EXPECT_EQ(Sees(lostConnection), hasTapped);
        if (hasTapped) Tap(tryAgain);
        WaitForMenu();
    }
    TakeErrors();
}

// Else this machine would take him from there as soon as the server is back.
TEST_F(Reloads, ThatNobodyHasAskedForAreNotRepeatedOnceHePlaysElsewhere) {
    StartInMenu();
    const std::string device = DeviceId::Get();
    std::optional<TestPlayer> elsewhere;
    // The usual order: the server dies, the popup comes, the server returns, and only then does
    // the player log in on the other machine. The game has thus had no line on which to hear of
    // it.
    auto goElsewhere = [&] {
        server->Kill();
        WaitFor(lostConnection, 20);
        server->Restart();
        elsewhere.emplace(*server, device);
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"this game hears of it before the server goes once more",
         [&] {
             WaitForMenu();
             server->CutLines();
             elsewhere.emplace(*server, device);
             // The game has to know that the player is elsewhere before the server goes, or this
             // would be the same case as the next.
             WaitUntil(BackendClient::IsPlayerElsewhere);
             server->Kill();
             Ask();
             WaitFor(lostConnection, 20);
             server->Restart();
         }},
        {"he logs in there once the server is back", goElsewhere},
        {"and the server has started anew since", [&] { goElsewhere(), server->Restart(); }},
        {"and the server no longer knows this game's session", [&] {
             goElsewhere();
             // Deletes the sessions that have lost their player, this game's among them, so the
             // server can no longer tell it where he went.
             server->Transact([](ServerTransaction& transaction) {
                 transaction.db.Run("DELETE FROM sessions WHERE has_player = 0");
             });
         }}};
    for (const auto& [name, meanwhile] : cases) {
        SCOPED_TRACE(name);
        server->Restart();
        WaitUntil(GameStateManager::IsReloading);
        WaitUntil([] { return !GameStateManager::IsReloading(); });
        meanwhile();
        // Twice as long as the repetition has in the test above, so a game that still repeated its
        // reload would have closed the popup and taken the player.
        Wait(40);
        EXPECT_TRUE(Sees(lostConnection));
        EXPECT_TRUE(elsewhere->Call(direct::ShowTicket{elsewhere->ticket}).HasPlayer);
        // The button is a clear wish to play here, so this tap may take him back. It also leaves
        // the game in the menu for the next case.
        Tap(tryAgain);
        WaitUntil(GameStateManager::IsReloading);
        WaitForMenu();
    }
    TakeErrors();
}

TEST_F(Reloads, LetNoTapReachTheScreensThatAreGoing) {
    StartInMenu();
    Tap("Bar/Settings");
    Wait(1);
    // The place is noted while the button exists, because the taps come when its screen is already
    // going. Had one got through, the settings would not open as usual at the end.
    Vector2 button = PlaceOf(Find("Content/Achievements"));  // its popup goes first
    GameStateManager::ReloadGame();
    TapAt(button);
    TapAt(button);
    WaitForMenu();
    Tap("Bar/Settings");
    WaitFor("Content/Achievements");
}

TEST_F(Reloads, TheBackKeyLeavesThePopupOpenAlsoUnderAnother) {
    StartInMenu();
    BackendClient::onConnectionLost("");
    WaitFor(lostConnection);
    // The same second popup is opened above the first and closed again, to see that the key also
    // does not reach the one beneath.
    auto cover = std::make_shared<UIForceGameUpdatePopupDM>();
    for (bool isCovered : {false, true}) {
        if (isCovered) UIPopupGroup::Open(cover);
        Wait(1);
        PressKey("Escape");
        Wait(1);
        if (isCovered) UIPopupGroup::Close(TypeOf<UIForceGameUpdatePopupDM>());
        WaitFor(lostConnection);
    }

    Tap(tryAgain);
    WaitUntil(GameStateManager::IsReloading);
    WaitForMenu();
    // Once the popup is gone, the key asks about leaving again.
    PressKey("Escape");
    WaitFor("Leaving?");
}

TEST_F(Reloads, TwoExpiredRequestsReloadOnceAndNoStateIsEnteredMeanwhile) {
    StartInMenu();
    server->Fail("SetTester", Fault::NoSession, TestServer::always);
    Ask();
    Ask();
    WaitUntil(GameStateManager::IsReloading);
    std::vector<GameStateType> states;
    Referable listener;
    // Listening begins when the reload is already running, so the list holds its states alone. The
    // request for a duel in each frame must leave no trace there.
    GameStateManager::Instance()->onStateChanged.Add(&listener,
                                                     [&](GameStateType type) { states.push_back(type); });
    while (GameStateManager::IsReloading()) {
        GameStateManager::GoToState(GameStateType::GamePVP);
        Frames(1);
    }
    server->Mend();
    WaitForMenu();
    Wait(1);
    EXPECT_THAT(states,
                ElementsAre(GameStateType::None, GameStateType::Initializing, GameStateType::MainMenu));
    // One login from the start and one from the reload: the second expired request has not caused
    // another.
    EXPECT_EQ(server->Count("LoginWithDeviceId"), 2);
    TakeErrors();
}

TEST_F(Reloads, MayBreakIntoAnyFrameOfTheStartOrOfATransition) {
    StartInMenu();
    Wait(0.5);
    Reload();
    size_t objects = ObjectCount();
    // Breaks off a start after 0, 3, 6 and so on up to 57 frames. Up to 18 frames the way into a
    // duel is broken off as well.
    for (int frames = 0; frames < 60; frames += 3) {
        SCOPED_TRACE(frames);
        GameStateManager::ReloadGame();
        Frames(frames);
        Reload();
        if (frames > 18) continue;  // the transition is over by then
        GameStateManager::GoToState(GameStateType::GamePVP);
        Frames(frames);
        Reload();
        EXPECT_FALSE(Scenes::Find("GameplayPVP") || Scenes::Find("UIGameplayPVP"));
        // The baseline was taken before the loop, so the allowance of ten covers all rounds
        // together and not each of them.
        EXPECT_LE(ObjectCount(), objects + 10) << "a duel may leave a helper or two";
    }
}

TEST_F(Reloads, TwentyLeaveNoMoreThanOne) {
    auto reload = [&] {
        Reload();
        Wait(0.2);
        // A new vector gives its memory back, whereas clear() would keep the capacity and let the
        // log of requests count as growth.
        server->received = std::vector<TestServer::Received>();
        server->Restart();  // it lives in this process too, and its caches would count
    };
    StartInMenu();
    reload();
    reload();  // lists have grown to their size
    size_t objects = ObjectCount(), bytes = __sanitizer_get_current_allocated_bytes();
    for (int i = 0; i < 20; ++i) reload();
    EXPECT_EQ(ObjectCount(), objects);
    EXPECT_EQ(BackendClient::PendingCount(), 0u);
    // The difference is taken in double because it can be negative, which would wrap around in
    // size_t.
    EXPECT_LT(double(__sanitizer_get_current_allocated_bytes()) - double(bytes), 4000);

    // Whoever listens twice reports twice.
    size_t screens = Names("screen").size();
    GameStateManager::GoToState(GameStateType::None, true);
    auto shown = Names("screen");
    // Skips the records from before. A single "Loading" shows that twenty reloads have left no
    // second listener behind.
    EXPECT_THAT(std::vector(shown.begin() + long(screens), shown.end()), ElementsAre("Loading"));
}

TEST_F(Reloads, FollowAPauseOfMoreThanAMinuteOfAPlayerWhoIsLoggedIn) {
    // Moves the clock while the app is paused and looks right after it resumes, so the reload has
    // to be decided at that moment. The hours shift local time alone: with 5 seconds and 1 hour,
    // local time jumps by 3605 seconds but UTC by only 5.
    auto reloadsAfter = [](double seconds, double hoursOfSummerTime = 0) {
        App::SetPaused(true);
        DateTime::SetClock(DateTime::UtcNow().AddSeconds(seconds), TimeSpan::Hours(hoursOfSummerTime));
        App::SetPaused(false);
        return GameStateManager::IsReloading();
    };
    DateTime::SetClock(DateTime::UtcNow(), {});
    Launch();
    Frames(1);
    EXPECT_FALSE(reloadsAfter(600)) << "nobody is logged in";
    WaitForMenu();
    // The limit is a full minute that still passes: 60 does not reload and 61 does. A clock set
    // back by 61 seconds counts like one that ran ahead.
    EXPECT_FALSE(reloadsAfter(60));
    EXPECT_FALSE(reloadsAfter(5, 1)) << "the clocks have changed";
    EXPECT_TRUE(reloadsAfter(61));
    WaitForMenu();
    EXPECT_TRUE(reloadsAfter(-61));
}
