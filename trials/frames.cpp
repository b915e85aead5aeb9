// xvfb-run -a -s "-screen 0 600x1000x24" build/release/trial_frames [CHAPTER ...]
// Plays in a window up to the fullest duel and mission (the chapter "play"), and then walks through every
// screen. Tells for each, with the way to it, what its frames cost, the graphics driver's share included, and
// the most memory so far. Fails when a limit is missed. The figures mean something only in a release build on
// a quiet machine. The server runs in this process, and counts too.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <numeric>
#include <thread>
#include "base/file.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/objects/object.h"
#include "engine/scenes/scene.h"
#include "match/aiming/ai.h"
#include "match/aiming/shoot_handler.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "protocol/player/duels.h"
#include "protocol/player/record_keys.h"
#include "pve/gameplay_controller_pve.h"
#include "pvp/game_pvp_game_state.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"
#include "testing/game_driver.h"
#include "testing/mission_driver.h"
#include "testing/screen_walk.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr double longestMean = 1000.0 / 60, longestFrame = 50;  // milliseconds
constexpr double mostMemory = 250;                              // MiB
constexpr size_t framesOfASecond = 60;
constexpr double timeOnAScreen = 0.4;  // seconds
constexpr const char* fullestMission = "Level60";

double PeakMemory() {
    std::string status = ReadFile("/proc/self/status");
    return std::stod(status.substr(status.find("VmHWM:") + 6)) / 1024;
}

// Times every frame outside the loading screen, and not what the trial does between two of them.
class FrameWatch : public Behaviour {
public:
    std::vector<double> frames;  // milliseconds

    Routine Watch() {
        for (;;) {
            App::Post([self = Ref(this)] {  // the first thing in a frame
                if (self) self->_start = Clock::now();
            });
            co_await EndOfFrame{};
            std::chrono::duration<double, std::milli> taken = Clock::now() - _start;
            const bool wasStarting = std::exchange(_isStarting, Scenes::Find("UILogin") != nullptr);
            if (!wasStarting && !GameDriver::Sees("Common/LoadingScreen")) frames.push_back(taken.count());
            std::this_thread::sleep_until(_start + std::chrono::duration<double>(GameDriver::frameTime));
        }
    }

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point _start = Clock::now();
    bool _isStarting = true;  // the start's picture stays in the window until the next one is drawn
};

double MeanOfSlowestSecond(const std::vector<double>& frames) {
    const size_t count = std::min(frames.size(), framesOfASecond);
    double most = 0;
    for (size_t first = 0; first + count <= frames.size(); ++first) {
        const auto begin = frames.begin() + long(first);
        most = std::max(most, std::accumulate(begin, begin + long(count), 0.0));
    }
    return most / double(count);
}

class Report {
public:
    bool isMet = true;

    Report() {
        std::printf("%-32s %7s %15s %14s %5s\n", "milliseconds", "frames", "slowest second", "slowest frame",
                    "MiB");
    }

    void Tell(const std::string& screen) {
        if (!_watch) {
            _watch = Object::Create("FrameWatch")->Add<FrameWatch>();
            _watch->object->SurviveSceneLoads();
            _watch->StartRoutine(_watch->Watch());
        }
        GameDriver::Wait(timeOnAScreen);
        const std::vector<double> frames = std::exchange(_watch->frames, {});
        if (frames.empty()) return;  // the loading screen
        const double mean = MeanOfSlowestSecond(frames), slowest = std::ranges::max(frames),
                     memory = PeakMemory();
        const bool holds = mean <= longestMean && slowest <= longestFrame && memory <= mostMemory;
        std::printf("%-32s %7zu %15.1f %14.1f %5.0f%s\n", screen.c_str(), frames.size(), mean, slowest,
                    memory, holds ? "" : "  MISSED");
        std::fflush(stdout);
        isMet &= holds;
    }

private:
    Ref<FrameWatch> _watch;
};

// What a player of long standing has in memory: all pages, and both kinds of match.
class LongPlay : GameDriver, MissionDriver {
public:
    explicit LongPlay(Report& report) : _report(report) {
        App::Start({.contentFolder = {}, .dataFolder = _folder.path, .cacheFolder = _folder.path});
        _server.emplace().ServeGame();
        TutorialController::isSkipped = true;
    }
    ~LongPlay() { App::Stop(); }

    void Play() {
        Launch();
        WaitForMenu();
        _server->WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
            account.AddBalance("SC", 100000);
            account.SetRecord(PlayerDataType::ArenasProgress, std::vector<ArenaProgress>{{"arena_5", true}});
        });
        _report.Tell("play: the start");
        for (const char* page : {"Shop", "Inventory", "Leaderboards", "Community", "Main"})
            Tap(Concat("PageBar/", page)), Wait(0.5);
        for (const char* popup : {"Bar/Settings", "Bar/Profile", "Content/Duel", "Content/Missions"})
            Tap(popup), Wait(0.5), PressKey("Escape"), Wait(0.6);
        _report.Tell("play: the menus");
        PlayFullestDuel();
        PlayFullestMission();
    }

private:
    Report& _report;
    TemporaryFolder _folder;
    std::optional<TestServer> _server;

    // Every turn of the player's ends with his skill, where he has one.
    static void PlayMatch(Ref<GameplayController> match, double seconds) {
        for (double time = 0; time < seconds && !match->HasEnded(); time += frameTime) {
            App::Frame(frameTime);
            PlayerController* player = match->LocalPlayerController();
            if (!player || !player->HasTurn() || player->shootHandler->Status() != ShootState::CanShoot)
                continue;
            player->shootHandler->MakeLocalShoot(player->autoShooter->ComputeShootAngle());
            if (SkillPVP* skill = player->CurrentSkill()) player->SetDamageDone(skill->DamageRequired());
        }
    }

    void PlayFullestDuel() {
        GamePVPGameState::defaultArena = "arena_5";
        GamePVPGameState::SelectDefaultArena();
        Lineup::Pick("orvex:10,tivanty:10");
        GameStateManager::GoToState(GameStateType::GamePVP);
        Ref<GameplayControllerPVP> duel;
        WaitUntil([&] { return (duel = Scenes::FindFirst<GameplayControllerPVP>()) && duel->IsRunning(); },
                  "a duel", 60);
        _report.Tell("play: the search");
        PlayMatch(duel.Get(), 50);
        _report.Tell("play: the fullest duel");
        if (!duel->HasEnded()) duel->Surrender();
        WaitFor("QuitResults", 30);
        Tap("QuitResults");
        WaitForMenu();
        _report.Tell("play: results and way back");
        UIPopupGroup::CloseAll();
    }

    void PlayFullestMission() {
        Enter(1, LevelData::Load(fullestMission));
        Tap("Boosters/Window/Content/Play");
        PlayMatch(Mission(), 25);
        _report.Tell("play: the fullest mission");
    }
};
}  // namespace

int main(int count, char** arguments) try {
    setenv("ALSOFT_DRIVERS", "null", 0);  // sounds take their memory also without a sound card
    std::vector<std::string_view> chapters(arguments + 1, arguments + count);
    if (chapters.empty()) {
        chapters = ScreenWalk::Chapters();
        chapters.insert(chapters.begin(), "play");  // before any duel, whose prompts would stand in its way
    }
    Report report;
    const ScreenWalk walk{.headless = false,
                          .onScreen = [&](const std::string& screen) { report.Tell(screen); }};
    for (std::string_view chapter : chapters) chapter == "play" ? LongPlay(report).Play() : walk.Go(chapter);
    return report.isMet ? 0 : 1;
} catch (const std::exception& fault) {
    std::printf("FAILED. %s\n", fault.what());
    return 2;
}
