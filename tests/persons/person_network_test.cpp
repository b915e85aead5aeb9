/*
 * Runs the headless game against the test server and checks what becomes of a player's account,
 * money and key file when he connects, logs out, cancels, or starts again on the same or another
 * data folder. A test drives the dialog by taps from the login screen or the settings, waits for
 * the link or the reload that follows, and then reads the account. PersonFile works on the folder
 * of the current launch, so a path or key that is needed later must be taken before LaunchIn moves
 * on.
 */
#include "engine/draw/texture.h"
#include "engine/ui/image.h"
#include "platform/facebook_platform.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile_settings.h"
#include "screens/common/start_popups.h"
#include "services/login/login_calls.h"
#include "services/login/login_manager.h"
#include "tests/persons/persons_test.h"

namespace fs = std::filesystem;

TEST_F(PersonsTest, ConnectingPaysOnceAndTheKeyBringsTheAccountBack) {
    StartInMenu();
    const std::string player = PlayerId();
    const int bucks = Bucks();
    TapInSettings("Connect with friends");
    JoinAs("Ada Lovelace");
    WaitForLink();
    EXPECT_EQ(Bucks(), bucks + 25);
    EXPECT_EQ(UserProfile::Current()->DisplayName(), "Ada");

    LaunchIn("data");  // being logged in lasts
    WaitForMenu();
    EXPECT_EQ(PlayerId(), player);

    TapInSettings("Log out of the network");
    WaitForReload();
    EXPECT_NE(PlayerId(), player);
    LaunchIn("data");  // and so does being logged out
    WaitForMenu();
    EXPECT_NE(PlayerId(), player);
    // The new guest has the first amount again, without the 25, so the 25 found below can only
    // belong to the account that came back.
    EXPECT_EQ(Bucks(), bucks);

    TapInSettings("Connect with friends");
    // The kept key makes the dialog offer its owner. His account is another than the guest's, so
    // the game changes to it by a reload.
    Tap("Continue as Ada Lovelace");
    WaitForReload();
    WaitForMenu();
    EXPECT_EQ(PlayerId(), player);
    EXPECT_EQ(Bucks(), bucks + 25);
}

TEST_F(PersonsTest, ANameOpensNoAccountButACopiedKeyFileDoes) {
    Launch();
    ConnectAs("Ada");
    // The path is taken now, because after the next launch PersonFile::Path names a file in
    // another folder.
    const std::string ada = PlayerId(), keyFile = PersonFile::Path();

    LaunchIn("namesake");
    ConnectAs("Ada");
    EXPECT_NE(PlayerId(), ada);

    LaunchIn("other machine");
    WaitForStartUp();
    // copy_file throws when the target exists or its folder is missing, so it runs after the
    // start-up on a data folder without a key, and before the tap that opens the dialog.
    fs::copy_file(keyFile, PersonFile::Path());
    Tap("Buttons/Social");
    Tap("Continue as Ada");
    WaitForReload();
    WaitForMenu();
    EXPECT_EQ(PlayerId(), ada);
}

// All is read anew once the menu rests, and the dialog's answer comes a frame after that has closed.
TEST_F(PersonsTest, ADialogIsAnsweredAlsoAfterTheServersRestart) {
    StartInMenu();
    const Ref<Object> before = Find("Bar/Settings");
    Tap("PageBar/Community");
    Tap("Tabs/Network");
    Tap("Connect with friends");
    server->Restart();
    Wait(5);
    JoinAs("Ada");
    Input::FeedTouch(1, TouchPhase::Began, {1, 1});  // a double click
    App::Frame(0.25);                                // for a slow disk had to take the key
    Input::FeedTouch(1, TouchPhase::Ended, {1, 1});
    WaitUntil([&] { return !before; }, "the reload");
    WaitForMenu();
    EXPECT_TRUE(UserProfile::FacebookLinked);
}

TEST_F(PersonsTest, ALinkWhoseAnswerWasLostHoldsAllTheSame) {
    for (bool triesAgain : {false, true}) {
        SCOPED_TRACE(triesAgain);
        // A folder for each round keeps the second from starting with the account that the first
        // has linked.
        const std::string data = Concat("data ", triesAgain);
        LaunchIn(data);
        WaitForMenu();
        const std::string player = PlayerId();
        // The server makes the link but its answer is lost, so the game reports a failure for
        // something that has been done.
        server->Fail("LinkSocialToken", Fault::LostAfter);
        TapInSettings("Connect with friends");
        JoinAs("Ada");
        WaitFor("Something went wrong. Please try again.", 15);
        if (triesAgain) {
            TapInSettings("Connect with friends");
            WaitForLink();
        }
        for (int start = 0; start < 3; ++start) {
            LaunchIn(data);
            WaitForMenu();
            Wait(0.5);
            EXPECT_EQ(PlayerId(), player) << start;
            EXPECT_TRUE(UserProfile::FacebookLinked && LoginManager::UseFacebookToLogin());
        }
    }
}

TEST_F(PersonsTest, TheTitleNamesWhoIsKnownToThisServerAndGoldenIsHisButton) {
    const KeptPerson ada{"0123ABCD", "Ada", std::string(64, 'a')},
        bea{"0123ABCE", "Bea", std::string(64, 'b')};
    Launch();
    WaitFor(guestButton);
    EXPECT_EQ(TextOf("Buttons/Social"), "Log in with friends");
    fs::create_directories(fs::path(PersonFile::Path()).parent_path());
    // A valid person under another file name: the first round still expects the plain login, so he
    // isn't taken for the player's own.
    WriteFile(fs::path(PersonFile::Path()).parent_path() / "elsewhere.person", ToJson(ada));
    for (const char* named : {"Log in with friends", "Continue as Ada", "Continue as Bea"}) {
        GameStateManager::ReloadGame();
        WaitForReload();
        WaitFor("Buttons/Guest");
        EXPECT_EQ(TextOf("Buttons/Social"), named);
        EXPECT_EQ(TextOf("Buttons/Guest"), PersonFile::Read() ? "Start anew as a guest" : guestButton);
        Object *social = Find("Buttons/Social"), *guest = Find("Buttons/Guest");
        // The button with the greater y counts as first. That is the guest's without a key and the
        // social one with it.
        const bool isHisFirst = PlaceOf(social).y > PlaceOf(guest).y;
        EXPECT_EQ(isHisFirst, PersonFile::Read().has_value());
        EXPECT_EQ((isHisFirst ? social : guest)->Get<Image>()->sprite, Sprite::Find("kit/button_gold"));
        EXPECT_EQ((isHisFirst ? guest : social)->Get<Image>()->sprite, Sprite::Find("kit/button_blue"));
        PersonFile::Write(PersonFile::Read() ? bea : ada);
    }

    // With the tutorial behind him this guest's button no longer speaks of starting anew, although
    // Bea's key is still there. The pause lets the setting be stored before the reload.
    UserProfile::Current()->Settings->SetPVPTutorialEnded(1);
    Wait(0.2);
    GameStateManager::ReloadGame();
    WaitForReload();
    WaitFor("Buttons/Guest");
    EXPECT_EQ(TextOf("Buttons/Guest"), guestButton) << "this guest goes on with what he has";
}

// The player's own hands may put one in the place of another.
TEST_F(PersonsTest, EverybodysKeyStaysInTheFolder) {
    std::map<std::string, std::string> players;  // account by name
    std::map<std::string, std::string> ids;
    auto connectAs = [&](const std::string& name) {
        ConnectAs(name);
        players[name] = PlayerId();
        ids[name] = PersonFile::Read()->Id;
    };
    LaunchIn("elsewhere");
    connectAs("Bob");
    const std::string bobsKey = ReadFile(PersonFile::Path());

    LaunchIn("data");
    connectAs("Anna");
    LoginManager::UnlinkFacebook();
    WaitForReload();
    connectAs("Zoe");

    const std::string keyFile = PersonFile::Path();
    auto comeBackAs = [&](const std::string& name) {
        SCOPED_TRACE(name);
        LaunchIn("data");
        // The key file was exchanged before the launch, so the start finds a key that doesn't fit
        // the last login and asks instead of logging in.
        WaitFor("Continue as " + name);
        Wait(20);  // he takes his time
        EXPECT_FALSE(Sees(lostConnection));
        Tap("Continue as " + name);
        WaitForMenu();
        EXPECT_EQ(PlayerId(), players[name]);
    };
    // The rename overwrites Zoe's key in the main file and leaves no file under Anna's id. The
    // loop below still finds both under their ids, so a key in use must also have a file of its
    // own.
    fs::rename(keyFile + "." + ids["Anna"], keyFile);
    comeBackAs("Anna");
    WriteFile(keyFile, bobsKey);
    comeBackAs("Bob");
    for (const char* name : {"Zoe", "Anna", "Bob"}) {
        fs::copy_file(keyFile + "." + ids[name], keyFile, fs::copy_options::overwrite_existing);
        comeBackAs(name);
    }
}

TEST_F(PersonsTest, TheKeyIsInItsOwnersFilesAndNowhereElse) {
    Launch();
    ConnectAs("Ada");
    const KeptPerson first = *PersonFile::Read();
    LoginManager::UnlinkFacebook();
    WaitForReload();
    ConnectAs("Grace");
    const KeptPerson second = *PersonFile::Read();
    const std::string keyFile = PersonFile::Path();

    network->answers.fail = true;  // errors don't repeat the query
    FacebookPlatform::Instance()->fbLocalUser->LoadFriends([](bool) {});
    Wait(0.1);
    LaunchIn("data");
    WaitForMenu();

    EXPECT_THAT(ReadFile(keyFile), HasSubstr(second.Key));
    EXPECT_THAT(ReadFile(keyFile + "." + first.Id), HasSubstr(first.Key)) << "the old file is set aside";
    App::Stop();
    std::string elsewhere;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        // The prefix takes in the key file and those set aside beside it. What remains after
        // masking the owner's rights must be nothing: 0600 passes, 0644 leaves 0044 and fails.
        if (entry.path().string().starts_with(keyFile))
            EXPECT_EQ(entry.status().permissions() & ~fs::perms::owner_all, fs::perms::none) << entry.path();
        else
            elsewhere += ReadFile(entry.path());
    }
    // These lines prove that the log was really read. Without them the search for the keys could
    // pass on an empty text.
    for (const char* logged : {"Facebook login success", "Getting friends Error"})
        ASSERT_TRUE(elsewhere.find(logged) != elsewhere.npos) << "the log is among them: " << logged;
    for (const std::string& secret : {first.Key, second.Key, std::string("access_token")})
        EXPECT_TRUE(elsewhere.find(secret) == elsewhere.npos) << secret;
    App::Start({.headless = true});
}

TEST_F(PersonsTest, NothingIsLinkedWhenTheDiskRefusesTheKey) {
    StartInMenu();
    const std::string player = PlayerId();
    TapInSettings("Connect with friends");
    WaitFor("New/Join");
    // A folder with something in it can't be replaced by a file. It is made once the dialog is
    // open, so that only the writing of the new key meets it.
    fs::create_directories(PersonFile::Path() + "/in the way");
    JoinAs("Ada");
    WaitForReload();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Facebook Error")));
    // The key has to be on the disk before the account is tied to it, or the account would hang on
    // a key that nobody holds.
    EXPECT_EQ(server->Count("LinkSocialToken"), 0);
    EXPECT_EQ(PlayerId(), player);
}

TEST_F(PersonsTest, AStartWithoutTheKeyFileGoesOnAsAGuest) {
    Launch();
    ConnectAs("Ada");
    // The file with the ending .copy goes too, so that no second file can supply the key.
    for (const char* ending : {"", ".copy"}) fs::remove(PersonFile::Path() + ending);
    LaunchIn("data");
    WaitForReload();
    WaitFor(guestButton);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("holds no person's key")));
}

TEST_F(PersonsTest, TheDialogStaysThroughRefusalsAndSilence) {
    Launch();
    Tap("Buttons/Social");
    JoinAs("Al");
    WaitFor("A name has 3 to 16 characters.");
    server->Refuse("CreatePerson", ErrorCode::AccountNotFound, 1);
    // The field has kept its text and the focus: Al, two characters and refused, becomes Alan.
    Input::FeedText("an");  // he types on
    Wait(0.1);
    Tap("New/Join");
    WaitFor("Too many newcomers from your network today. Try tomorrow.");
    server->Fail("CreatePerson", Fault::ErrorBefore);
    Tap("New/Join");
    WaitFor("The server does not answer. Try again.");

    // The answer comes while another popup covers it.
    server->Delay("CreatePerson", 1);
    network->answers.extraFrames = 30;
    Tap("New/Join");
    // The dialog is covered while the answer is delayed. It must take the link all the same and be
    // gone once the cover is closed.
    UILostConnectionPopup::Open();
    WaitForLink();
    UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>());
    WaitForMenu();
    WaitUntil([] { return !UIPopupGroup::IsPopupOpen(); });
    EXPECT_EQ(UserProfile::Current()->DisplayName(), "Alan");
}

TEST_F(PersonsTest, OnlyThePlayerCancels) {
    StartInMenu();
    TapInSettings("Connect with friends");
    WaitFor("New/Join");
    UIPopupGroup::CloseAll();  // as for a friend's duel
    Wait(1);
    EXPECT_FALSE(PlayFabLoginCalls::fbLoginCancelled);

    for (bool byKey : {false, true}) {
        // The flag is static and stays set from the round before.
        PlayFabLoginCalls::fbLoginCancelled = false;
        TapInSettings("Connect with friends");
        WaitFor("New/Join");
        byKey ? PressKey("Escape") : Tap("Person Login/Window/Close");
        WaitForReload();
        WaitForMenu();
        EXPECT_TRUE(PlayFabLoginCalls::fbLoginCancelled);
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Login cancelled by Player")));
    }
}

TEST_F(PersonsTest, TheBackKeyAlsoCancelsBeforeTheFirstLesson) {
    TutorialController::isSkipped = false;
    Launch();
    WaitForStartUp();
    Tap("Buttons/Social");
    WaitFor("New/Join");
    PressKey("Escape");
    WaitForReload();
    EXPECT_TRUE(PlayFabLoginCalls::fbLoginCancelled);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Login cancelled by Player")));
}

TEST_F(PersonsTest, AKeyThatTheServerDoesNotKnowLeadsBackToTheDialog) {
    PersonFile::Write({"0123ABCD", "<b>Ghost", std::string(64, 'a')});
    StartInMenu();
    TapInSettings("Connect with friends");
    Tap("Known/Continue");
    WaitUntil([&] { return !errors.empty(); });
    EXPECT_THAT(TakeErrors(), ElementsAre("InvalidFacebookToken"));
    TapInSettings("Connect with friends");
    // This needs the field for a new name, so the refused key must no longer be offered.
    JoinAs("Ada");
    WaitForLink();
}

TEST_F(PersonsTest, TheGraphIsAnsweredOnTheDevice) {
    Launch();
    FacebookLocalUser& user = *FacebookPlatform::Instance()->fbLocalUser;
    EXPECT_EQ(user.userName() + user.id() + user.firstName(), "");
    ConnectAs("Ada Lovelace");
    EXPECT_TRUE(user.OnUserLoaded.IsInited());
    EXPECT_EQ(user.id(), PersonFile::Read()->Id);
    EXPECT_EQ(user.firstName() + "|" + user.email(), "Ada|");
    EXPECT_EQ(user.Image->Width(), 200);
    EXPECT_EQ(user.ImageSmaller()->Height(), 128);
    user.Image = Texture::Create(128, 128);
    EXPECT_EQ(user.ImageSmaller(), nullptr);

    // One who is loaded twice, as after a reload in the midst of his login, is told of once.
    bool isLoaded = false;
    user.LoadMe([&](bool) { isLoaded = true; });
    WaitUntil([&] { return isLoaded; });

    // A profile that doesn't come holds up no start.
    network->answers.fail = true;
    Reload();
    EXPECT_THAT(TakeErrors(), ElementsAre("no id in me callback using " + user.id()));
    EXPECT_EQ(user.id(), PersonFile::Read()->Id);
}

TEST_F(PersonsTest, ThePlatformWaitsAMinuteForALogin) {
    for (int seconds : {61, 59}) {
        LaunchIn(Concat("after ", seconds));
        WaitForMenu();
        // An empty optional equals neither true nor false, so the check also fails when
        // Authenticate hasn't answered.
        std::optional<bool> result;
        FacebookPlatform::Activate([&](bool) {
            FacebookPlatform::Instance()->Authenticate([&](bool success) { result = success; });
        });
        Type("New/Name", "Ada");
        // For 61 this makes 120 frames of half a second, 60 seconds, and for 59 it makes 116, 58
        // seconds. With the short wait of Type one login comes just after the minute, the other
        // before it.
        Frames(seconds * 2 - 2, 0.5);
        Tap("New/Join");
        Wait(0.5);
        EXPECT_EQ(result, seconds < 60) << seconds;
    }
}

TEST_F(PersonsTest, SharingSaysThatNothingIsSent) {
    StartInMenu();
    std::optional<std::string> error;
    network->FeedShare("https://example.org", [&](const std::string& answer) { error = answer; });
    Tap("OK");
    WaitUntil([&] { return error.has_value(); });
    EXPECT_NE(error, "");
}
