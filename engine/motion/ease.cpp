/*
 * Turns a share of time into a share of the way. Eased settles both ends first, so the formulas
 * serve only the shares between 0 and 1 and the ends are exact. Several out eases are an in ease
 * mirrored through left, and InOut joins an in ease to its own mirror image.
 */
#include "engine/motion/ease.h"
#include <cmath>
#include "base/math/vector.h"

namespace {
constexpr float overshoot = 1.70158f;  // of the back eases: a tenth of the way

// Below 0 while t < strength / (strength + 1): with 1.70158 that lasts until about 0.63.
float InBack(float t, float strength) { return t * t * ((strength + 1) * t - strength); }

// Four parabolas that touch the end value, each lower than the one before.
float OutBounce(float t) {
    constexpr float steepness = 7.5625f, width = 2.75f;
    // Reaches 1 at t = 1 / 2.75, since 2.75 squared is 7.5625.
    if (t < 1 / width) return steepness * t * t;
    if (t < 2 / width) return steepness * (t - 1.5f / width) * (t - 1.5f / width) + 0.75f;
    if (t < 2.5f / width) return steepness * (t - 2.25f / width) * (t - 2.25f / width) + 0.9375f;
    return steepness * (t - 2.625f / width) * (t - 2.625f / width) + 0.984375f;
}

// The way in, and the same way mirrored for the second half.
template <class In>
float InOut(float t, In in) {
    // With a square, t = 0.75 asks for in(0.5) = 0.25 and gives 1 - 0.125 = 0.875.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
}  // namespace

float Eased(Ease ease, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    float left = 1 - t;
    switch (ease) {
        case Ease::Linear: return t;
        case Ease::InQuad: return t * t;
        case Ease::InCubic: return t * t * t;
        case Ease::InQuart: return t * t * t * t;
        case Ease::InBack: return InBack(t, overshoot);
        case Ease::OutQuad: return 1 - left * left;
        case Ease::OutCubic: return 1 - left * left * left;
        case Ease::OutSine: return std::sin(t * pi / 2);
        case Ease::OutBack: return 1 - InBack(left, overshoot);
        case Ease::OutElastic: return std::exp2(-10 * t) * std::sin((10 * t - 0.75f) * 2 * pi / 3) + 1;
        case Ease::OutBounce: return OutBounce(t);
        case Ease::InOutQuad: return InOut(t, [](float u) { return u * u; });
        case Ease::InOutCubic: return InOut(t, [](float u) { return u * u * u; });
        case Ease::InOutBack: return InOut(t, [](float u) { return InBack(u, overshoot * 1.525f); });
        case Ease::InOutBounce: return InOut(t, [](float u) { return 1 - OutBounce(1 - u); });
    }
    // Only a value outside the enumeration gets here, and it moves evenly.
    return t;
}
