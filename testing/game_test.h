#pragma once
#include "backend/backend_client.h"
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "engine/app/input.h"
#include "platform/analytics_service.h"
#include "platform/games_service.h"
#include "platform/social_network.h"
#include "profile/tutorial_controller.h"
#include "testing/game_driver.h"
#include "testing/served_test.h"

// The whole game with its server, played as a player does:
//
//     TEST_F(Shop, SellsCoins) {
//         StartInMenu();
//         Tap("PageBar/Shop");
//         WaitFor("Coins");
//
// To begin with a certain account: StartInMenu(), server->WithAccount(...), Reload().
class GameTest : public Served<EngineTest>, public GameDriver {
protected:
    void StartInMenu() {
        Launch();
        WaitForMenu();
    }
    void Reload() {
        GameStateManager::ReloadGame();
        WaitForMenu();
    }
    // Ends the program, and launches it again on the same data folder.
    void Relaunch() {
        App::Options options{.headless = true,
                             .contentFolder = App::ContentFolder(),
                             .dataFolder = App::DataFolder(),
                             .cacheFolder = App::CacheFolder()};
        App::Stop();
        App::Start(options);
        server->ServeGame();
        Launch();
    }

    void TearDown() override {
        Served::TearDown();
        TutorialController::isSkipped = true;
        SocialNetwork::instance = nullptr;
        GamesService::instance = nullptr;
        AnalyticsService::SetInstance(nullptr);
    }
};
