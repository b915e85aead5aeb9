// xvfb-run -a build/release/trial_start_up [OPTIONS OF THE GAME]
// How late the game's first picture comes beside that of an empty window, how much memory the game takes,
// and what twice the art would add to both memory and frames. Fails when a limit is missed. The figures mean
// something only in a release build.
#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <boost/json/parse.hpp>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>
#include <vector>
#include "base/file.h"
#include "engine/app/app.h"
#include "engine/draw/atlas.h"
#include "engine/draw/texture.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {
constexpr double latestRatio = 2.5;
constexpr double mostMemory = 250;     // MiB
constexpr double longestReading = 16;  // milliseconds: a frame
constexpr int runs = 9;
constexpr auto playTime = 8s;  // before memory is measured
constexpr double mebibyte = 1 << 20;

struct Run {
    double milliseconds, memory;  // until the first picture; the most MiB that it has held
};

double PeakMemory(pid_t program) {
    std::string status = ReadFile(Concat("/proc/", program, "/status"));
    return std::stod(status.substr(status.find("VmHWM:") + 6)) / 1024;
}

Run Measure(std::vector<std::string> command, Clock::duration stay) {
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
    while (said.find("The first picture is shown") == said.npos) {
        ssize_t count = read(output[0], buffer, sizeof buffer);
        if (count <= 0) throw std::runtime_error(command[0] + " showed no picture\n" + said);
        said.append(buffer, size_t(count));
    }
    Run run{std::chrono::duration<double, std::milli>(Clock::now() - start).count(), 0};

    std::jthread listener([&] {  // a full pipe would hold the program up
        while (read(output[0], buffer, sizeof buffer) > 0) continue;
    });
    std::this_thread::sleep_for(stay);
    run.memory = PeakMemory(program);
    kill(program, SIGTERM);
    waitpid(program, nullptr, 0);
    listener.join();
    close(output[0]);
    return run;
}

double Median(std::vector<double> values) {
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

// Shows every picture twice under two places, one after the other, as a player who visits all screens of a
// game with twice the art would. The time is the longest that one picture held a frame up.
Run ShowTwiceTheArt() {
    constexpr int framesForEach = 4;
    App::Start({});
    std::string folder = App::ContentFolder() + "/art/";
    boost::json::value list = boost::json::parse(ReadFile(folder + "sprites.json"));
    Run most{0, 0};
    for (int round = 0; round < 2; ++round) {
        for (const auto& [name, entry] : list.at("sprites").as_object()) {
            double start = Atlas::MillisecondsReading();
            Atlas::Add(Atlas::Picture::From(entry, folder)).texture->Bind();
            most.milliseconds = std::max(most.milliseconds, Atlas::MillisecondsReading() - start);
            most.memory = std::max(most.memory, double(Atlas::BytesInUse()) / mebibyte);
            for (int i = 0; i < framesForEach; ++i) App::Frame(1.0 / 60);
        }
    }
    App::Stop();
    return most;
}

bool Tell(const char* what, double value, double limit) {
    std::printf("%-52s %6.1f  (at most %g)%s\n", what, value, limit, value > limit ? "  MISSED" : "");
    return value <= limit;
}
}  // namespace

int main(int count, char** arguments) try {
    std::string data = std::filesystem::temp_directory_path() / Concat("brickvolley-start-up-", getpid());
    setenv("XDG_DATA_HOME", data.c_str(), 1);  // a server of its own
    std::vector<std::string> game{BesideProgram("brickvolley"), "--verbose", "--data", data};
    game.insert(game.end(), arguments + 1, arguments + count);
    std::vector<std::string> empty{BesideProgram("empty_window")};

    // The first runs also fill the caches of the disk and of the shader compiler.
    double emptyMemory = Measure(empty, 0s).memory, gameMemory = Measure(game, playTime).memory;
    std::vector<double> emptyTimes, gameTimes;
    for (int i = 0; i < runs; ++i) {
        emptyTimes.push_back(Measure(empty, 0s).milliseconds);
        gameTimes.push_back(Measure(game, 0s).milliseconds);
    }
    std::filesystem::remove_all(data);
    Run art = ShowTwiceTheArt();

    std::printf("empty window: %.0f ms, %.0f MiB; game: %.0f ms, %.0f MiB; twice the art: %.0f MiB\n",
                Median(emptyTimes), emptyMemory, Median(gameTimes), gameMemory, art.memory);
    bool isMet =
        Tell("first picture, times the empty window's", Median(gameTimes) / Median(emptyTimes), latestRatio);
    isMet &= Tell("MiB of the game", gameMemory, mostMemory);
    isMet &= Tell("MiB of the game with twice the art on top", gameMemory + art.memory, mostMemory);
    isMet &= Tell("milliseconds of the slowest picture to read", art.milliseconds, longestReading);
    return isMet ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
