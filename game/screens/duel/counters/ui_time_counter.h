#pragma once
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class PlayerController;
class RectTransform;
class Text;

// Counts the last seconds of a turn down, whoever has it.
class UITimeCounter : public Behaviour {
public:
    void Awake() override;
    void OnDisable() override;
    void Show(float timeLeft);  // seconds

private:
    Ref<RectTransform> _timeCounter;
    Ref<Text> _timeCounterText;
    Vector2 _endScale{1, 1};
    Curve _animationCurve;  // how far a number has grown, over its second
    RoutineHandle _animation;
    bool _isShootStarted = false, _isSkillAnimating = false;

    void OnTimer(PlayerController* player, float left, float total);
    Routine CountDown(float timeLeft);

    BOOST_DESCRIBE_CLASS(UITimeCounter, (Behaviour), (), (),
                         (_timeCounter, _timeCounterText, _endScale, _animationCurve))
};
