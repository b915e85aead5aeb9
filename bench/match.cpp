/*
 * Plays complete duels as fast as the processor allows. Listeners hand all players to the AI when
 * a game starts and note when it ends; each iteration loads the scene, runs frames until then, and
 * unloads everything.
 */
#include <benchmark/benchmark.h>
#include "base/guid.h"
#include "base/random.h"
#include "bench/headless.h"
#include "config/arena_set.h"
#include "engine/app/time.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"

namespace {
// Whole duels of two bots. `speed` is game seconds for each second of the processor.
void Duel(benchmark::State& state) {
    StartApp();
    auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
    Referable listener;
    bool hasEnded = false;
    GameplayController::onGameStarted.Add(&listener, [](GameplayController* controller) {
        for (PlayerController* player : controller->Players()) player->IsControlledByAI = true;
    });
    GameplayController::onGameEnded.Add(&listener, [&](GameplayController*) { hasEnded = true; });

    int seed = 0;
    double played = 0, turns = 0;
    for (auto _ : state) {
        // The seed starts from 1 in every call, so the same iteration gets the same seeds again.
        SharedRandom::Seed(++seed);
        Guid::SeedForTests(uint64_t(seed));
        arenas->SelectArena(Concat("arena_", state.range(0)));
        Scenes::Load("GameplayPVP");
        double start = Time::Now();
        // The flag is still set from the duel before, and has to be cleared before the first
        // frame.
        for (hasEnded = false; !hasEnded;) App::Frame(1.0 / 60);
        played += Time::Now() - start;
        // Read before the scenes are unloaded, as the controller goes with them.
        turns += Scenes::FindFirst<GameplayControllerPVP>()->CurrentTurn();
        Scenes::UnloadAll();
    }
    state.counters["speed"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
    state.counters["seconds"] = benchmark::Counter(played, benchmark::Counter::kAvgIterations);
    state.counters["turns"] = benchmark::Counter(turns, benchmark::Counter::kAvgIterations);
    App::Stop();
}
}  // namespace

BENCHMARK(Duel)->DenseRange(1, 5)->Unit(benchmark::kMillisecond);
