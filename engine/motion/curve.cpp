#include "engine/motion/curve.h"
#include <algorithm>
#include <cmath>

namespace {
// The first key after this time. Of keys at one time the last counts, so that two of them make a step.
template <class Key>
auto KeyAfter(const std::vector<Key>& keys, float time) {
    return std::upper_bound(keys.begin(), keys.end(), time,
                            [](float t, const Key& key) { return t < key.time; });
}
}  // namespace

float Curve::At(float time) const {
    if (repeats && !keys.empty()) {
        float begin = keys.front().time, length = keys.back().time - begin;
        if (length > 0) time -= std::floor((time - begin) / length) * length;
    }
    return ValueAt(keys, time);
}

Color Gradient::At(float time) const { return ValueAt(keys, time); }

float ValueAt(const std::vector<Curve::Key>& keys, float time) {
    if (keys.empty()) return 0;
    auto next = KeyAfter(keys, time);
    if (next == keys.begin()) return next->value;
    if (next == keys.end()) return keys.back().value;
    const auto &a = next[-1], &b = *next;
    // Cubic Hermite: through both values with both slopes.
    float span = b.time - a.time, t = (time - a.time) / span, left = 1 - t;
    return left * left * ((1 + 2 * t) * a.value + t * span * a.slopeOut) +
           t * t * ((3 - 2 * t) * b.value - left * span * b.slopeIn);
}

Color ValueAt(const std::vector<Gradient::Key>& keys, float time) {
    if (keys.empty()) return {};
    auto next = KeyAfter(keys, time);
    if (next == keys.begin()) return next->color;
    if (next == keys.end()) return keys.back().color;
    const auto &a = next[-1], &b = *next;
    return Lerp(a.color, b.color, (time - a.time) / (b.time - a.time));
}
