/*
 * Builds an affine matrix from place, angles and scale, and inverts one. From starts with the
 * scaled axes and turns all three in place, one angle after another, so the order of its turn
 * calls decides the result. Inverse takes the cross products of the axes as its rows.
 */
#include "base/math/matrix.h"
#include "base/math/trigonometry.h"

namespace {
Vector3 Cross3(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
float Dot3(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
}  // namespace

Matrix Matrix::From(Vector3 position, Vector3 angles, Vector3 scale) {
    Matrix m{{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    // Most things are never turned, and then keep exact axes.
    auto turn = [&m](float degrees, float Vector3::*from, float Vector3::*to) {
        if (degrees == 0) return;
        float s = float(SinDegrees(degrees)), c = float(CosDegrees(degrees));
        for (Vector3* axis : {&m.x, &m.y, &m.z}) {
            float f = axis->*from, t = axis->*to;
            axis->*from = f * c - t * s;
            axis->*to = f * s + t * c;
        }
    };
    turn(angles.z, &Vector3::x, &Vector3::y);
    turn(angles.y, &Vector3::z, &Vector3::x);
    turn(angles.x, &Vector3::y, &Vector3::z);
    return m;
}

Matrix Matrix::Inverse() const {
    Vector3 yz = Cross3(y, z), zx = Cross3(z, x), xy = Cross3(x, y);
    float determinant = Dot3(x, yz);
    // A determinant of 0 makes the whole inverse zero instead of infinite or NaN.
    float factor = determinant != 0 ? 1 / determinant : 0;
    yz *= factor;
    zx *= factor;
    xy *= factor;
    Matrix inverse{{yz.x, zx.x, xy.x}, {yz.y, zx.y, xy.y}, {yz.z, zx.z, xy.z}, {}};
    // Needs the inverse's axes finished, as Direction reads them.
    inverse.origin = -inverse.Direction(origin);
    return inverse;
}
