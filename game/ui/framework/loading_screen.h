#pragma once
#include <functional>
#include <string>
#include "base/event.h"
#include "engine/motion/tween.h"
#include "engine/objects/behaviour.h"

class CanvasGroup;

// Covers everything while scenes come and go. It lies in a scene that stays.
class LoadingScreen : public Behaviour {
public:
    // Seconds. A new fade takes the place of one that still runs, whose completion comes all the same.
    static void Show(float time, std::function<void()> onComplete = {});
    static void Hide(float time);
    static inline Event<> onShown;  // the screen "Loading", for the analytics

    void Awake() override { _instance = this; }

private:
    static Ref<LoadingScreen> _instance;
    Ref<CanvasGroup> _canvasGroup;
    Tween _fade;

    void Fade(bool isShown, float time);

    BOOST_DESCRIBE_CLASS(LoadingScreen, (Behaviour), (), (), (_canvasGroup))
};

// Watches one step of the start at a time: when it takes too long, the player must be told.
class LoadingSentinel {
public:
    explicit LoadingSentinel(Behaviour* routineExecutor) : _executor(routineExecutor) {}
    void WaitFor(std::string step);  // from now on for this one; an empty name only stops
    void Stop() { _watch.Stop(); }

    static inline Event<> onLoadingError;

private:
    Ref<Behaviour> _executor;
    RoutineHandle _watch;

    static Routine Watch(std::string step);
};

// Waits for a condition, calls back once, and is gone.
class UIWaitForCondition : public Behaviour {
public:
    void Initialize(std::function<bool()> removeCondition, std::function<void()> onComplete = {});
    void Update() override;

private:
    std::function<bool()> _removeCondition;
    std::function<void()> _onComplete;

    BOOST_DESCRIBE_CLASS(UIWaitForCondition, (Behaviour), (), (), ())
};
