#pragma once
#include <algorithm>
#include <cmath>
#include <span>
#include <vector>
#include "base/math/vector.h"

// Small sums over the engine's vectors. Angles are degrees unless a name says otherwise; "XZ" means the
// ground.

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vector4&) const = default;
};

struct Ray {
    Vector3 origin, direction;
};

namespace MathSupport {
float FloatFloor(float amount, int precision);  // rounds to the nearest, halves to the even digit
float FloatCeil(float amount, int precision);
bool IsInPoly(std::span<const Vector2> poly, Vector2 point);
Vector3 CalcHitPointWithGround(Ray ray, float groundY);
constexpr bool IsBetween(float value, float min, float max) { return min <= value && value <= max; }
constexpr int Sign(float value) { return (value > 0) - (value < 0); }
float AngleBeetweenVectors(Vector2 start, Vector2 end);  // negative when `end` lies to the left of `start`
inline float Frac(float loops) { return loops - std::floor(loops); }
std::vector<Vector2> ThickLine(Vector2 begin, Vector2 end, float width);  // its four corners
}  // namespace MathSupport

constexpr Vector2 Divide(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
constexpr Vector3 ToVec3XZ(Vector2 v) { return {v.x, 0, v.y}; }
constexpr Vector3 ToVec3XY(Vector2 v) { return {v.x, v.y, 0}; }
constexpr Vector3 ToVec3XZAndY(Vector2 v, float y) { return {v.x, y, v.y}; }
constexpr Vector2 Min(Vector2 a, Vector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
constexpr Vector2 Max(Vector2 a, Vector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
float AngleFromZero(Vector2 v);  // in radians
inline Vector2 DirectionTo(Vector2 from, Vector2 to) { return (to - from).Normalized(); }

constexpr Vector3 NeutralizeY(Vector3 v, Vector3 sample) { return {v.x, sample.y, v.z}; }
Vector3 Left(Vector3 v);      // turned by a right angle on the ground
Vector3 Right(Vector3 v);     // the other way
Vector3 Displace(Vector3 v);  // by 107 degrees, which never comes round to the same direction soon
inline Vector3 Abs(Vector3 v) { return {std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}; }
constexpr float DotXZ(Vector3 a, Vector3 b) { return a.x * b.x + a.z * b.z; }
constexpr float SqrMagnitudeXZ(Vector3 v) { return DotXZ(v, v); }
inline float MagnitudeXZ(Vector3 v) { return std::sqrt(SqrMagnitudeXZ(v)); }
constexpr Vector4 ToVec4(Vector3 v, float w) { return {v.x, v.y, v.z, w}; }
constexpr Vector2 ToVec2XZ(Vector3 v) { return {v.x, v.z}; }
constexpr Vector2 ToVec2XY(Vector3 v) { return {v.x, v.y}; }
constexpr Vector3 Min(Vector3 a, Vector3 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr Vector3 Max(Vector3 a, Vector3 b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
inline Vector4 Frac(Vector4 v) {
    using MathSupport::Frac;
    return {Frac(v.x), Frac(v.y), Frac(v.z), Frac(v.w)};
}

// The nearest place where one can walk. The game has no navigation mesh, so none is ever found and `pos` is
// the place asked for.
bool NavMeshSafe(Vector3 rawMoveTargetPosition, float radius, Vector3& pos);
bool NavMeshClosestEdge(Vector3 rawMoveTargetPosition, Vector3& pos);
