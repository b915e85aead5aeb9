/*
 * Drives the running game from outside for tests of its surroundings, such as adverts and
 * analytics. The helpers play whole duels and missions by tapping named widgets, and wait until
 * the game has settled before they return, so that calls can be chained. A second group reads back
 * the log files that the game has written in its data folder. These helpers keep no state of their
 * own; they act on the one running app.
 */
#pragma once
#include <boost/json/parse.hpp>
#include <boost/json/value.hpp>
#include <fstream>
#include "config/web_addresses.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "match/aiming/shoot_handler.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "platform/adverts/advert_card.h"
#include "platform/notifications/reminders.h"
#include "pve/gameplay_controller_pve.h"
#include "testing/mission_driver.h"
#include "tests/results/around_duels_test.h"
#include "ui/framework/ui_popup.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The whole game, with a look at what its analytics have written.
class ServicesTest : public AroundDuels, public MissionDriver {
protected:
    using Record = boost::json::object;

    // The provider is a static instance that would outlive the test, so it is cleared, but only
    // after the base has torn the game down.
    void TearDown() override {
        AroundDuels::TearDown();
        AdProvider::SetInstance(nullptr);
    }

    // One JSON object per line, in the order of writing. The file is read afresh on each call; a
    // missing one gives an empty list, while a line that is no JSON object throws.
    static std::vector<Record> Lines(const char* file = "records") {
        std::vector<Record> records;
        std::ifstream lines(Concat(App::DataFolder(), "/analytics/", file, ".jsonl"));
        for (std::string line; std::getline(lines, line);)
            records.push_back(boost::json::parse(line).as_object());
        return records;
    }
    static std::vector<std::string> Names(std::string_view kind, std::string_view containing = "") {
        std::vector<std::string> names;
        for (Record& record : Lines())
            if (record["kind"].as_string() == kind &&
                record["name"].as_string().find(containing) != std::string::npos)
                names.emplace_back(record["name"].as_string());
        return names;
    }
    // The parameters of every event of that name.
    static std::vector<Record> Events(std::string_view name) {
        std::vector<Record> events;
        for (Record& record : Lines())
            if (record["kind"] == "event" && record["name"].as_string() == name)
                events.push_back(record["parameters"].as_object());
        return events;
    }

    static std::string& StoreAddress() { return Resources::FindAsset<WebAddresses>("WebAddresses")->store; }
    static void MoveClock(double hours) { DateTime::SetClock(DateTime::UtcNow().AddHours(hours), {}); }

    void PlayDuel(MatchResult result) {
        BeginDuel();
        // Set before the duel ends; any result other than Win counts as not won.
        Duel()->LocalPlayerController()->Info->SetIsWinner(result == MatchResult::Win);
        EndDuel(result);
        Tap("QuitResults");
        WaitForMenu();
    }
    void WatchAdvert(double seconds) {
        WaitFor("Advert/Close");
        Skip(seconds);
        Tap("Advert/Close");
        WaitUntil([] { return !AdvertCard::IsShown(); }, "the advert's end");
        Wait(0.3);
    }

    // The launcher stands under column 4.
    static void BeginMission(std::vector<LevelWaveData> waves = {{{{ObjectType::Brick, 4, 1, 1}}}},
                             int balls = 5) {
        Enter(1, std::make_shared<LevelData>(LevelData{waves, balls, {0, 5000, 9000}}));
        Tap("Boosters/Window/Content/Play");
        WaitUntil(CanShoot, "the shot");
    }
    static void PlayTurn() {
        Player()->shootHandler->MakeLocalShoot(0);
        // A turn that finishes the mission may give no further shot but opens a popup, so either
        // ends the wait.
        WaitUntil([] { return CanShoot() || UIPopupGroup::IsPopupOpen(); }, "the turn's end");
    }
    static void WaitForMap() {
        WaitUntil([] { return !Mission() && !GameStateManager::IsChanging(); }, "the menu");
        Wait(0.5);
    }
    static void WinMission() {
        BeginMission();
        PlayTurn();
        ClaimMission();
    }
    static void ClaimMission() {
        Tap("Claim");
        // An advert may come between the claim and the map; it has to be closed before the map can
        // be waited for.
        WaitUntil([] { return !Mission() || AdvertCard::IsShown(); });
        if (AdvertCard::IsShown()) Tap("Advert/Close");
        WaitForMap();
    }
};
