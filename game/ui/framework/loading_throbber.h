#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"

class ClipPlayer;

// Covers the screen as long as something is waited for, and goes by itself:
//
//     GlobalLoadingThrobber::Show(this, [this] { return _isBought; }, [this] { ShowReward(); });
//
// A wait ends with its owner, without a callback. So does one whose condition uses a Ref to what is gone.
//
// Its throbber is an object with a ClipPlayer that has the clips "Show" and "Hide".
class LoadingThrobberController : public Behaviour {
public:
    // Called back in the frame in which the condition first holds, which may be now.
    void Show(Referable* owner, std::function<bool()> condition, std::function<void()> onCompleted = {});
    bool IsVisible() const { return _isVisible; }

    void Start() override;
    void Update() override;
    // Spare from here on: no caller in the game yet.
    std::string GetStackTraces() const;  // who is still waiting

private:
    struct LoadingThrobberCondition {
        Ref<Referable> owner;
        std::function<bool()> condition;
        std::function<void()> onCompleted;
        std::string stackTrace;
    };
    std::vector<LoadingThrobberCondition> _conditions;
    Ref<Object> _loadingThrobber;
    Ref<ClipPlayer> _animation;
    bool _isVisible = false;

    enum class Outcome { Waiting, Met, Void };
    static Outcome Check(const LoadingThrobberCondition& wait);
    void CheckConditions();
    void Play(const char* clip);

    BOOST_DESCRIBE_CLASS(LoadingThrobberController, (Behaviour), (), (), (_loadingThrobber))
};

// The one for all scenes.
class GlobalLoadingThrobber : public LoadingThrobberController {
public:
    static GlobalLoadingThrobber* Instance() { return _instance; }
    static void Show(Referable* owner, std::function<bool()> condition,
                     std::function<void()> onCompleted = {});
    // For a wait that no screen owns, and that holds what it reads.
    static void Show(std::function<bool()> condition, std::function<void()> onCompleted = {});
    static bool IsShown() { return _instance && _instance->IsVisible(); }

    void Awake() override;

private:
    static Ref<GlobalLoadingThrobber> _instance;

    BOOST_DESCRIBE_CLASS(GlobalLoadingThrobber, (LoadingThrobberController), (), (), ())
};
