/*
 * Compares the engine's circle casts with the same work done by Box2D. Both get the same boxes and
 * the same fan of shots, and each iteration times one round of all shots for either side. The
 * Box2D side walks a tree of bounds with a ray and tests each candidate with an exact shape cast.
 * The hits per cast are reported for both, which shows whether the two sides find equally much.
 */
#include "engine/physics/physics.h"
#include <benchmark/benchmark.h>
#include <box2d/b2_distance.h>
#include <box2d/box2d.h>
#include <chrono>
#include <vector>
#include "base/math/trigonometry.h"
#include "base/random.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"

// The same casts over the same half-full board, here and with libbox2d's tree and shape cast.

namespace {
constexpr float cell = 1.2f, radius = 0.2f, length = 20;
constexpr int casts = 160;

struct Shot {
    Vector2 origin, direction;
};

// Each of the 99 cells is filled with a chance of one half, from a fixed seed, so the board is the
// same in every run. The cell at row -5, column 0 stays empty: its box would reach from -6.6 to
// -5.4 and enclose the launcher at y = -6.
std::vector<Vector2> HalfFullBoard() {
    Random random(1);
    std::vector<Vector2> places;
    for (int row = -5; row <= 5; ++row)
        for (int column = -4; column <= 4; ++column)
            if (random.Next(2) && (row != -5 || column != 0))
                places.push_back({float(column) * cell, float(row) * cell});
    return places;
}

// From the launcher below the board, over the whole range of angles.
std::vector<Shot> Shots() {
    std::vector<Shot> shots;
    for (int i = 0; i < casts; ++i) {
        // Runs from -80 to 79 degrees. Sine gives x and cosine gives y, so 0 points straight up.
        double angle = i - casts / 2;
        shots.push_back({{0, -6}, {float(SinDegrees(angle)), float(CosDegrees(angle))}});
    }
    return shots;
}

// The tree's callback receives only the ray and a proxy, so the current shot and the results pass
// through the fields. Cast sets them before each walk.
struct Box2DBoard {
    struct Found {
        int32 box;
        float fraction;
    };
    b2DynamicTree tree;
    std::vector<b2PolygonShape> boxes;
    std::vector<Found> found;
    b2CircleShape ball;
    b2Vec2 origin, way;
    bool onlyFirst = false;

    explicit Box2DBoard(const std::vector<Vector2>& places) {
        // The board has at most 98 boxes and each is found at most once, so the vector does not
        // grow while the clock runs.
        found.reserve(100);
        ball.m_radius = radius;
        for (Vector2 place : places) {
            b2PolygonShape& box = boxes.emplace_back();
            box.SetAsBox(cell / 2, cell / 2, {place.x, place.y}, 0);
            b2AABB bounds;
            box.ComputeAABB(&bounds, b2Transform(b2Vec2_zero, b2Rot(0)), 0);
            // The tree casts a ray without width. Growing the bounds by the ball's radius lets the
            // ray of its centre meet every box that the ball could touch; otherwise grazing hits
            // would be lost.
            bounds.lowerBound -= {radius, radius};
            bounds.upperBound += {radius, radius};
            // The user data holds the index itself, not an address; the callback turns it back
            // into a number.
            tree.CreateProxy(bounds, reinterpret_cast<void*>(boxes.size() - 1));
        }
    }

    float RayCastCallback(const b2RayCastInput& input, int32 proxy) {
        auto index = int32(reinterpret_cast<intptr_t>(tree.GetUserData(proxy)));
        b2ShapeCastInput cast;
        cast.proxyA.Set(&boxes[size_t(index)], 0);
        cast.proxyB.Set(&ball, 0);
        cast.transformA.SetIdentity();
        cast.transformB.Set(origin, 0);
        cast.translationB = way;
        b2ShapeCastOutput output;
        // The grown bounds were met, but the ball misses the box. Returning the old fraction
        // leaves the ray as long as it was.
        if (!b2ShapeCast(&output, &cast)) return input.maxFraction;
        if (onlyFirst) found.clear();
        found.push_back({index, output.lambda});
        // The returned fraction shortens the ray for the rest of the walk: 0.4 of the length 20
        // leaves out boxes whose bounds begin beyond 8.
        return onlyFirst ? output.lambda : input.maxFraction;
    }

    size_t Cast(const Shot& shot) {
        found.clear();
        origin = {shot.origin.x, shot.origin.y};
        way = length * b2Vec2(shot.direction.x, shot.direction.y);
        tree.RayCast(this, {origin, origin + way, 1});
        // The tree reports boxes in the order of its nodes, so they are sorted by their distance
        // along the way.
        std::sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.fraction < b.fraction; });
        return found.size();
    }
};

template <class Work>
double Seconds(Work work) {
    auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

void CastOverHalfFullBoard(benchmark::State& state) {
    bool onlyFirst = state.range(0);
    std::vector<Vector2> places = HalfFullBoard();
    std::vector<Shot> shots = Shots();
    Box2DBoard board(places);
    board.onlyFirst = onlyFirst;
    Object* parent = Object::Create("Board");
    // All bricks hang below one parent, so destroying it removes them before the next run builds
    // its own.
    for (Vector2 place : places) {
        auto* box = Object::Create("Brick", parent)->Add<BoxCollider>();
        box->SetSize({cell, cell});
        box->SetPlace(place);
    }

    // The best round of each counts: others share this machine.
    double ours = 1, theirs = 1;
    size_t ourHits = 0, theirHits = 0;
    std::vector<CastHit> hits(100);
    for (auto _ : state) {
        ours = std::min(ours, Seconds([&] {
                            for (const Shot& shot : shots) {
                                if (onlyFirst)
                                    ourHits += Physics::CastCircleFirst(shot.origin, radius, shot.direction,
                                                                        length, everyLayer, hits[0]);
                                else
                                    ourHits += size_t(Physics::CastCircle(shot.origin, radius, shot.direction,
                                                                          length, everyLayer, hits));
                            }
                        }));
        theirs = std::min(theirs, Seconds([&] {
                              for (const Shot& shot : shots) theirHits += board.Cast(shot);
                          }));
    }
    parent->DestroyNow();
    double count = double(state.iterations()) * casts;
    // The best time covers a whole round: 0.00016 seconds for 160 casts are 1000 nanoseconds for
    // each.
    state.counters["ns_a_cast"] = ours / casts * 1e9;
    state.counters["ns_with_box2d"] = theirs / casts * 1e9;
    state.counters["hits"] = double(ourHits) / count;
    state.counters["hits_with_box2d"] = double(theirHits) / count;
    state.counters["times_as_fast"] = theirs / ours;
}
// With 0 each cast collects all hits, with 1 only one.
BENCHMARK(CastOverHalfFullBoard)->ArgName("only_first")->Arg(0)->Arg(1);
}  // namespace
