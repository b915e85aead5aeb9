/*
 * Measures how long the slowest frame takes while the gallery's offer popup opens. Each iteration
 * starts the app afresh and reports its own time, so that loading the scene and the ten frames to
 * settle stay out of it.
 */
#include <benchmark/benchmark.h>
#include <chrono>
#include "bench/frames.h"
#include "bench/headless.h"
#include "engine/scenes/scene.h"
#include "samples/gallery.h"

namespace {
// A popup opens: the call, and the longest frame until it has come to rest. At the first time its letters are
// drawn, too.
void OpenPopup(benchmark::State& state) {
    bool isFirst = state.range(0);
    for (auto _ : state) {
        StartApp();
        Scenes::Load("Gallery");
        auto* gallery = Scenes::FindFirst<Gallery>();
        Batch batch;
        auto play = [&](int frames) {
            double longest = 0;
            for (int i = 0; i < frames; ++i) {
                auto start = std::chrono::steady_clock::now();
                // The call is timed within the first frame, as the player would feel it.
                if (i == 0) gallery->OpenOffer();
                PlayFrame(batch);
                std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
                longest = std::max(longest, time.count());
            }
            return longest;
        };
        for (int i = 0; i < 10; ++i) PlayFrame(batch);
        if (!isFirst) {
            // An unmeasured opening draws the letters beforehand; 40 more frames let the popup
            // close before the measured one.
            play(40);
            UIPopupGroup::CloseAll();
            for (int i = 0; i < 40; ++i) PlayFrame(batch);
        }
        state.SetIterationTime(play(40));
        App::Stop();
    }
}
BENCHMARK(OpenPopup)
    ->ArgName("first")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10);
}  // namespace
