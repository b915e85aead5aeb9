/*
 * Turns a list of points into a band of quads with soft edges and round corners. Draw takes the
 * points to the world, AddEnd and AddCorner lay cuts across the line from start to end, and
 * neighbouring cuts are then joined by three quads. The cuts are in half widths, so the width
 * comes in only at the vertices. Path and sections are shared by all lines and refilled by each
 * Draw.
 */
#include "engine/draw/line_renderer.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/draw/sprite.h"
#include "engine/objects/object.h"

namespace {
constexpr float arcStep = 20;     // degrees
constexpr float bluntTurn = 25;   // a smaller turn needs no round corner
constexpr float thinnest = 1.5f;  // pixels; thinner lines fade instead, down to a share that is still seen
constexpr float faintest = 0.4f;

// A cut through the line: both edges, seen from its middle, in half widths.
struct Section {
    Vector2 middle, left, right;
    float distance;  // from the start
};
std::vector<Vector2> path;  // both kept for their memory
std::vector<Section> sections;

// Counterclockwise for positive degrees: (1, 0) turned by 90 is (0, 1).
Vector2 Turn(Vector2 v, float degrees) {
    float s = std::sin(Radians(degrees)), c = std::cos(Radians(degrees));
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}
Vector2 LeftOf(Vector2 direction) { return {-direction.y, direction.x}; }

void AddEnd(Vector2 middle, Vector2 along, float distance, bool isRound, bool isStart) {
    Vector2 left = LeftOf(along);
    if (!isRound) return sections.push_back({middle, left, -left, distance});
    constexpr int steps = int(90 / arcStep) + 1;
    for (int i = 0; i <= steps; ++i) {
        // The start runs from 90 degrees to 0 and the end from 0 to -90, in five steps of 18. At
        // 90 both edges meet behind the start, at -90 ahead of the end.
        float angle = 90.0f * float(isStart ? steps - i : i) / steps * (isStart ? 1 : -1);
        sections.push_back({middle, Turn(left, angle), Turn(-left, -angle), distance});
    }
}

// The inner edge has one corner, the outer one goes around the middle.
void AddCorner(Vector2 middle, Vector2 before, Vector2 after, float distance, float shorterLength,
               float halfWidth) {
    Vector2 from = LeftOf(before.Normalized()), to = LeftOf(after.Normalized());
    float turn = Degrees(std::atan2(Cross(from, to), Dot(from, to)));
    // Where the two edges meet: a right angle gives a length of 1.41 half widths. The lower limit
    // avoids a division by zero when the line turns straight back.
    Vector2 corner = (from + to) / std::max(1 + Dot(from, to), 0.001f);
    if (std::abs(turn) < bluntTurn) return sections.push_back({middle, corner, -corner, distance});
    // The inner corner may not reach further than the shorter neighbour is long, or it would fold
    // over. With a half width of 2 and a length of 2, the 1.41 is cut to 1.
    float reach = corner.Length(), room = std::max(shorterLength / halfWidth, 1.0f);
    Vector2 inner = reach > room ? corner * (room / reach) : corner;
    // A turn of 90 degrees takes 5 steps, hence 6 sections.
    int steps = int(std::abs(turn) / arcStep) + 1;
    for (int i = 0; i <= steps; ++i) {
        Vector2 outer = Turn(from, turn * float(i) / float(steps));
        // A positive turn is to the left, so the left edge is the inner one.
        if (turn > 0)
            sections.push_back({middle, inner, -outer, distance});
        else
            sections.push_back({middle, outer, -inner, distance});
    }
}
}  // namespace

void LineRenderer::Draw(Batch& batch) {
    static const Sprite* white = Sprite::Find("white");
    path.clear();
    sections.clear();
    const Matrix& place = object->ToWorld();
    float length = 0;
    for (Vector2 point : points) {
        Vector2 world = place.Point(point);
        // A repeated point has no direction to normalize. Dropping those also ensures that two
        // remaining points give a length above zero, by which the colours are divided below.
        if (!path.empty() && (world - path.back()).SquaredLength() < 1e-8f) continue;
        if (!path.empty()) length += (world - path.back()).Length();
        path.push_back(world);
    }
    if (path.size() < 2 || !white || _color.a <= 0) return;

    float pixel = batch.GetView().pixel;
    // With a pixel of 0.01, a width of 0.012 is drawn as 0.015 at 0.8 of its alpha; a width of
    // 0.005 would get a third and is held at 0.4.
    float shownWidth = std::max(width, thinnest * pixel), half = shownWidth / 2, distance = 0;
    for (size_t i = 0; i < path.size(); ++i) {
        bool isFirst = i == 0, isLast = i + 1 == path.size();
        Vector2 before = isFirst ? Vector2() : path[i] - path[i - 1];
        Vector2 after = isLast ? Vector2() : path[i + 1] - path[i];
        distance += before.Length();
        if (isFirst || isLast)
            AddEnd(path[i], (isFirst ? after : before).Normalized(), distance, roundEnds, isFirst);
        else
            AddCorner(path[i], before, after, distance, std::min(before.Length(), after.Length()), half);
    }

    // The colour is full inside and ends half a pixel outside the edge: three strips side by side.
    float inside = std::max(half - pixel / 2, 0.0f), outside = half + pixel / 2;
    Color color = _color;
    color.a *= std::max(width / shownWidth, faintest);
    const Rect& source = white->source;
    // One point in the middle of the white sprite serves all vertices, so its neighbours in the
    // atlas can't bleed in.
    Vector2 texel = source.Center();
    // Must match what the loop writes: two flat ends make 2 sections, so 3 quads or 12 vertices.
    Batch::Vertex* v = batch.Add(white->texture, (sections.size() - 1) * 3);
    Batch::Vertex rows[2][4];
    for (size_t i = 0; i < sections.size(); ++i) {
        const Section& s = sections[i];
        Pixel full = PackColor(color * Lerp(startColor, endColor, s.distance / length));
        // Two rows take turns: section 3 fills row 1 while row 0 still holds section 2. The first
        // section has none before it and only fills its row.
        auto& row = rows[i % 2];
        row[0] = {s.middle + s.left * outside, texel, {}};
        row[1] = {s.middle + s.left * inside, texel, full};
        row[2] = {s.middle + s.right * inside, texel, full};
        row[3] = {s.middle + s.right * outside, texel, {}};
        if (i == 0) continue;
        auto& last = rows[(i + 1) % 2];
        for (int strip = 0; strip < 3; ++strip) {
            *v++ = last[strip];
            *v++ = last[strip + 1];
            *v++ = row[strip];
            *v++ = row[strip + 1];
        }
    }
}

REGISTER(LineRenderer);
