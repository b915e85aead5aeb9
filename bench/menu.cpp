// The main menu with a server in the process: frames up to the vertices that would be drawn.
#include <benchmark/benchmark.h>
#include <unistd.h>
#include <filesystem>
#include "bench/frames.h"
#include "bench/processor_time.h"
#include "engine/scenes/scene.h"
#include "engine/ui/scroll_rect.h"
#include "screens/menu/page_bar.h"
#include "server/backend/persons.h"
#include "server/social/friendship.h"
#include "server/storage/database.h"
#include "services/login/device_id.h"
#include "social/friends_manager.h"
#include "testing/game_driver.h"
#include "testing/test_server.h"

namespace {
// A new player who has arrived on the main page, and has been greeted.
class Menu {
public:
    explicit Menu(const std::function<void(TestServer&)>& prepare = {}) {
        App::Start({.headless = true,
                    .contentFolder = CONTENT_FOLDER,
                    .dataFolder = _folder / "data",
                    .cacheFolder = _folder / "cache"});
        _server.emplace(TestServer::Options{.contentFolder = CONTENT_FOLDER});
        _server->ServeGame();
        if (prepare) prepare(*_server);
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

// The dearest kind: the player and all of them have a person, whose picture is drawn when it is first seen.
void AddFriends(TestServer& server) {
    constexpr int friendCount = 500;
    server.WithAccount(TestPlayer(server, DeviceId::Get()).id, [](Account& own) {
        auto link = [&](int64_t row) {
            int64_t person = Persons::Create(own.Db(), Concat("Friend No.", row)).row;
            own.Db().Run("UPDATE persons SET account = ? WHERE row = ?", row, person);
        };
        link(own.Row());
        for (int row = 2; row <= friendCount + 1; ++row) {
            own.Db().Run("INSERT INTO accounts (row, id, created_at) VALUES (?, ?, 0)", row, ToText(row));
            link(row);
            MakeDirectFriends(own, own.Other(row));
        }
    });
}

// From the first of 500 friends to the last in so many frames, with a report of presence in each. In 50,
// every frame shows new rows only.
void ScrollFriends(benchmark::State& state) {
    Menu menu(AddFriends);
    GameDriver::Tap("PageBar/Community");
    menu.Play(60);
    auto* list = Ref(GameDriver::Find("Duels/List"))->Get<ScrollRect>();
    double slowest = 0;
    int frame = 0;
    for (auto _ : state) {
        double start = MillisecondsOn(CLOCK_THREAD_CPUTIME_ID);
        list->SetVerticalNormalizedPosition(1 - float(++frame) / float(state.max_iterations));
        FriendsManager::Instance()->RecomputeOnlineFriends();
        menu.Play(1);
        slowest = std::max(slowest, MillisecondsOn(CLOCK_THREAD_CPUTIME_ID) - start);
    }
    if (!GameDriver::Sees("Friend No.99")) state.SkipWithError("The last row is not seen");
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(ScrollFriends)->Unit(benchmark::kMillisecond)->Iterations(1000);
BENCHMARK(ScrollFriends)->Unit(benchmark::kMillisecond)->Iterations(50);
}  // namespace
