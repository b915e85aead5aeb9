/*
 * Small value types for points, colours and boxes, with the arithmetic that goes with them.
 * Operators return new values, and the compound assignments are built on them, so a change to a
 * plain operator changes both. Vector2 and Vector3 turn into each other without a cast, while
 * Vector2d wants one in each direction, which keeps float and double steps from mixing unseen.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

// Units: the world counts in board units (a cell is 1.2), y up, z along the view; angles are degrees,
// positive turns to the left. A canvas counts in its own units, 100 of which make a world unit.

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector2&) const = default;
    float Length() const { return std::sqrt(x * x + y * y); }
    // Enough to compare distances without a root: a point is within r when this is at most r * r.
    constexpr float SquaredLength() const { return x * x + y * y; }
    // The zero vector stays zero.
    Vector2 Normalized() const {
        float length = Length();
        // (3, 4) has length 5 and becomes (0.6, 0.8). The test is also false for NaN, which
        // therefore gives zero too.
        return length > 0 ? *this / length : Vector2{};
    }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
    // Drops z without a cast. Dot and Cross called with two Vector3 therefore compile and ignore
    // z.
    constexpr operator Vector2() const { return {x, y}; }

    constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator*(Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

// For paths that two machines must walk in the same steps.
struct Vector2d {
    double x = 0, y = 0;

    constexpr Vector2d() = default;
    constexpr Vector2d(double x, double y) : x(x), y(y) {}
    constexpr explicit Vector2d(Vector2 v) : x(v.x), y(v.y) {}
    constexpr explicit Vector2d(Vector3 v) : x(v.x), y(v.y) {}
    constexpr explicit operator Vector2() const { return {float(x), float(y)}; }
    constexpr explicit operator Vector3() const { return {float(x), float(y), 0}; }

    constexpr Vector2d operator+(Vector2d o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2d operator-(Vector2d o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2d operator*(double s) const { return {x * s, y * s}; }
    constexpr Vector2d operator/(double s) const { return {x / s, y / s}; }
    constexpr bool operator==(const Vector2d&) const = default;
    double Length() const { return std::sqrt(x * x + y * y); }
};

// Starts as opaque white, which leaves the other factor of a product unchanged.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;  // x and y are the lower left corner

    constexpr bool operator==(const Rect&) const = default;
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const {
        // The left and lower edges belong to the rectangle, the right and upper ones don't: with x
        // = 0 and width = 10, 0 is inside and 10 is not. Neighbours that share an edge so never
        // both claim a point, and a width or height of 0 contains nothing.
        return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
};

// size is the full extent: center 5 and size 4 reach from 3 to 7.
struct Bounds {
    Vector3 center, size;

    constexpr Vector3 Min() const { return center - size / 2; }
    constexpr Vector3 Max() const { return center + size / 2; }
};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr double Dot(Vector2d a, Vector2d b) { return a.x * b.x + a.y * b.y; }
// Positive when b lies to the left of a: (1, 0) and (0, 1) give 1.
constexpr float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
constexpr double Cross(Vector2d a, Vector2d b) { return a.x * b.y - a.y * b.x; }
// What is left of a direction after bouncing off a surface.
constexpr Vector2 Reflect(Vector2 direction, Vector2 normal) {
    // normal must have length 1; its sign doesn't matter. (1, -1) on normal (0, 1) has the dot
    // product -1 and becomes (1, -1) + (0, 2) = (1, 1).
    return direction - normal * (2 * Dot(direction, normal));
}

// Not clamped: t may lie outside 0 to 1, as overshooting eases need it.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
// Alpha is blended like the rest, and t outside 0 to 1 can push a channel out of that range.
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

constexpr float pi = 3.14159265f;
constexpr float Radians(float degrees) { return degrees * (pi / 180); }
constexpr float Degrees(float radians) { return radians * (180 / pi); }
