#pragma once
#include <functional>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class RectTransform;

// A text that slides back and forth inside its parent while it is wider than that. Its own rect must be as
// wide as its words (SizeFitter).
class BoundingText : public Behaviour {
public:
    void MoveToLeft();
    void MoveToRight();
    void MoveToCenter();
    void MoveToPosition(float x, float y, std::function<void()> onComplete = {});  // in place of other moves

    void Awake() override;
    void OnEnable() override { MoveToRight(); }

private:
    float _animationSpeed = 50;    // canvas units a second
    float _animationDelay = 0.3f;  // seconds before each move

    Ref<RectTransform> _rect, _parentRect;
    RoutineHandle _move;

    float Overhang() const;
    void OnResized();
    Routine Move(Vector2 target, std::function<void()> onComplete);

    BOOST_DESCRIBE_CLASS(BoundingText, (Behaviour), (), (), (_animationSpeed, _animationDelay))
};
