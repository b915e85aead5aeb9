#pragma once
#include <algorithm>

namespace TamsoTools::Tools::Audio {

constexpr float smallDelta = 0.0001f;  // seconds: what is shorter happens at once

// A value on its way to another one.
class AudioLerper {
public:
    bool GetIsLerping() const { return _value != _target; }
    float GetValue() const { return _value; }
    float GetTargetValue() const { return _target; }

    void Lerp(float target, float duration) {
        if (!GetIsLerping() && _value == target) return;
        _target = target;
        if (duration < smallDelta)
            _value = target;
        else
            _slope = (target - _value) / duration;
    }
    void Update(float delta) {
        if (!GetIsLerping()) return;
        float next = _value + _slope * delta;
        _value = _slope > 0 ? std::min(next, _target) : std::max(next, _target);
    }

private:
    float _value = 0, _target = 0;
    float _slope = 0;  // a second
};

}  // namespace TamsoTools::Tools::Audio
