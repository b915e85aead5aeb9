/*
 * Works out points and directions for flying props, and keeps no state of its own.
 */
#include "skills/flight.h"
#include <algorithm>
#include "base/random.h"

Vector3 Scatter(Vector3 place) {
    return place + Vector3{SharedRandom::Range(-0.5f, 0.5f), SharedRandom::Range(-0.5f, 0.5f)};
}

Vector3 Sideways(Vector3 start, Vector3 end) {
    Vector2 way = end - start;
    if (way.x == 0) return {1, 0};
    return Vector2{-way.y, way.x}.Normalized() * (way.x > 0 ? 1.0f : -1.0f);
}

Vector3 ThroughPoints(const std::array<Vector3, 4>& points, float share) {
    // The clamp keeps a share of 1 in the last span: 1 * 3 gives 3, held at 2, so t is 1 and the
    // result is the last point.
    int span = std::clamp(int(share * 3), 0, 2);
    float t = share * 3 - float(span);
    auto at = [&](int step) { return points[size_t(std::clamp(span + step, 0, 3))]; };
    Vector3 a = at(-1), b = at(0), c = at(1), d = at(2);
    return b + ((c - a) + (a * 2 - b * 5 + c * 4 - d) * t + ((b - c) * 3 + d - a) * (t * t)) * (t / 2);
}
