#include <benchmark/benchmark.h>
#include <ctime>
#include "bench/headless.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/draw/batch.h"
#include "engine/draw/draw_order.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/board/grid_controller.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"

namespace {
constexpr int avatarCount = 14, highestLevel = 9, shortestPlay = 90;  // frames

double Milliseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// The two sides' rows in turn, with room for new bricks.
void FillBoard(GridController* grid, PlayerType user) {
    grid->Clear();
    for (GridCell* cell : grid->GetEmptyCells(2, grid->Height() - 3)) {
        auto model = std::make_shared<BrickObjectModel>();
        model->Value = model->MaxValue = 5;
        grid->CreateArenaObject(model, cell->X(), cell->Y(), cell->Y() % 2 ? user : Opponent(user), false);
    }
}

// A skill at its highest level on a crowded board. `worst_ms` is its dearest frame, the whole match with its
// drawing but without the driver: each frame at its best of all runs, which leaves out the machine's noise.
void Effect(benchmark::State& state) {
    StartApp();
    const auto& avatars = Resources::FindAsset<InitData>("InitData")->AvatarStats.AvatarStats;
    Lineup::local = Lineup::opponent = Lineup{avatars.at(size_t(state.range(0))).Id, highestLevel};
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
    std::vector<double> frames;
    Batch batch;
    for (auto _ : state) {
        SharedRandom::Seed(1);
        Scenes::Load("GameplayPVP");
        auto* duel = Scenes::FindFirst<GameplayControllerPVP>();
        while (!duel->CurrentPlayer() || !duel->CurrentPlayer()->HasTurn()) App::Frame(0.1);
        PlayerController* user = duel->CurrentPlayer();
        user->SetHasTurn(false);  // nobody aims
        FillBoard(duel->Grid(), user->Type);
        duel->Random() = Random(1);
        SkillPVP* skill = user->CurrentSkill();
        state.SetLabel(skill->Id());
        for (size_t i = 0; i < shortestPlay || (skill->Effect() && skill->Effect()->IsPlaying()); ++i) {
            const double start = Milliseconds();
            if (i == 1) skill->Use();
            App::Frame(1.0 / 60);
            DrawOrder::Update();
            batch.Begin({});
            DrawOrder::Draw(batch);
            const double cost = Milliseconds() - start;
            if (i == frames.size()) frames.push_back(cost);
            frames[i] = std::min(frames[i], cost);
        }
        Scenes::UnloadAll();
    }
    state.counters["worst_ms"] = *std::max_element(frames.begin() + 1, frames.end());
    App::Stop();
}
}  // namespace

BENCHMARK(Effect)->DenseRange(0, avatarCount - 1)->Iterations(5)->Unit(benchmark::kMillisecond);
