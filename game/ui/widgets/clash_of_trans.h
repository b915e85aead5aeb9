#pragma once
#include <functional>
#include "base/describe.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class RectTransform;

// Two panels clash together over the screen, and go apart again. What must change unseen does so between.
class ClashOfTrans : public Behaviour {
public:
    // Seconds; those that aren't positive are taken from the scene.
    void Clash(std::function<void()> onClash = {}, std::function<void()> onClashOut = {},
               float forceClashTime = -1, float forceClashOutTime = -1, float forceClashStopTime = -1);

    void Awake() override;

private:
    float _clashTime = 1, _clashOutTime = 1, _clashStopTime = 0.1f;
    Curve _clashCurve{{{0, 0, 0, 0}, {1, 1, 2, 2}}};  // from start (0) to end (1) over the share of the time
    Curve _clashOutCurve{{{0, 1, 0, 0}, {1, 0, -2, -2}}};  // and back
    Ref<RectTransform> _startTrans1, _startTrans2, _endTrans1, _endTrans2, _transToMove1, _transToMove2;
    bool _enableDisableRootOnClash = true;  // its object is on only while they clash
    Ref<Object> _effectOnClash;             // a template
    Ref<Object> _effectOnClashTransSpawPos;
    float _progressToEffectOnClash = 0.5f;  // of the way in and out together

    struct Times {
        float in, out, stop;
    };
    Routine Run(std::function<void()> onClash, std::function<void()> onClashOut, Times times);
    void Place(float share);
    void ShowEffect(float progress, bool& isShown);

    BOOST_DESCRIBE_CLASS(ClashOfTrans, (Behaviour), (), (),
                         (_clashTime, _clashOutTime, _clashStopTime, _clashCurve, _clashOutCurve,
                          _startTrans1, _startTrans2, _endTrans1, _endTrans2, _transToMove1, _transToMove2,
                          _enableDisableRootOnClash, _effectOnClash, _effectOnClashTransSpawPos,
                          _progressToEffectOnClash))
};
