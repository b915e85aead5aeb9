/*
 * Measures frames of a real duel while a hundred balls are in the air. The set-up loads the scene,
 * waits for the local player's turn, makes bricks and ball last, and shoots. After a warm-up, each
 * iteration advances the game by one frame and builds its vertices; hits and allocations are
 * averaged over these frames.
 */
#include <benchmark/benchmark.h>
#include "base/guid.h"
#include "base/random.h"
#include "bench/headless.h"
#include "config/arena_set.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/ball.h"
#include "match/balls/balls_container.h"
#include "match/balls/main_ball.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"

namespace {
constexpr double frame = 1.0 / 60;
constexpr int balls = 100, endless = 99'999'999;

// Frames of a duel in which a volley bounces between bricks that never break, with their picture up to what
// the graphics card gets.
void VolleyInFlight(benchmark::State& state) {
    StartApp();
    // Both seeds are fixed before the scene loads, so that each call of this function begins with
    // the same random numbers.
    SharedRandom::Seed(1);
    Guid::SeedForTests(1);
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_2");
    Scenes::Load("GameplayPVP");
    auto* match = Scenes::FindFirst<GameplayController>();
    PlayerController* player = match->LocalPlayerController();
    while (!player->HasTurn() || player->shootHandler->Status() != ShootState::CanShoot) App::Frame(frame);
    // Cells may hold other things or nothing; the cast passes over those, and only bricks get the
    // endless life.
    for (const auto& cell : match->Grid()->Cells())
        if (auto* brick = dynamic_cast<Brick*>(cell->ArenaObject()))
            brick->ChangeLifeValues(endless, endless, true);
    player->mainBall->Ball()->Life = endless;
    player->shootHandler->SetAmmos(balls);
    player->ActivateShield();  // the own edge sends them back, too
    player->shootHandler->MakeLocalShoot(33);
    while (player->shootHandler->Status() != ShootState::Shot) App::Frame(frame);

    Batch picture;
    auto play = [&] {
        App::Frame(frame);
        DrawOrder::Update();
        picture.Begin(Camera::Main()->GetView());
        DrawOrder::Draw(picture);
    };
    // Ten seconds of game, so that the volley is spread out and buffers have grown before anything
    // is counted.
    for (int i = 0; i < 600; ++i) play();

    int hits = 0;
    Referable listener;
    // Added after the warm-up, so that only hits in measured frames count: 300 hits in 100 frames
    // are reported as 3.
    ArenaObject::onHitAnyByBall.Add(&listener, [&](ArenaObject*, Ball*) { ++hits; });
    long before = allocations;
    for (auto _ : state) play();
    state.counters["balls"] = player->ballsContainer->childCount();
    state.counters["hits"] = benchmark::Counter(hits, benchmark::Counter::kAvgIterations);
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    App::Stop();
}
}  // namespace

BENCHMARK(VolleyInFlight)->Unit(benchmark::kMicrosecond);
