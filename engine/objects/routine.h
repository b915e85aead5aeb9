#pragma once
#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>
#include "base/ref.h"

// Routines tell a sequence over time as it is read: do this, wait, then do that.
//
//     Routine Spawn(int count) {
//         while (count-- > 0) { Drop(); co_await Seconds{0.1f}; }
//     }
//     StartRoutine(Spawn(3)); // runs up to the first wait at once
//
// A routine belongs to the behaviour that started it and ends with it, or when its object is switched off.
// Take parameters by value: references may be gone after the first wait.

class Behaviour;
class Routine;

struct NextFrame {};
struct EndOfFrame {};
struct NextFixedStep {};
// Of game time; 0 waits for the next frame.
struct Seconds {
    float time;
};
// Whatever the time scale.
struct RealSeconds {
    float time;
};
// Asked at once, then in every frame.
struct Until {
    std::function<bool()> isMet;
};

namespace routine_detail {
struct Promise;
enum class Wait : uint8_t { Frame, FrameEnd, FixedStep, GameTime, RealTime, Condition, Other };
struct Suspend;  // hands a routine over to the scheduler
}  // namespace routine_detail

// A running routine. Awaiting one that has ended goes straight on.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const { return bool(_promise); }
    bool IsDone() const { return !_promise; }
    // Harmless when it has ended. A routine may stop itself, and then runs to its next wait.
    void Stop() const;
    explicit operator bool() const { return IsRunning(); }

private:
    friend struct routine_detail::Promise;
    friend class Routines;
    Ref<routine_detail::Promise> _promise;
};

namespace routine_detail {
struct Promise final : Referable {
    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();  // logs

    // Every kind of wait.
    Suspend await_transform(NextFrame);
    Suspend await_transform(EndOfFrame);
    Suspend await_transform(NextFixedStep);
    Suspend await_transform(Seconds);
    Suspend await_transform(RealSeconds);
    Suspend await_transform(Until);
    Suspend await_transform(const RoutineHandle& other);
    Suspend await_transform(Routine&& inner);  // starts it for the same behaviour and waits for its end
    // Anything that tells whether it is done: a tween, a scene being loaded, an animation.
    template <class T>
    requires requires(const T& t) {
        { t.IsDone() } -> std::convertible_to<bool>;
    }
    Suspend await_transform(T condition);

    // Frames come from free lists: a ball starts a routine at every bounce.
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

    std::coroutine_handle<> Frame() { return std::coroutine_handle<Promise>::from_promise(*this); }

    Ref<Behaviour> owner;
    Promise* previousOfOwner = nullptr;  // the owner's list of routines
    Promise* nextOfOwner = nullptr;
    Ref<Promise> waiter;  // the routine to resume when this one ends
    std::function<bool()> condition;
    double wakeAt = 0;
    uint64_t waitNumber = 0;  // those that began to wait earlier resume first
    int64_t waitFrame = 0;
    int order = 0;  // routines with a lower number resume first
    Wait wait = Wait::Other;
    bool running = false, stopped = false;
};

struct Suspend {
    bool ready;
    bool await_ready() const noexcept { return ready; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
};

template <class T>
requires requires(const T& t) {
    { t.IsDone() } -> std::convertible_to<bool>;
}
Suspend Promise::await_transform(T what) {
    return await_transform(Until{[what = std::move(what)] { return what.IsDone(); }});
}
}  // namespace routine_detail

// What a coroutine gives to StartRoutine. One that is never started frees itself.
class [[nodiscard]] Routine {
public:
    using promise_type = routine_detail::Promise;
    explicit Routine(routine_detail::Promise* promise) : _promise(promise) {}
    Routine(Routine&& other) noexcept : _promise(std::exchange(other._promise, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_promise, other._promise);
        return *this;
    }
    ~Routine();

private:
    friend class Routines;
    routine_detail::Promise* _promise;
};

// The scheduler behind it; the frame loop calls it.
class Routines {
public:
    static RoutineHandle Start(Behaviour* owner, Routine routine, int order = 0);
    static void StopAll(Behaviour* owner);
    static void ResumeFrame();  // next frames, game and real seconds, conditions
    static void ResumeFixedStep();
    static void ResumeEndOfFrame();

private:
    friend class RoutineHandle;
    static void Resume(routine_detail::Promise* promise);
    static void Finish(routine_detail::Promise* promise);
};
