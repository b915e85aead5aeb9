#pragma once
#include "engine/motion/curve.h"
#include "ui/framework/ui_view.h"

class Text;

// Clocks whose hands turn while the player waits. A curve makes the minute hand's rounds: it is read at the
// running time, so let it repeat.

// One that also swells and sways.
class ClockAnimator : public Behaviour {
public:
    Ref<RectTransform> clockFace;
    Ref<Object> handMinutes, handHours;
    Curve rotateCurve, scaleCurve, moveCurve;
    float animationSpeed = 3;        // clock seconds a second
    float moveSpeedMultiplier = -1;  // of the swaying
    float scaleOffset = 0.05f;
    float moveRange = 3;  // canvas units

    void Update() override;

private:
    float _seconds = 0, _moveSeconds = 0;

    BOOST_DESCRIBE_CLASS(ClockAnimator, (Behaviour),
                         (clockFace, handMinutes, handHours, rotateCurve, scaleCurve, moveCurve,
                          animationSpeed, moveSpeedMultiplier, scaleOffset, moveRange),
                         (), ())
};

// The hands alone, which stand still until they are told.
class SimpleClockAnimator : public Behaviour {
public:
    Ref<Object> handMinutes, handHours;
    Curve rotateCurve;
    float animationSpeed = 3;

    bool Animate() const { return _animate; }
    void SetAnimate(bool on);  // off: the minute hand goes back to its start
    void Update() override;

private:
    bool _animate = false;
    float _seconds = 0;

    BOOST_DESCRIBE_CLASS(SimpleClockAnimator, (Behaviour),
                         (handMinutes, handHours, rotateCurve, animationSpeed, Animate, SetAnimate), (),
                         (_animate))
};

// The same two with a counter of the seconds that have passed.
namespace VIDaz::Templates {
class ShakingClockAnimator : public UIController {
public:
    Ref<RectTransform> clockFace;
    Ref<Object> handMinutes, handHours;
    Ref<Text> timerText;
    bool showTimer = true;
    Curve rotationCurve, scaleCurve, movementCurve;
    float animationSpeed = 3;
    float moveSpeedMultiplier = -1;
    float scaleOffset = 0.05f;
    float moveRange = 3;

    void Awake() override;
    void Update() override;

private:
    float _elapsedSeconds = 0, _moveSeconds = 0;

    BOOST_DESCRIBE_CLASS(ShakingClockAnimator, (UIController),
                         (clockFace, handMinutes, handHours, timerText, showTimer, rotationCurve, scaleCurve,
                          movementCurve, animationSpeed, moveSpeedMultiplier, scaleOffset, moveRange),
                         (), ())
};

class SimpleClockAnimator : public UIController {
public:
    Ref<Object> handMinutesParent, handHoursParent;
    Ref<Text> timerText;
    bool showTimer = true;
    Curve rotationCurve;
    float animationSpeed = 3;

    bool Animate() const { return _animate; }
    void SetAnimate(bool on);
    void Awake() override;
    void Update() override;

private:
    bool _animate = true;
    float _elapsedSeconds = 0;

    BOOST_DESCRIBE_CLASS(SimpleClockAnimator, (UIController),
                         (handMinutesParent, handHoursParent, timerText, showTimer, rotationCurve,
                          animationSpeed, Animate, SetAnimate),
                         (), (_animate))
};
}  // namespace VIDaz::Templates
