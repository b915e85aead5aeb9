/*
 * Changes members of objects and plain values over time, and calls back at the end. Each tween
 * lives in a slot, and a handle holds the slot's number with a generation, so it finds nothing
 * once that tween has ended. Add takes a slot, Begin reads the first value, the chained calls
 * adjust the tween, and Advance steps what runs in order of creation. Ending only marks a tween;
 * ReleaseEnded hands its slot back outside of a pass. The functions at the end build moves, turns,
 * fades, flights and delayed calls from this.
 */
#include "engine/motion/tween.h"
#include <algorithm>
#include <cmath>
#include <deque>
#include <optional>
#include <vector>
#include "base/log.h"
#include "engine/app/time.h"
#include "engine/draw/drawable.h"
#include "engine/motion/curve.h"
#include "engine/objects/object.h"

// One slot, used by tween after tween. Add resets what would carry over, ReleaseEnded has emptied
// the callbacks by then, and an old curve doesn't count while hasCurve is false.
struct Tween::Running {
    uint32_t generation = 1;  // handles of an earlier use of this slot read as done
    Ref<Referable> target;
    Ref<Object> object;  // the target itself, or the object that the target belongs to
    const TweenMember* member = nullptr;
    TweenMember::Value from{}, to{};
    std::function<void(float)> value;  // of ValueTo
    std::function<void()> done;
    Ease ease = Ease::Linear;
    Curve curve;  // instead of the ease; keeps its memory for the next use
    bool hasCurve = false;
    double time = 0;  // since the delay was over, below 0 before that
    float seconds = 0;
    int legs = 1;  // ways to go, there or back; -1 is for ever
    bool turnsBack = false;
    bool begun = false;
    bool ended = false;
    int64_t bornIn = 0;  // its time begins after this frame

    void End() {
        ended = true;
        // Handles read as done from here on, even though the slot is released later.
        ++generation;
    }
    // An endless tween never completes, and one whose target is gone ends without its callback, so
    // neither owes anything.
    bool OwesCompletion() const { return !ended && done && legs >= 0 && target; }
};

namespace {
// A deque, because Step holds a reference to its tween while a callback may add slots; growth at
// the end leaves that reference valid.
std::deque<Tween::Running>& Slots() {
    static auto* slots = new std::deque<Tween::Running>;
    return *slots;
}
std::vector<uint32_t> running;  // slots in order of creation, so that the later one writes last
std::vector<uint32_t> freeSlots;
// Keeps Clear from shortening the list while a pass goes through it.
bool advancing = false;

// An error in a callback ends that call alone.
template <class Call>
void Guard(const char* what, const Tween::Running& tween, Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        LogError(what, " of a tween failed", tween.object ? " on " + tween.object->Path() : "", ": ",
                 error.what());
    }
}
}  // namespace

Tween::Running* Tween::Find() const {
    // Slots count from generation 1, so 0 is a handle that never had a tween.
    if (!_generation) return nullptr;
    Running& tween = Slots()[_slot];
    return tween.generation == _generation ? &tween : nullptr;
}

Tween& Tween::WithEase(Ease ease) {
    if (Running* tween = Find()) tween->ease = ease;
    return *this;
}

Tween& Tween::WithCurve(const Curve& curve) {
    if (Running* tween = Find()) {
        tween->curve = curve;
        tween->hasCurve = true;
    }
    return *this;
}

Tween& Tween::After(float seconds) {
    Running* tween = Find();
    if (!tween || seconds <= 0) return *this;
    // Share 0 puts the first value back for the time of the delay. An alpha sent from 0.2 to 1 in
    // 0 seconds is 1 at once, 0.2 again after this call, and 1 when the delay is over.
    if (tween->begun && tween->seconds <= 0) Tweens::Apply(*tween, 0);  // it had set its value at once
    // Begin will run again after the delay, so a member's first value is read then and not at
    // creation.
    tween->begun = false;
    tween->time = -double(seconds);
    return *this;
}

Tween& Tween::Repeat(int times) {
    if (Running* tween = Find()) tween->legs = times;
    return *this;
}

Tween& Tween::PingPong(int times) {
    if (Running* tween = Find()) {
        // There and back are two legs, so 3 times make 6. A negative count stays negative, for
        // ever.
        tween->legs = times < 0 ? times : 2 * times;
        tween->turnsBack = true;
    }
    return *this;
}

Tween& Tween::OnDone(std::function<void()> done) {
    // The completion comes from Step and not from Begin, so this is in time even for a tween of 0
    // seconds.
    if (Running* tween = Find()) tween->done = std::move(done);
    return *this;
}

void Tween::Cancel() {
    if (Running* tween = Find()) tween->End();
}

bool Tween::IsDone() const {
    Running* tween = Find();
    return !tween || !tween->target;
}

Tween Tweens::Add(Referable* target, float seconds) {
    if (!target) throw DeadReference();
    if (freeSlots.empty()) {
        // A new slot goes through the free list, so that the code below has one way to take it.
        freeSlots.push_back(uint32_t(Slots().size()));
        Slots().emplace_back();
    }
    Tween handle;
    handle._slot = freeSlots.back();
    freeSlots.pop_back();
    running.push_back(handle._slot);

    Running& tween = Slots()[handle._slot];
    handle._generation = tween.generation;
    tween.target = target;
    // CancelAllBelow and OwesCompletion go by this object. For a target that is neither a
    // behaviour nor an object it is null, and they pass the tween over.
    if (auto* behaviour = dynamic_cast<Behaviour*>(target))
        tween.object = behaviour->object;
    else
        tween.object = dynamic_cast<Object*>(target);
    tween.member = nullptr;
    tween.ease = Ease::Linear;
    tween.hasCurve = tween.turnsBack = tween.begun = tween.ended = false;
    tween.time = 0;
    tween.seconds = seconds;
    tween.legs = 1;
    tween.bornIn = Time::Frame();
    return handle;
}

Tween Tweens::Start(Referable* target, const TweenMember& member, TweenMember::Value to, float seconds) {
    Tween handle = Add(target, seconds);
    // The handle is fresh, so Find can't give null here.
    Running& tween = *handle.Find();
    tween.member = &member;
    tween.to = to;
    Begin(tween);
    return handle;
}

// Runs at creation, and again after a delay. Without a duration the end value is set right here,
// while the completion waits for a pass of Advance.
void Tweens::Begin(Running& tween) {
    tween.begun = true;
    if (tween.member) tween.from = tween.member->read(tween.target);
    if (tween.seconds <= 0) Apply(tween, 1);
}

void Tweens::Apply(Running& tween, float share) {
    Guard("A step", tween, [&] {
        // A tween of CallAfter has neither a value nor a member: its steps do nothing.
        if (tween.value)
            tween.value(share == 1 ? tween.to[0] : Lerp(tween.from[0], tween.to[0], share));
        else if (tween.member)
            tween.member->write(tween.target, tween.from, tween.to, share);
    });
}

void Tweens::Step(Running& tween) {
    // Ends without a completion, as the callback may count on the target.
    if (!tween.target) return tween.End();
    if (tween.bornIn != Time::Frame()) tween.time += Time::Delta();
    // Still within the delay, where the time is below 0.
    if (tween.time < -Time::rounding) return;
    if (!tween.begun) Begin(tween);

    bool last = true, back = tween.turnsBack;
    float share = 1;
    if (tween.seconds > 0) {
        // Counts legs. In a tween of 2 seconds, 5 seconds give 2.5: leg 2, half way. When it turns
        // back, legs 1, 3 and so on are the ways back.
        double way = (tween.time + Time::rounding) / tween.seconds;
        last = tween.legs >= 0 && way >= tween.legs;
        if (!last) {
            double leg = std::floor(way);
            // The rounding added to way can put the leg slightly ahead of the time, which would
            // make the share negative.
            share = std::clamp(float(tween.time / tween.seconds - leg), 0.f, 1.f);
            back = tween.turnsBack && std::fmod(leg, 2) == 1;
        }
        // On the last step share is 1 and back still equals turnsBack, so a PingPong(1) with its 2
        // legs ends at share 0, where it began.
        if (back) share = 1 - share;
        share = tween.hasCurve ? tween.curve.At(share) : Eased(tween.ease, share);
        Apply(tween, share);
    }
    // The step's own callback may have cancelled the tween, and then no completion follows.
    if (!last || tween.ended) return;
    // Ended before the callback runs, so that handles and OwesCompletion already see it as over. A
    // tween started in the callback gets another slot, since this one isn't free until the pass is
    // done.
    tween.End();
    if (auto done = std::move(tween.done)) Guard("The completion", tween, done);
}

void Tweens::Advance() {
    advancing = true;
    // By index, because running may move in memory when a callback starts a tween.
    for (size_t i = 0, count = running.size(); i < count; ++i)  // callbacks may start more, for the next pass
        if (Running& tween = Slots()[running[i]]; !tween.ended) Step(tween);
    advancing = false;
    ReleaseEnded();
}

// Callbacks are freed here and not when a tween ends: it may have been ended by its own callback.
void Tweens::ReleaseEnded() {
    // Keeps the order of those that remain, on which the order of writing rests.
    std::erase_if(running, [](uint32_t slot) {
        Running& tween = Slots()[slot];
        if (!tween.ended) return false;
        tween.value = nullptr;
        tween.done = nullptr;
        freeSlots.push_back(slot);
        return true;
    });
}

// Takes the tweens of an object and of its own behaviours, but not those of its children.
void Tweens::CancelAll(Referable* target) {
    if (!target) return;
    // End runs no callback, so the list can't change under this loop.
    for (uint32_t slot : running)
        if (Running& tween = Slots()[slot];
            !tween.ended && (tween.target == target || tween.object == target))
            tween.End();
}

namespace {
// The top counts as below itself. A null object is below nothing.
bool IsBelow(const Object* object, const Object* top) {
    while (object && object != top) object = object->Parent();
    return object != nullptr;
}
}  // namespace

void Tweens::CancelAllBelow(Object* object) {
    for (uint32_t slot : running)
        if (Running& tween = Slots()[slot]; !tween.ended && IsBelow(tween.object, object)) tween.End();
}

bool Tweens::OwesCompletion(Object* object) {
    return std::any_of(running.begin(), running.end(), [&](uint32_t slot) {
        Running& tween = Slots()[slot];
        return tween.OwesCompletion() && IsBelow(tween.object, object);
    });
}

void Tweens::Clear() {
    for (uint32_t slot : running)
        if (Running& tween = Slots()[slot]; !tween.ended) tween.End();
    // During a pass Advance still uses the list, and releases the ended ones itself afterwards.
    if (!advancing) ReleaseEnded();
}

// The end is exact: rules compare places.
TweenMember::Value TweenMember::Blend(const Value& from, const Value& to, float share) {
    if (share == 1) return to;
    Value value;
    for (size_t i = 0; i < value.size(); ++i) value[i] = Lerp(from[i], to[i], share);
    return value;
}

namespace {
using Values = TweenMember::Value;

Values Pack(Vector3 v) { return {v.x, v.y, v.z}; }
Values Pack(Color c) { return {c.r, c.g, c.b, c.a}; }
Vector3 ToVector(const Values& v) { return {v[0], v[1], v[2]}; }

// A member with a getter and a setter of its object.
template <Vector3 (Object::*get)() const, void (Object::*set)(Vector3)>
constexpr TweenMember place{
    [](Referable* target) { return Pack((static_cast<Object*>(target)->*get)()); },
    [](Referable* target, const Values& from, const Values& to, float share) {
        (static_cast<Object*>(target)->*set)(ToVector(TweenMember::Blend(from, to, share)));
    }};

constexpr TweenMember angle{
    [](Referable* target) { return Values{static_cast<Object*>(target)->LocalAngle()}; },
    [](Referable* target, const Values& from, const Values& to, float share) {
        static_cast<Object*>(target)->SetLocalAngle(TweenMember::Blend(from, to, share)[0]);
    }};

constexpr TweenMember color{
    [](Referable* target) { return Pack(static_cast<Drawable*>(target)->GetColor()); },
    [](Referable* target, const Values& from, const Values& to, float share) {
        Values value = TweenMember::Blend(from, to, share);
        static_cast<Drawable*>(target)->SetColor({value[0], value[1], value[2], value[3]});
    }};

constexpr TweenMember alpha{
    [](Referable* target) { return Values{static_cast<Drawable*>(target)->Alpha()}; },
    [](Referable* target, const Values& from, const Values& to, float share) {
        static_cast<Drawable*>(target)->SetAlpha(TweenMember::Blend(from, to, share)[0]);
    }};

// The angles after a turn about an axis of the object's own.
Vector3 Turned(Vector3 angles, Vector3 axis, float degrees) {
    // An axis without length has no direction and can't be scaled to 1.
    if (axis == Vector3{}) return angles;
    axis *= 1 / axis.Length();
    // Angles apply about z, then y, then x. So a turn about one of these adds up while the earlier are 0.
    bool addsUp = axis.x == 0 && (axis.y == 0 || (axis.z == 0 && angles.z == 0));
    if (axis.y == 0 && axis.z == 0 && angles.y == 0 && angles.z == 0) addsUp = true;
    // Adding also keeps whole turns: 720 degrees about z from 10 end at 730, where the way through
    // the matrix gives angles from -180 to 180 only.
    if (addsUp) return angles + axis * degrees;

    float s = std::sin(Radians(degrees)), c = std::cos(Radians(degrees));
    // Rodrigues' formula: the part of v along the axis stays, and the rest turns about it.
    auto turn = [&](Vector3 v) {
        Vector3 cross{axis.y * v.z - axis.z * v.y, axis.z * v.x - axis.x * v.z, axis.x * v.y - axis.y * v.x};
        float along = axis.x * v.x + axis.y * v.y + axis.z * v.z;
        return v * c + cross * s + axis * (along * (1 - c));
    };
    // The turn stands on the right, so it acts about the object's own axis, before its present
    // angles.
    Matrix m =
        Matrix::From({}, angles, {1, 1, 1}) * Matrix{turn({1, 0, 0}), turn({0, 1, 0}), turn({0, 0, 1}), {}};
    // In this order of angles m.z.x is the sine of y. Rounding may bring it just past 1, where
    // asin has no result.
    float y = std::asin(std::clamp(m.z.x, -1.f, 1.f));
    return {Degrees(std::atan2(-m.z.y, m.z.z)), Degrees(y), Degrees(std::atan2(-m.y.x, m.x.x))};
}

// Goes from the angles at the start; its end value is the axis, and the degrees in the fourth place.
constexpr TweenMember turn{
    [](Referable* target) { return Pack(static_cast<Object*>(target)->LocalAngles()); },
    [](Referable* target, const Values& from, const Values& to, float share) {
        // Each step sets out from the first angles, so rounding doesn't add up. The share scales
        // the degrees alone: 90 at 0.5 turn by 45.
        static_cast<Object*>(target)->SetLocalAngles(Turned(ToVector(from), ToVector(to), to[3] * share));
    }};
}  // namespace

Tween MoveTo(Object* target, Vector3 worldPosition, float seconds) {
    return Tweens::Start(target, place<&Object::Position, &Object::SetPosition>, Pack(worldPosition),
                         seconds);
}
Tween MoveLocalTo(Object* target, Vector3 position, float seconds) {
    return Tweens::Start(target, place<&Object::LocalPosition, &Object::SetLocalPosition>, Pack(position),
                         seconds);
}
Tween ScaleTo(Object* target, Vector3 scale, float seconds) {
    return Tweens::Start(target, place<&Object::LocalScale, &Object::SetLocalScale>, Pack(scale), seconds);
}
Tween TurnTo(Object* target, float localDegrees, float seconds) {
    // Goes between the plain numbers: from a reading of 350 to 10 it turns back by 340, not on by
    // 20.
    return Tweens::Start(target, angle, {localDegrees}, seconds);
}
Tween TurnAbout(Object* target, Vector3 axis, float degrees, float seconds) {
    return Tweens::Start(target, turn, {axis.x, axis.y, axis.z, degrees}, seconds);
}
Tween ColorTo(Drawable* target, Color to, float seconds) {
    return Tweens::Start(target, color, Pack(to), seconds);
}
Tween AlphaTo(Drawable* target, float to, float seconds) {
    return Tweens::Start(target, alpha, {to}, seconds);
}

Tween ValueTo(Referable* target, float from, float to, float seconds, std::function<void(float)> step) {
    Tween handle = Tweens::Add(target, seconds);
    Tween::Running& tween = *handle.Find();
    tween.from = {from};
    tween.to = {to};
    // Must be in place before Begin, which calls it at once when there is no duration.
    tween.value = std::move(step);
    Tweens::Begin(tween);
    return handle;
}

namespace {
// The path tells the place after this share of the way from the start, which counts when the delay is over.
template <class Path>
Tween Fly(Object* target, float seconds, Path path) {
    return ValueTo(target, 0, 1, seconds,
                   [target, path, start = std::optional<Vector3>()](float share) mutable {
                       // Read at the first step, so that what moves the target during a delay
                       // still counts.
                       if (!start) start = target->Position();
                       target->SetPosition(path(*start, share));
                   });
}
}  // namespace

// The goal must exist at the call, since its position is read at once.
Tween FlyTo(Object* target, Object* goal, float seconds) {
    // If the goal is gone on the way, its last place remains.
    return Fly(target, seconds,
               [goal = Ref(goal), end = goal->Position()](Vector3 start, float share) mutable {
                   // Read anew at each step, so the flight bends after a goal that moves.
                   if (goal) end = goal->Position();
                   return share == 1 ? end : Lerp(start, end, share);
               });
}

Tween FlyAlong(Object* target, Vector3 first, Vector3 later, Vector3 end, float seconds) {
    // A cubic Bezier curve: it leaves towards first and arrives from later, without having to
    // touch either. Half way the four points weigh 1/8, 3/8, 3/8 and 1/8.
    return Fly(target, seconds, [=](Vector3 start, float share) {
        float left = 1 - share;
        return start * (left * left * left) + first * (3 * left * left * share) +
               later * (3 * left * share * share) + end * (share * share * share);
    });
}

Tween CallAfter(Referable* target, float seconds, std::function<void()> call) {
    // Even with 0 seconds the call comes from a pass of Advance and not from here, and it doesn't
    // come if the target is gone by then.
    return ValueTo(target, 0, 0, seconds, nullptr).OnDone(std::move(call));
}
