/*
 * Counts down to zero and stays there; AudioEmitter reads its ratios as fade levels.
 */
#pragma once
#include <algorithm>

namespace TamsoTools::Tools::Audio {

// A countdown in seconds.
class Timer {
public:
    explicit Timer(float length = 0, bool beginElapsed = false)
        : _length(std::max(length, 0.0f)), _remaining(beginElapsed ? 0 : _length) {}

    float Length() const { return _length; }
    // Leaves the remaining time alone, so set that afterwards, as Fade::Set does.
    void SetLength(float length) { _length = std::max(length, 0.0f); }
    float Remaining() const { return _remaining; }
    void SetRemaining(float remaining) { _remaining = std::max(remaining, 0.0f); }
    void Update(float delta) { _remaining = std::max(_remaining - delta, 0.0f); }

    // Only for a length above 0.
    float GetElapsedRatio() const { return (_length - _remaining) / _length; }
    float GetRemainingRatio() const { return _remaining / _length; }

private:
    // The order matters: the constructor sets _remaining from _length.
    float _length, _remaining;
};

}  // namespace TamsoTools::Tools::Audio
