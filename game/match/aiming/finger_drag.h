#pragma once
#include <limits>
#include "base/math/vector.h"

class DragHandler;

// Turns a drag on the board into an aim, like a slingshot: pull down and left to shoot up and right.
class FingerDrag {
public:
    explicit FingerDrag(DragHandler& aim) : _aim(aim) {}

    void Watch(bool boardMoves);         // in every frame, whoever has the turn
    void HandleInput();                  // of this frame
    void Wait() { _firesFrom = never; }  // until the next input, which begins a turn
    void Forget() { _currentTouchPoint = _startTouchPoint; }
    Vector2 PressPoint() const { return _startTouchPoint; }  // pixels, as the pull
    Vector2 Pull() const { return _startTouchPoint - _currentTouchPoint; }
    bool IsInTargetingZone() const;

private:
    DragHandler& _aim;
    Vector2 _startTouchPoint, _currentTouchPoint;  // where the press began, and where the finger is
    bool _isMeant = false;                         // for a shot, by the finger that is down
    static constexpr double never = std::numeric_limits<double>::infinity();
    double _firesFrom = never, _movedAt = -never;  // real seconds since the start

    float Angle() const;
};
