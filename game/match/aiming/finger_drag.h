#pragma once
#include <limits>
#include "base/math/vector.h"

class DragHandler;

// Turns a drag on the board into an aim, like a slingshot: pull down and left to shoot up and right.
class FingerDrag {
public:
    explicit FingerDrag(DragHandler& aim) : _aim(aim) {}

    void Watch(bool isHisNext);          // in every frame; whether the next turn is his as well
    void HandleInput();                  // of this frame
    void Wait() { _firesFrom = never; }  // until the next input, which begins a turn
    void Forget() { _startTouchPoint = _currentTouchPoint = {}; }
    Vector2 PullStart() const { return _startTouchPoint; }  // pixels, as the pull
    Vector2 Pull() const { return _startTouchPoint - _currentTouchPoint; }
    bool IsInTargetingZone() const;

private:
    DragHandler& _aim;
    Vector2 _startTouchPoint, _currentTouchPoint, _pressPoint;
    bool _isMeant = false;  // for a shot, by the finger that is down
    static constexpr double never = std::numeric_limits<double>::infinity();
    double _firesFrom = never, _idleUntil = -never;  // real seconds since the start

    float Angle() const;
};
