#include "base/math/trigonometry.h"
#include <cmath>
#include <cstdint>

// Only additions, multiplications, divisions and roots, which every machine rounds alike. The series are
// Taylor's, as long as their last term still counts in a double.

namespace {
constexpr double radian = 0.017453292519943295;  // of a degree
constexpr double rootOfHalf = 0.7071067811865476;

// Sine and cosine of -45 to 45 degrees. Diagonals are exact diagonals.
double ShortSin(double degrees) {
    if (std::abs(degrees) == 30) return degrees / 60;
    if (std::abs(degrees) == 45) return degrees < 0 ? -rootOfHalf : rootOfHalf;
    double x = degrees * radian, s = x * x;
    double sum = -1 / 1307674368000.;
    sum = sum * s + 1 / 6227020800.;
    sum = sum * s - 1 / 39916800.;
    sum = sum * s + 1 / 362880.;
    sum = sum * s - 1 / 5040.;
    sum = sum * s + 1 / 120.;
    sum = sum * s - 1 / 6.;
    return x + x * s * sum;
}

double ShortCos(double degrees) {
    if (std::abs(degrees) == 45) return rootOfHalf;
    double x = degrees * radian, s = x * x;
    double sum = 1 / 20922789888000.;
    sum = sum * s - 1 / 87178291200.;
    sum = sum * s + 1 / 479001600.;
    sum = sum * s - 1 / 3628800.;
    sum = sum * s + 1 / 40320.;
    sum = sum * s - 1 / 720.;
    sum = sum * s + 1 / 24.;
    return 1 - (s / 2 - s * s * sum);
}

// The sine of an angle after so many quarter turns; the cosine is one quarter ahead.
double SinAfterQuarters(double degrees, int64_t quarters) {
    if (!(std::abs(degrees) < 1e12)) degrees = std::fmod(degrees, 360);  // exact, as is the next subtraction
    if (std::isnan(degrees)) return degrees;
    auto nearest = int64_t(degrees / 90 + (degrees < 0 ? -0.5 : 0.5));
    double rest = degrees - 90 * double(nearest);
    switch ((nearest + quarters) & 3) {
        case 0: return ShortSin(rest);
        case 1: return ShortCos(rest);
        case 2: return 0 - ShortSin(rest);  // never the negative zero
        default: return -ShortCos(rest);
    }
}

// The angle whose tangent is this, from 0 to 45 degrees.
double ShortAngle(double tangent) {
    constexpr double tangent15 = 0.2679491924311227, tangent30 = 0.5773502691896257;
    double base = 0;
    if (tangent > tangent15) {
        tangent = (tangent - tangent30) / (1 + tangent * tangent30);
        base = 30;
    }
    double s = tangent * tangent, sum = 0;
    for (int term = 27; term > 1; term -= 2) sum = s * (1. / term - sum);
    return base + (tangent - tangent * sum) / radian;
}
}  // namespace

double SinDegrees(double degrees) { return SinAfterQuarters(degrees, 0); }
double CosDegrees(double degrees) { return SinAfterQuarters(degrees, 1); }

double AngleOf(double x, double y) {
    double ax = std::abs(x), ay = std::abs(y);
    if (ax == 0 && ay == 0) return 0;
    double angle = ay <= ax ? ShortAngle(ay / ax) : 90 - ShortAngle(ax / ay);
    if (x < 0) angle = 180 - angle;
    return y < 0 ? -angle : angle;
}
