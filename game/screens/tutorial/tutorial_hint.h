#pragma once
#include <string>
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class RectTransform;
class Tooltip;

// The template Tutorial/Hint: a frame around a control of any canvas, a hand on that frame, and a bubble
// beside it. They follow the control, and are not seen without it.
class TutorialHint : public Behaviour {
public:
    void OnEnable() override;
    void LateUpdate() override;

private:
    std::string _targetName;  // or path
    Vector2 _margin{20, 20};  // from the control to the frame, canvas units
    Ref<RectTransform> _frame;
    Ref<Tooltip> _bubble;
    Ref<Object> _target;

    void Show(bool isShown);

    BOOST_DESCRIBE_CLASS(TutorialHint, (Behaviour), (), (), (_targetName, _margin, _frame, _bubble))
};
