// A monkey plays the whole game against its server, without a window. He taps, drags, shoots, types and
// presses back, while the window is hidden and resized, the line fails, and the program is ended or killed,
// also in the middle of a save. Now and then he calms down, finds the main page and starts something.
//
//     trial_monkey MINUTES [SEED [SEEDS]] [--one-run] [--tell]
//
// MINUTES are the game's, for each seed. A seed fails on a crash, a logged error that monkey/witness.cpp
// doesn't list, a screen with no way on, and belongings that don't outlast the program. With --one-run the
// program is never ended, and must hold no more memory after the last hour than after the first. The same
// arguments play the same game, down to the printed trace; --tell prints every deed and the log.
//
// In every test run: 4 1 2
#include <sys/wait.h>
#include <unistd.h>
#include <cstdio>
#include "base/file.h"
#include "base/guid.h"
#include "base/json.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/tutorial_controller.h"
#include "testing/temporary_folder.h"
#include "trials/monkey/player.h"
#include "trials/monkey/sight.h"
#include "trials/monkey/surroundings.h"
#include "trials/monkey/witness.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
size_t LiveBytes() { return __sanitizer_get_current_allocated_bytes(); }
#else
#include <malloc.h>
size_t LiveBytes() { return mallinfo2().uordblks + mallinfo2().hblkhd; }
#endif

namespace {
constexpr double hour = 3600;
constexpr double allowedGrowth = 1.1;  // screens and sounds that are first met after an hour stay loaded
constexpr int spellsOfARun = 12;       // on average

int savesUntilKill = -1;
std::function<void()> killInSave;

std::string DiaryFile(const Plan& plan) { return plan.folder + "/diary.json"; }

// One life of the program, in a process of its own: nothing but the disk is left of the one before.
class Run {
public:
    Run(const Plan& plan, Diary diary)
        : _plan(plan),
          _diary(std::move(diary)),
          _chance(plan.seed * 1000 + _diary.runs++),
          _server({.dataFolder = plan.folder + "/server", .seed = _chance.Next(1'000'000)}),
          _witness(plan, _diary, _server),
          _surroundings(_server, _witness, _chance.Next()),
          _monkey(_diary, _witness, _surroundings, _chance.Next()) {}

    void Live() {
        killInSave = [this] { Kill(true); };
        _server.ServeGame();
        try {
            Play();
        } catch (const std::exception& fault) {
            _diary.faults.push_back(
                Concat("at ", int(_witness.Played()), " s, ", Sight::Screen(), ": ", fault.what()));
            _diary.isStuck = true;
        }
        savesUntilKill = -1;
        _witness.Tell("quit");
        WriteDiary(false);
        App::Stop();
    }

private:
    const Plan& _plan;
    Diary _diary;
    Random _chance;
    TestServer _server;
    Witness _witness;
    Surroundings _surroundings;
    Monkey _monkey;

    bool Ends(int inSpells) { return !_plan.isOneRun && _chance.Next(inSpells) == 0; }

    void Play() {
        if (Ends(4)) savesUntilKill = _chance.Next(40);
        GameDriver::Launch();
        while (_witness.Played() < _plan.seconds) {
            const bool wasQuitting = App::IsQuitting();
            const double left = _plan.seconds - _witness.Played();
            _monkey.PlayWildly(std::min<double>(left, _chance.Next(5, 150)), !wasQuitting && Ends(2));
            if (App::IsQuitting() && !wasQuitting && Ends(2)) return;
            if (Ends(spellsOfARun)) Kill(false);
            if (Ends(spellsOfARun)) savesUntilKill = _chance.Next(6);
            if (_plan.isOneRun && _witness.Played() >= hour * double(_diary.kibibytes.size() + 1)) Weigh();
            if (_chance.Next(Sight::IsInMatchScene() ? 6 : 2) > 0) continue;
            _monkey.FindMainPage();
            _monkey.StartAMatch();
        }
        savesUntilKill = -1;
        _monkey.FindMainPage();
    }

    // On the main page, and with a server that has just started: it shares this process.
    void Weigh() {
        _monkey.FindMainPage();
        _witness.NoteTrouble();
        _server.Restart();
        _diary.kibibytes.push_back(int(LiveBytes() / 1024));
        std::printf("hour %zu: %d KiB\n", _diary.kibibytes.size(), _diary.kibibytes.back());
    }

    [[noreturn]] void Kill(bool isInASave) {
        savesUntilKill = -1;
        _witness.Tell(isInASave ? "kill in a save" : "kill");
        WriteDiary(isInASave);
        _exit(0);
    }

    void WriteDiary(bool isInASave) {
        _witness.CloseDiary(isInASave);
        WriteFile(DiaryFile(_plan), ToJson(_diary));
    }
};

[[noreturn]] void LiveAndExit(const Plan& plan, const Diary& diary) {
    const int seed = plan.seed * 1000 + diary.runs;
    SharedRandom::Seed(seed);
    Guid::SeedForTests(uint64_t(seed));
    TutorialController::isSkipped = plan.seed % 2 == 1;
    App::Start({.headless = true,
                .contentFolder = BesideProgram("content"),
                .dataFolder = plan.folder + "/data",
                .cacheFolder = plan.folder + "/cache"});
    DateTime::SetClock(DateTime::FromTicks(diary.clock, DateKind::Utc).AddSeconds(5), {});
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    GamesService::instance = std::make_shared<LocalGamesService>();
    Run(plan, diary).Live();
    std::exit(0);  // the sanitizer looks for leaks now
}

Diary PlaySeed(Plan plan) {
    TemporaryFolder folder;
    plan.folder = folder.path;
    Diary diary{.clock = DateTime(2026, 3, 1).AddHours(plan.seed * 31 % 5000).Ticks()};
    while (diary.played < plan.seconds && !diary.isStuck) {
        pid_t run = fork();
        if (run == 0) LiveAndExit(plan, diary);
        int status = -1;
        waitpid(run, &status, 0);
        if (status != 0) {
            diary.faults.push_back(Concat("The run that began at ", int(diary.played), " s has crashed"));
            break;
        }
        FromJson(ReadFile(DiaryFile(plan)), diary = {});
    }
    if (diary.kibibytes.size() > 1 && diary.kibibytes.back() > diary.kibibytes.front() * allowedGrowth)
        diary.faults.push_back("The memory grows");
    return diary;
}

void Report(const std::vector<Diary>& diaries) {
    auto list = [&](const char* title, Diary::Counts Diary::*counts) {
        Diary::Counts sum;
        for (const Diary& diary : diaries)
            for (const auto& [what, count] : diary.*counts) sum[what] += count;
        std::printf("\n%s:", title);
        for (const auto& [what, count] : sum) std::printf(" %s %d,", what.c_str(), count);
        return sum;
    };
    list("Deeds", &Diary::counts);
    list("Calls", &Diary::calls);
    Diary::Counts views = list("Taps on screens", &Diary::views);
    std::printf("\nNo tap on:");
    for (const char* kind : {"UIMenu", "UIPopup"})
        for (const Type* view : TypesDerivedFrom(*FindType(kind)))
            if (std::string name(NameOf(*view)); !views.contains(name)) std::printf(" %s", name.c_str());
    std::printf("\n");
}
}  // namespace

// Every save of the game passes here between its bytes and their final name. No power is lost in this trial,
// so nothing need reach the disk.
extern "C" int fsync(int) {
    if (savesUntilKill >= 0 && savesUntilKill-- == 0) killInSave();
    return 0;
}

int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Plan plan;
    std::vector<int> numbers;
    for (std::string argument : std::vector(arguments + 1, arguments + count)) {
        if (argument == "--one-run")
            plan.isOneRun = true;
        else if (argument == "--tell")
            plan.tellsAll = true;
        else
            numbers.push_back(std::atoi(argument.c_str()));
    }
    auto number = [&](size_t at, int fallback) { return at < numbers.size() ? numbers[at] : fallback; };
    plan.seconds = 60.0 * number(0, 30);

    bool hasFailed = false;
    std::vector<Diary> diaries;
    for (plan.seed = number(1, 1); plan.seed < number(1, 1) + number(2, 1); ++plan.seed) {
        const Diary& diary = diaries.emplace_back(PlaySeed(plan));
        std::printf("seed %d: %.1f minutes in %d runs, trace %08x\n", plan.seed, diary.played / 60,
                    diary.runs, diary.trace);
        for (const std::string& fault : diary.faults) std::printf("  FAILED %s\n", fault.c_str());
        hasFailed |= !diary.faults.empty();
    }
    Report(diaries);
    return hasFailed;
}
