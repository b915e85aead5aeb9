/*
 * Measures what the engine adds to the work of behaviours in a frame. One pair of benchmarks
 * updates the same spinners by a bare loop and by whole frames. The last one keeps animators,
 * tweens and routines busy, and fails if the counter of allocations moves after the warm-up.
 */
#include <benchmark/benchmark.h>
#include "bench/headless.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace {
constexpr int count = 2000;  // behaviours
constexpr double frame = 1.0 / 60;

struct Spinner : Behaviour {
    float turned = 0;
    void Update() override { turned += 0.5f; }
};

class World2000 : public benchmark::Fixture {
public:
    std::vector<Spinner*> spinners;

    void SetUp(benchmark::State&) override {
        StartApp();
        for (int i = 0; i < count; ++i) spinners.push_back(Object::Create("Spinner")->Add<Spinner>());
        // One frame passes before the clock runs, so that the first frame of new behaviours is not
        // measured.
        App::Frame(frame);
    }
    void TearDown(benchmark::State&) override {
        spinners.clear();
        App::Stop();
    }
};
}  // namespace

// What a frame with 2,000 active behaviours costs beyond their own work is the difference of these two.
BENCHMARK_F(World2000, StepThemInAPlainLoop)(benchmark::State& state) {
    for (auto _ : state) {
        for (Behaviour* spinner : spinners) spinner->Update();
        // Makes the compiler write each sum to memory in every round, instead of merging rounds.
        benchmark::ClobberMemory();
    }
}
BENCHMARK_F(World2000, StepThemInAFrame)(benchmark::State& state) {
    for (auto _ : state) App::Frame(frame);
}

namespace {
struct Dancer : Behaviour {
    void Start() override {
        StartRoutine(Hop());
        StartRoutine(Wander());
        StartRoutine(Watch());
    }
    void Update() override { object->SetLocalAngle(object->LocalAngle() + 1); }

    Routine Hop() {
        while (true) {
            co_await MoveLocalTo(object, {1, 0}, 0.1f).WithEase(Ease::OutBack);
            co_await MoveLocalTo(object, {0, 0}, 0.1f);
        }
    }
    Routine Wander() {
        while (true) {
            // Each round starts and ends a nested routine, so coroutines come and go all the time.
            co_await Rest();
            co_await NextFixedStep{};
            co_await EndOfFrame{};
        }
    }
    Routine Rest() { co_await Seconds{0.05f}; }
    Routine Watch() {
        // Hop moves x between 0 and about 1, so this condition stays false and the routine keeps
        // waiting.
        co_await Until{[this] { return object->LocalPosition().x > 100; }};
    }
};
}  // namespace

// Behaviours, animators, routines and tweens that come and go: a frame must allocate nothing.
static void SteadyFrame(benchmark::State& state) {
    StartApp();
    Animation swing;
    swing.states.resize(1);
    swing.states[0].loops = true;
    swing.states[0].tracks = {{"scale", {{0, 1, 0, 0}, {0.5f, 2, 0, 0}, {1, 1, 0, 0}}, {}, {}}};
    for (int i = 0; i < 200; ++i) {
        // Asleep until both behaviours are added and the animation is set. The animators get the
        // address of the local `swing`, which therefore has to outlive the app's run.
        Object* dancer = Object::CreateAsleep("Dancer");
        dancer->Add<Dancer>();
        dancer->Add<Animator>()->animation = &swing;
        dancer->Wake();
    }
    // Two seconds, in which Hop with its two tweens of 0.1 seconds goes round about ten times.
    for (int i = 0; i < 120; ++i) App::Frame(frame);
    long before = allocations;
    for (auto _ : state) App::Frame(frame);
    long made = allocations - before;
    state.counters["allocations"] = double(made);
    if (made) state.SkipWithError("a steady frame allocated memory");
    App::Stop();
}
BENCHMARK(SteadyFrame);
