// The main menu with a server in the process: frames up to the vertices that would be drawn.
#include <benchmark/benchmark.h>
#include <unistd.h>
#include <filesystem>
#include "bench/frames.h"
#include "engine/scenes/scene.h"
#include "screens/menu/page_bar.h"
#include "testing/game_driver.h"
#include "testing/test_server.h"

namespace {
// A new player who has arrived on the main page, and has been greeted.
class Menu {
public:
    Menu() {
        App::Start({.headless = true,
                    .contentFolder = CONTENT_FOLDER,
                    .dataFolder = _folder / "data",
                    .cacheFolder = _folder / "cache"});
        _server.emplace(TestServer::Options{.contentFolder = CONTENT_FOLDER});
        _server->ServeGame();
        GameDriver::Launch();
        GameDriver::WaitForMenu();
        Play(300);
    }
    ~Menu() {
        App::Stop();
        _server.reset();
        std::filesystem::remove_all(_folder);
    }
    void Play(int frames) {
        while (frames-- > 0) PlayFrame(_batch);
    }

private:
    std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("brickvolley-bench-" + std::to_string(getpid()));
    std::optional<TestServer> _server;
    Batch _batch;
};

void MainPageAtRest(benchmark::State& state) {
    Menu menu;
    for (auto _ : state) menu.Play(1);
}
BENCHMARK(MainPageAtRest)->Unit(benchmark::kMillisecond)->Iterations(2000);

// A frame while the pages slide to the shop and back, with the preparation of each page that arrives.
void Swipe(benchmark::State& state) {
    constexpr int swipeFrames = 20;
    Menu menu;
    auto* bar = Scenes::FindFirst<UITivaneMenuControlPanel>();
    int frame = 0;
    for (auto _ : state) {
        if (frame % swipeFrames == 0) bar->OnShowMenuButtonClick(frame / swipeFrames % 2 ? 2 : 3);
        menu.Play(1);
        ++frame;
    }
}
BENCHMARK(Swipe)->Unit(benchmark::kMillisecond)->Iterations(800);

// Both scenes are loaded and started, and their first frames made, as after a duel.
void EnterMenu(benchmark::State& state) {
    Menu menu;
    for (auto _ : state) {
        state.PauseTiming();
        for (const char* scene : {"UIOutgame", "UITivaneMenu"}) Scenes::Unload(scene);
        menu.Play(3);
        state.ResumeTiming();
        for (const char* scene : {"UITivaneMenu", "UIOutgame"}) Scenes::Load(scene);
        menu.Play(3);
    }
}
BENCHMARK(EnterMenu)->Unit(benchmark::kMillisecond)->Iterations(10);
}  // namespace
