#pragma once
#include <memory>
#include <optional>
#include <string>
#include "base/describe.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class Image;
class Text;

// Coins fly from one counter to another, and both counters follow them. Several flights may be on at once.
class CurrencyAnimation : public Behaviour {
public:
    // Between two points of the world. The texts may be none; without a `toValue` the whole `fromValue`
    // arrives.
    void Animate(Vector3 from, Vector3 to, int fromValue, Text* textFrom, Text* textTo,
                 std::optional<int> toValue = {});
    static void AnimateColor(Image* image, bool show, float time, float delay);  // seconds

private:
    float _animationDuration = 1;  // seconds that a coin flies
    Ref<Image> _coinTemplate;
    std::string _fromPrefix, _toPrefix;
    int _maxObjects = 25;
    Curve _animationCurve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};  // share of the way over the share of the time
    float _minRotation = -45, _maxRotation = 45;          // degrees
    float _randomStartRadius = 0.1f, _randomEndRadius = 0.1f;

    struct Flight;  // one call of Animate
    Routine Fly(std::shared_ptr<Flight> flight);
    void SendCoin(const std::shared_ptr<Flight>& flight);

    BOOST_DESCRIBE_CLASS(CurrencyAnimation, (Behaviour), (), (),
                         (_animationDuration, _coinTemplate, _fromPrefix, _toPrefix, _maxObjects,
                          _animationCurve, _minRotation, _maxRotation, _randomStartRadius, _randomEndRadius))
};
