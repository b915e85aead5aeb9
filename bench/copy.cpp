/*
 * Measures how long it takes to copy a ball from a template with two children and references
 * between its behaviours. The template is written to a temporary folder, which then serves as the
 * content of a headless app. Each iteration makes a hundred copies, and clears them away while the
 * clock stands still.
 */
#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include "base/register.h"
#include "engine/app/app.h"
#include "engine/objects/world.h"
#include "engine/scenes/resources.h"

// A ball as the game has it: three objects with six behaviours that know each other.
namespace {
struct Picture : Behaviour {
    Color color;
    Vector2 size;
    int order = 0;
    std::string layer = "Default";
    BOOST_DESCRIBE_CLASS(Picture, (Behaviour), (color, size, order, layer), (), ())
};
struct Flight : Behaviour {
    float speed = 1;
    Ref<Picture> picture, shadow;
    Ref<Object> trail;
    BOOST_DESCRIBE_CLASS(Flight, (Behaviour), (speed, picture, shadow, trail), (), ())
};

void CopyABall(benchmark::State& state) {
    auto folder = std::filesystem::temp_directory_path() / "brickvolley-bench";
    std::filesystem::create_directories(folder / "templates");
    // The stream is a temporary that closes at the end of this statement, so the file is complete
    // before the app starts and looks for it.
    std::ofstream(folder / "templates/Ball.json") << R"({"name": "Ball", "Picture": {"size": [1, 1]},
        "Flight": {"picture": "", "shadow": "Shadow", "trail": "Trail"}, "children": [
        {"name": "Shadow", "Picture": {"color": "#00000080"}, "Flight": {"picture": ".."}},
        {"name": "Trail", "Picture": {}, "Flight": {"trail": "../Shadow"}}]})";
    App::Options options;
    options.headless = true;
    options.contentFolder = folder;
    App::Start(options);
    Object* ball = Resources::Template("Ball");
    std::vector<Object*> copies(100);
    for (auto _ : state) {
        for (Object*& copy : copies) copy = ball->Copy();
        // The copies go in every iteration, so that the world does not grow from one to the next.
        state.PauseTiming();
        for (Object* copy : copies) copy->DestroyNow();
        World::DestroyPending();
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * 100);
    App::Stop();
}
BENCHMARK(CopyABall);
}  // namespace
REGISTER(Picture);
REGISTER(Flight);
