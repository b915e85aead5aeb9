// xvfb-run -a build/release/trial_start_up [OPTIONS OF THE GAME]
// How late the game's first picture comes beside that of an empty window, and when a returning player sees
// the main page. Fails when a limit is missed. The figures mean something only in a release build.
#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>
#include <vector>
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "base/file.h"
#include "base/folder_lock.h"
#include "engine/app/app.h"
#include "testing/game_driver.h"
#include "testing/temporary_folder.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {
constexpr double latestRatio = 2.5;
constexpr double latestMainPage = 1500;  // milliseconds
constexpr int runs = 9, returns = 3;

// Milliseconds until the program logs that line.
double Measure(std::vector<std::string> command, std::string_view line = "The first picture is shown") {
    std::vector<char*> arguments;
    for (std::string& argument : command) arguments.push_back(argument.data());
    arguments.push_back(nullptr);
    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");

    Clock::time_point start = Clock::now();
    pid_t program = fork();
    if (program == 0) {
        dup2(output[1], STDERR_FILENO);
        execv(arguments[0], arguments.data());
        _exit(1);
    }
    close(output[1]);
    std::string said;
    char buffer[4096];
    while (said.find(line) == said.npos) {
        ssize_t count = read(output[0], buffer, sizeof buffer);
        if (count <= 0) throw std::runtime_error(Concat(command[0], " never said: ", line, "\n", said));
        said.append(buffer, size_t(count));
    }
    double milliseconds = std::chrono::duration<double, std::milli>(Clock::now() - start).count();

    std::jthread listener([&] {  // a full pipe would hold the program up
        while (read(output[0], buffer, sizeof buffer) > 0) continue;
    });
    kill(program, SIGTERM);
    waitpid(program, nullptr, 0);
    listener.join();
    close(output[0]);
    return milliseconds;
}

double Median(std::vector<double> values) {
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

// Chooses "Play as guest", which is remembered. The server is a real one, so the frames wait for it.
void PlayOnce(const std::string& data) {
    auto waitFor = [](std::string_view thing) {
        auto isThere = [&] { return std::this_thread::sleep_for(16ms), GameDriver::Sees(thing); };
        GameDriver::WaitUntil(isThere, thing);
    };
    App::Start({.headless = true, .contentFolder = {}, .dataFolder = data, .cacheFolder = {}});
    BackendClient::SetRoute(ServerRoute::To(""));
    GameDriver::Launch();
    waitFor("Buttons/Guest");
    GameDriver::Tap("Buttons/Guest");
    waitFor("Content/Duel");
    App::Stop();
    BackendClient::SetRoute(nullptr);
}

// A returning player's game has to start it again.
void WaitForEndOfServer(const std::string& home) {
    while (!FolderLock(home + "/brickvolley-server").IsHeld()) std::this_thread::sleep_for(200ms);
}

bool Tell(const char* what, double value, double limit) {
    std::printf("%-52s %6.1f  (at most %g)%s\n", what, value, limit, value > limit ? "  MISSED" : "");
    return value <= limit;
}
}  // namespace

int main(int count, char** arguments) try {
    TemporaryFolder home;
    setenv("XDG_DATA_HOME", home.path.c_str(), 1);  // a server of its own
    const std::string data = home.path + "/player";
    std::vector<std::string> game{BesideProgram("brickvolley"), "--verbose", "--skip-tutorial", "--data",
                                  data};
    game.insert(game.end(), arguments + 1, arguments + count);
    std::vector<std::string> empty{BesideProgram("empty_window")};

    Measure(empty), Measure(game);  // fills the caches of the disk and of the shader compiler
    std::vector<double> emptyTimes, gameTimes, returnTimes;
    for (int i = 0; i < runs; ++i) {
        emptyTimes.push_back(Measure(empty));
        gameTimes.push_back(Measure(game));
    }
    PlayOnce(data);
    for (int i = 0; i < returns; ++i) {
        WaitForEndOfServer(home.path);
        returnTimes.push_back(Measure(game, "The main menu is shown"));
    }
    WaitForEndOfServer(home.path);

    std::printf("empty window: %.0f ms; game: %.0f ms\n", Median(emptyTimes), Median(gameTimes));
    bool isMet =
        Tell("first picture, times the empty window's", Median(gameTimes) / Median(emptyTimes), latestRatio);
    isMet &= Tell("milliseconds to a returning player's main page", Median(returnTimes), latestMainPage);
    return isMet ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
