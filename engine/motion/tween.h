#pragma once
#include <functional>
#include "engine/math/vector.h"
#include "engine/motion/ease.h"
#include "engine/ref.h"

struct Curve;
class Object;
class Behaviour;

// A running movement. `co_await tween` waits for its end.
class Tween {
public:
    // All of these may follow the call that started it: MoveTo(ball, to, 0.2f).WithEase(Ease::OutBack).
    Tween& WithEase(Ease ease);
    Tween& WithCurve(const Curve& curve);            // over the share of the time
    Tween& After(float seconds);                     // the start value is read when the delay is over
    Tween& Repeat(int times = -1);                   // from the start each time; -1 is for ever
    Tween& PingPong(int times = -1);                 // there and back
    Tween& OnStep(std::function<void(float)> step);  // the eased share
    Tween& OnDone(std::function<void()> done);       // never lost while the target lives, even inactive

    void Cancel();        // without completion
    bool IsDone() const;  // ended, cancelled, or its target is gone

private:
    friend class Tweens;
    uint32_t _id = 0;
};

// Tweens run on game time, after the routines of each frame. Of several on one member the later one wins.
// Duration 0 sets the value inside the call; the completion follows in the next pass.
Tween MoveTo(Object* target, Vector3 worldPosition, float seconds);
Tween MoveLocalTo(Object* target, Vector3 position, float seconds);
Tween TurnTo(Object* target, float localDegrees, float seconds);              // about the view axis
Tween TurnAbout(Object* target, Vector3 axis, float degrees, float seconds);  // by this much, in local space
Tween ScaleTo(Object* target, Vector3 scale, float seconds);
Tween ColorTo(Behaviour* drawable, Color color,
              float seconds);  // anything with a colour, see draw/drawable.h
Tween AlphaTo(Behaviour* drawable, float alpha, float seconds);
Tween ValueTo(Referable* target, float from, float to, float seconds, std::function<void(float)> step);
Tween CallAfter(Referable* target, float seconds, std::function<void()> call);

class Tweens {
public:
    static void CancelAll(Referable* target);  // those of one target, without completion
    static bool OwesCompletion(
        Object* object);  // it or a child has a tween whose completion is still to come
    static void Clear();
    static void Advance();
};
