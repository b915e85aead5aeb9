#pragma once
#include "base/math/vector.h"

// An affine transform: three columns for the axes and one for the place.
struct Matrix {
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    // Turns by the angles about z, then y, then x (degrees), after scaling.
    static Matrix From(Vector3 position, Vector3 angles, Vector3 scale);

    constexpr Vector3 Point(Vector3 p) const { return x * p.x + y * p.y + z * p.z + origin; }
    constexpr Vector3 Direction(Vector3 d) const { return x * d.x + y * d.y + z * d.z; }
    constexpr Matrix operator*(const Matrix& o) const {
        return {Direction(o.x), Direction(o.y), Direction(o.z), Point(o.origin)};
    }
    constexpr bool operator==(const Matrix&) const = default;
    Matrix Inverse() const;  // flattened axes (scale 0) stay flat
};
