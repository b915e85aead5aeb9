#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include "base/math/vector.h"
#include "base/ref.h"
#include "engine/motion/ease.h"

struct Curve;
class Drawable;
class Object;

// A running movement. `co_await tween` waits for its end.
class Tween {
public:
    // All of these may follow the call that started it: MoveTo(ball, to, 0.2f).WithEase(Ease::OutBack).
    Tween& WithEase(Ease ease);
    Tween& WithCurve(const Curve& curve);       // over the share of the time
    Tween& After(float seconds);                // the start value is read when the delay is over
    Tween& Repeat(int times = -1);              // from the start each time; -1 is for ever
    Tween& PingPong(int times = -1);            // there and back
    Tween& OnDone(std::function<void()> done);  // never lost while the target lives, even inactive

    void Cancel();        // without completion
    bool IsDone() const;  // ended, cancelled, or its target is gone

    struct Running;  // what it is made of, in tween.cpp

private:
    friend class Tweens;
    friend Tween ValueTo(Referable*, float, float, float, std::function<void(float)>);
    uint32_t _slot = 0, _generation = 0;
    Running* Find() const;
};

// Tweens run on game time, after the routines of each frame. Of several on one member the later one wins.
// Duration 0 sets the value inside the call; the completion follows in the next pass.
Tween MoveTo(Object* target, Vector3 worldPosition, float seconds);
Tween MoveLocalTo(Object* target, Vector3 position, float seconds);
Tween FlyTo(Object* target, Object* goal, float seconds);  // to wherever the goal is by then
// A cubic Bezier curve: it bends towards one point at first and towards the other one later.
Tween FlyAlong(Object* target, Vector3 first, Vector3 later, Vector3 end, float seconds);
Tween TurnTo(Object* target, float localDegrees, float seconds);  // about the view axis, without a shortcut
Tween TurnAbout(Object* target, Vector3 axis, float degrees, float seconds);  // by this much, in local space
Tween ScaleTo(Object* target, Vector3 scale, float seconds);
Tween ColorTo(Drawable* target, Color color, float seconds);
Tween AlphaTo(Drawable* target, float alpha, float seconds);
Tween ValueTo(Referable* target, float from, float to, float seconds, std::function<void(float)> step);
Tween CallAfter(Referable* target, float seconds, std::function<void()> call);

// What a tween changes. A new kind of movement is one of these and a function like those above.
struct TweenMember {
    using Value = std::array<float, 4>;
    Value (*read)(Referable* target);
    void (*write)(Referable* target, const Value& from, const Value& to, float share);
    static Value Blend(const Value& from, const Value& to, float share);
};

class Tweens {
public:
    static Tween Start(Referable* target, const TweenMember& member, TweenMember::Value to, float seconds);

    // Those of one target, without completion. Those of an object's behaviours count as the object's.
    static void CancelAll(Referable* target);
    static void CancelAllBelow(Object* object);  // those of its children too
    static bool OwesCompletion(Object* object);  // it or a child has a tween whose completion is to come
    static void Clear();
    static void Advance();

private:
    friend class Tween;
    friend Tween ValueTo(Referable*, float, float, float, std::function<void(float)>);
    using Running = Tween::Running;
    static Tween Add(Referable* target, float seconds);
    static void Begin(Running& tween);
    static void Apply(Running& tween, float share);
    static void Step(Running& tween);
    static void ReleaseEnded();
};
