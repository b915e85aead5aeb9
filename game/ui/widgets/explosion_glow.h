#pragma once
#include <optional>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class ProImage;

// A burst of light that grows while it fades. Its object is on as long as it lasts.
class ExplosionGlow : public Behaviour {
public:
    void Trigger();  // nothing while one is seen
    void Clean();    // ends it at once

private:
    Curve _fadeCurve{{{0, 0, 2, 2}, {1, 1, 0, 0}}};  // how large, and how faded, over the share of the time
    float _animTime = 0.5f;                          // seconds
    float _maxScale = 3;
    Ref<ProImage> _imageToAlphaSet;
    std::optional<Color> _fullColor;  // the image's own, until the burst has given it back

    Routine Burst();

    BOOST_DESCRIBE_CLASS(ExplosionGlow, (Behaviour), (Trigger, Clean), (),
                         (_fadeCurve, _animTime, _maxScale, _imageToAlphaSet))
};
