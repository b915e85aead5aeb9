/*
 * Lets tests act as the player does, by taps and typed text, through connecting, relaunching and
 * reloading. The two local services are held here and in the game's global instances alike, so a
 * test can change their answers while the game uses them. LaunchIn starts the program anew, and
 * has to serve the game and renew both services before Launch lets the game use them.
 */
#pragma once
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile_inventory.h"
#include "screens/social_network/facebook_login_popup.h"
#include "tests/start/start_test.h"

// The whole game with the stand-ins that the program gives it.
class PersonsTest : public StartTest {
protected:
    std::shared_ptr<PersonNetwork> network;
    std::shared_ptr<LocalGamesService> games;

    void SetUp() override {
        StartTest::SetUp();
        NewStandIns();
    }
    void NewStandIns() {
        SocialNetwork::instance = network = std::make_shared<PersonNetwork>();
        GamesService::instance = games = std::make_shared<LocalGamesService>();
    }

    // Ends the program, and launches it on the data folder of that name.
    void LaunchIn(const std::string& data) {
        App::Options options{.headless = true,
                             .contentFolder = App::ContentFolder(),
                             .dataFolder = folder / data,
                             .cacheFolder = App::CacheFolder()};
        App::Stop();
        App::Start(options);
        server->ServeGame();
        NewStandIns();
        Launch();
    }
    static void WaitForReload() {
        // Sees the reload begin first, for until then the earlier start still counts as finished.
        WaitUntil(GameStateManager::IsReloading, "a reload");
        WaitForStartUp();
    }

    static void Type(std::string_view field, std::string_view text) {
        Tap(field);
        Input::FeedText(text);
        Wait(0.1);
    }
    static void JoinAs(std::string_view name) {
        Type("New/Name", name);
        Tap("New/Join");
    }
    static void TapInSettings(std::string_view button) {
        // An open popup is taken for the settings, which then needn't be opened again.
        if (!UIPopupGroup::IsPopupOpen()) Tap("Bar/Settings");
        Tap(button);
    }
    static void WaitForLink() {
        WaitUntil([] { return UserProfile::FacebookLinked; }, "the link");
        Wait(0.5);
    }
    // From the login screen to the menu.
    static void ConnectAs(std::string_view name) {
        Tap("Buttons/Social");
        JoinAs(name);
        WaitForLink();
        WaitForMenu();
    }
    static int Bucks() { return UserProfile::Current()->Inventory->HardCurrency(); }
};
