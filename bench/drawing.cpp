/*
 * Measures the way from renderers to finished vertices, without a graphics card. The fixture fills
 * a world with sprites, and its benchmarks redraw them unchanged, all moved, or with one order
 * changed. Each picture takes the same path: the draw order is brought up to date, the batch
 * begun, and the renderers drawn into it. The last benchmark mixes the kinds of renderers and
 * reads the counter of allocations around its loop.
 */
#include <benchmark/benchmark.h>
#include "bench/headless.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/object.h"
#include "engine/ui/text.h"

namespace {
constexpr int count = 10000;  // sprites
constexpr double frame = 1.0 / 60;

// A grid of 100 columns, filled row by row: 250 is column 50 of row 2, at x = 0 and y = -8.64.
Vector2 PlaceOf(int i) { return {float(i % 100) * 0.1f - 5, float(i / 100) * 0.18f - 9}; }

class Sprites10000 : public benchmark::Fixture {
public:
    std::vector<SpriteRenderer*> renderers;
    Batch batch;

    void SetUp(benchmark::State&) override {
        StartApp();
        const Sprite* sprite = Sprite::Find("brick/blue");
        for (int i = 0; i < count; ++i) {
            auto* renderer = Object::Create("Sprite")->Add<SpriteRenderer>();
            renderer->sprite = sprite;
            // Neighbours in creation get different orders from 0 to 6, so the draw order is not
            // simply that of creation.
            renderer->order = i % 7;
            renderer->object->SetPosition(PlaceOf(i));
            renderers.push_back(renderer);
        }
    }
    void TearDown(benchmark::State&) override {
        // The pointers lead to objects of the app's world, so they are dropped before it stops.
        renderers.clear();
        App::Stop();
    }
    void Draw() {
        DrawOrder::Update();
        batch.Begin({});
        DrawOrder::Draw(batch);
        benchmark::DoNotOptimize(batch.Vertices().data());
    }
};
}  // namespace

// Without the driver's part, which takes the finished list.
BENCHMARK_F(Sprites10000, Batch)(benchmark::State& state) {
    for (auto _ : state) Draw();
    if (batch.Runs().size() != 1) state.SkipWithError("one atlas needs one batch");
}
BENCHMARK_F(Sprites10000, BatchAfterAllHaveMoved)(benchmark::State& state) {
    float shift = 0;
    for (auto _ : state) {
        // The shift alternates between 0.01 and 0: every frame sees new positions, but nothing
        // drifts away.
        shift = shift > 0 ? 0 : 0.01f;
        for (int i = 0; i < count; ++i)
            renderers[size_t(i)]->object->SetPosition(PlaceOf(i) + Vector2{shift, 0});
        Draw();
    }
}
BENCHMARK_F(Sprites10000, BatchAfterOneHasChangedItsOrder)(benchmark::State& state) {
    for (auto _ : state) {
        // Sprite 5000 has order 2, as 5000 % 7 is 2, and flips between 2 and 3.
        renderers[count / 2]->order ^= 1;
        Draw();
    }
}

// Sprites, texts, lines and particles in motion: a frame must allocate nothing.
static void SteadyPicture(benchmark::State& state) {
    StartApp();
    std::vector<Object*> objects;
    std::vector<Text*> texts;
    for (int i = 0; i < 100; ++i) {
        Object* object = Object::Create("Brick");
        object->Add<SpriteRenderer>()->sprite = Sprite::Find("brick/blue");
        objects.push_back(object);
        texts.push_back(Object::Create("Label", object)->Add<Text>());
        texts.back()->outline = 5;
        auto* line = Object::Create("Trail", object)->Add<LineRenderer>();
        line->points = {{0, 0}, {1, 1}, {2, 0}};
        auto* particles = Object::Create("Sparks", object)->Add<ParticleSystem>();
        particles->sprite = Sprite::Find("effect/spark");
        particles->rate = 50;
        particles->loops = true;
    }
    Batch batch;
    int shown = 0;
    auto draw = [&] {
        App::Frame(frame);
        ++shown;
        for (size_t i = 0; i < objects.size(); ++i) {
            // The greatest index is 99 * 90 + 9 = 8919, so all places stay within the grid.
            objects[i]->SetPosition(PlaceOf(int(i) * 90 + shown % 10));
            texts[i]->SetText(std::to_string((size_t(shown) + i) % 200));
        }
        DrawOrder::Update();
        batch.Begin({});
        DrawOrder::Draw(batch);
    };
    // Buffers grow and texts appear for the first time here, before the count. The numbers repeat
    // after 200 frames, so each label goes through all of them three times.
    for (int i = 0; i < 600; ++i) draw();
    long before = allocations;
    for (auto _ : state) draw();
    // Taken before the counters are filled, as a new entry in that map allocates itself.
    long made = allocations - before;
    state.counters["allocations"] = double(made);
    if (made) state.SkipWithError("a steady picture allocated memory");
    App::Stop();
}
BENCHMARK(SteadyPicture);
