/*
 * Rounding, angles, turns and plane geometry on the engine's vectors. Left, Right and Displace
 * share one rotation about the vertical axis; the two NavMesh functions just hand back the target
 * and answer false.
 */
#include "spare/core/extensions/vector_extensions.h"
#include "base/log.h"
#include "base/math/trigonometry.h"

namespace {
// About the vertical axis; a right angle leads from ahead to the right.
Vector3 TurnOnGround(Vector3 v, double degrees) {
    // With 90 degrees s is 1 and c is 0, so (0, 0, 1) becomes (1, 0, 0).
    float s = float(SinDegrees(degrees)), c = float(CosDegrees(degrees));
    return {v.x * c + v.z * s, v.y, v.z * c - v.x * s};
}
}  // namespace

float MathSupport::FloatFloor(float amount, int precision) {
    if (precision < 0) {
        LogError("Precision in FloatFloor can't be less than 0!");
        return amount;
    }
    // The scale passes through int, so the precision must not exceed 9.
    float scale = float(int(std::pow(10, precision)));
    return std::nearbyint(scale * amount) / scale;
}

float MathSupport::FloatCeil(float amount, int precision) {
    if (precision < 0) {
        LogError("Precision in FloatCeil can't be less than 0!");
        return amount;
    }
    // With precision 1, 1.21 becomes 12.1, then 13, then 1.3; -1.21 goes up to -1.2.
    float scale = float(int(std::pow(10, precision)));
    return std::ceil(scale * amount) / scale;
}

// Counts the edges that a vertical line from the point meets: it is inside when their number is odd.
bool MathSupport::IsInPoly(std::span<const Vector2> poly, Vector2 point) {
    if (poly.size() < 3) return false;
    bool inside = false;
    Vector2 previous = poly.back();
    for (Vector2 current : poly) {
        // Ordered by x, a to the left, because the comparison of products below holds only for a
        // width that isn't negative.
        auto [a, b] = previous.x >= current.x ? std::pair(current, previous) : std::pair(previous, current);
        // An edge covers its right end but not its left, so a corner between two edges passed in
        // turn isn't counted twice, and upright edges drop out. Only edges above the point count:
        // for (1, 1) in a square from (0, 0) to (2, 2) that is the top one, so it is inside.
        if ((current.x < point.x) == (point.x <= previous.x) &&
            (b.x - a.x) * (point.y - a.y) < (point.x - a.x) * (b.y - a.y))
            inside = !inside;
        previous = current;
    }
    return inside;
}

Vector3 MathSupport::CalcHitPointWithGround(Ray ray, float groundY) {
    bool isLevel = std::fabs(ray.direction.y) < 1e-6f;
    // A level ray yields its own origin. The distance may be negative, which puts the hit behind
    // the origin.
    float distance = isLevel ? 0 : (groundY - ray.origin.y) / ray.direction.y;
    return ray.origin + ray.direction * distance;
}

float MathSupport::AngleBeetweenVectors(Vector2 start, Vector2 end) {
    float angle = float(std::fabs(AngleOf(Dot(start, end), Cross(start, end))));
    return Cross(start, end) > 0 ? -angle : angle;
}

std::vector<Vector2> MathSupport::ThickLine(Vector2 begin, Vector2 end, float width) {
    Vector2 along = end - begin;
    // From (0, 0) to (4, 0) with width 2 this is (0, -1); the corners then run round the outline
    // from (0, 1) to (4, 1).
    Vector2 aside = Vector2{along.y, -along.x}.Normalized() * (width / 2);
    return {begin - aside, begin + aside, end + aside, end - aside};
}

float AngleFromZero(Vector2 v) {
    // acos covers only 0 to pi, so the sign of y picks the lower half: (0, -1) gives -pi/2.
    float angle = std::acos(v.Normalized().x);
    return v.y < 0 ? -angle : angle;
}

Vector3 Left(Vector3 v) { return TurnOnGround(v, -90); }
Vector3 Right(Vector3 v) { return TurnOnGround(v, 90); }
Vector3 Displace(Vector3 v) { return TurnOnGround(v, 107); }

bool NavMeshSafe(Vector3 target, float radius, Vector3& pos) {
    pos = target;
    // Logged on each call, whereas NavMeshClosestEdge fails silently.
    LogError("Not found any target position radius: ", radius, ", pos: (", pos.x, ", ", pos.y, ", ", pos.z,
             ")");
    return false;
}

bool NavMeshClosestEdge(Vector3 target, Vector3& pos) {
    pos = target;
    return false;
}
