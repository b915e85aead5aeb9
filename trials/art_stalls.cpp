// xvfb-run -a build/release/trial_art_stalls
// Plays through the whole game in a window, and tells for each stretch the longest that reading art held up a
// frame. Fails when that took more than half a frame while no loading screen was up.
#include <cstdio>
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/draw/atlas.h"
#include "engine/objects/object.h"
#include "engine/scenes/scene.h"
#include "match/aiming/ai.h"
#include "match/aiming/shoot_handler.h"
#include "match/player_controller.h"
#include "pve/gameplay_controller_pve.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"
#include "testing/mission_driver.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

namespace {
// The limit is compared with the worst single frame of a stretch, not with a sum over its frames.
constexpr double longestStall = 8;  // milliseconds
constexpr double longFrame = 0.25;  // seconds; few frames leave little time to read ahead
constexpr int framesOfAMatch = 400;

// Reads a running total once a frame and books each rise under one of two maxima. Tour::Tell takes
// both and sets them back to zero, so that each stretch starts afresh.
class StallWatch : public Behaviour {
public:
    double inPlay = 0, whileLoading = 0;  // milliseconds

    Routine Watch() {
        for (double before = Atlas::MillisecondsReading();;) {
            co_await EndOfFrame{};
            // The total only counts up, so a frame's share is the difference. From 100 to 112 the
            // stall is 12, and 112 becomes the next starting point.
            double now = Atlas::MillisecondsReading(), stall = now - std::exchange(before, now);
            // A stall no longer than the smaller maximum can raise neither, so the search through
            // the scenes is spared. With 3 in play and 20 while loading, a stall of 2 stops here
            // and one of 5 goes on.
            if (stall <= std::min(inPlay, whileLoading)) continue;
            bool isLoading = GameDriver::Sees("Common/LoadingScreen") || Scenes::Find("UILogin");
            double& longest = isLoading ? whileLoading : inPlay;
            longest = std::max(longest, stall);
        }
    }
};

class Tour : GameDriver, MissionDriver {
public:
    bool isMet = true;

    Tour() {
        _watch = Object::Create("StallWatch")->Add<StallWatch>();
        // Tell reads the watch through the whole tour, across every change of scene.
        _watch->object->SurviveSceneLoads();
        _watch->StartRoutine(_watch->Watch());
    }

    void Play() {
        std::printf("%-24s %8s %8s\n", "milliseconds", "in play", "loading");
        Launch();
        WaitForMenu();
        Tell("the start");
        for (const char* page : {"Shop", "Inventory", "Leaderboards", "Community", "Main"})
            Visit(Concat("PageBar/", page));
        // Back comes after Tell, so what closing a popup costs is booked to the stretch that
        // follows.
        for (const char* popup : {"Bar/Settings", "Bar/Profile"}) Visit(popup), Back();
        Visit("Content/Duel"), Back();
        PlayDuel();
        PlayMission();
    }

private:
    Ref<StallWatch> _watch;

    // Closes a stretch. Only the time in play is judged; the loading time is just printed. One
    // missed stretch leaves isMet false for the rest of the tour.
    void Tell(const std::string& stretch) {
        double inPlay = std::exchange(_watch->inPlay, 0);
        std::printf("%-24s %8.1f %8.1f%s\n", stretch.c_str(), inPlay, std::exchange(_watch->whileLoading, 0),
                    inPlay > longestStall ? "  MISSED" : "");
        std::fflush(stdout);
        isMet &= inPlay <= longestStall;
    }

    static void Settle() {
        for (int i = 0; i < 4; ++i) App::Frame(longFrame);
    }
    void Visit(const std::string& button) {
        Tap(button);
        Settle();
        Tell(button);
    }
    static void Back() {
        PressKey("Escape");
        Settle();
    }

    // Stops at the latest after 400 frames of a quarter second, which is 100 seconds of the match,
    // whether or not it has ended.
    static void PlayMatch(Ref<GameplayController> match) {
        for (int frame = 0; frame < framesOfAMatch && !match->HasEnded(); ++frame) {
            App::Frame(longFrame);
            PlayerController* player = match->LocalPlayerController();
            if (player && player->HasTurn() && player->shootHandler->Status() == ShootState::CanShoot)
                player->shootHandler->MakeLocalShoot(player->autoShooter->ComputeShootAngle());
        }
    }

    void PlayDuel() {
        GameStateManager::GoToState(GameStateType::GamePVP);
        Ref<GameplayControllerPVP> duel;
        for (int frame = 0; !duel || !duel->IsRunning(); ++frame) {
            // The same 100 seconds are the most that the search may take.
            if (frame == framesOfAMatch) throw std::runtime_error("No duel began");
            App::Frame(longFrame);
            duel = Scenes::FindFirst<GameplayControllerPVP>();
        }
        Settle();
        Tell("the search");
        PlayMatch(duel.Get());
        Tell("a duel");
        // PlayMatch may have stopped at its limit with the duel still going on.
        duel->Surrender();
        WaitFor("QuitResults");
        Settle();
        Tell("its results");
        Tap("QuitResults");
        WaitForMenu();
        Settle();
        Tell("the way back");
        Tap("Payback/Window/Close");
    }

    void PlayMission() {
        Enter(1);
        Tap("Boosters/Window/Content/Play");
        PlayMatch(Mission());
        Settle();
        Tell("a mission");
    }
};
}  // namespace

int main() {
    TemporaryFolder folder;
    App::Start({.contentFolder = {}, .dataFolder = folder.path, .cacheFolder = folder.path});
    // Stays 2 when something throws, which tells a broken tour from a missed limit, which gives 1.
    int status = 2;
    try {
        TestServer server;
        server.ServeGame();
        // The tour and the server live inside the try block, so both are gone before App::Stop.
        Tour tour;
        tour.Play();
        status = tour.isMet ? 0 : 1;
    } catch (const std::exception& fault) {
        std::printf("FAILED. %s\n", fault.what());
    }
    App::Stop();
    return status;
}
