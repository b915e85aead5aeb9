#pragma once
#include <map>
#include <string>
#include <vector>
#include "base/event.h"
#include "engine/app/per_run.h"
#include "engine/objects/behaviour.h"
#include "profile/tutorial_steps.h"

class ChestSlotsSystem;
class OutgameTutorial;
struct Type;

// What a new player has learned so far: its static half, which anyone may ask. In the main menu it is also
// the object that starts the tutorials below it; that half is written in screens/tutorial.
class TutorialController : public Behaviour {
public:
    using NewStep = TutorialStep;
    static constexpr auto KeySteps = tutorialKeySteps;

    // Also of a step that was done before. No step has any parameters yet.
    using Parameters = std::map<std::string, std::string>;
    static inline Event<NewStep, const Parameters&> onTutorialStepCompleted;
    static inline PerRun<bool> FirstTimeBricksCollision =
        false;  // has been explained since the program's start

    // For developers and tests: every player counts as having finished the tutorial. Nothing is stored.
    static inline bool isSkipped = false;
    // Whoever logs in has finished it for good.
    static inline bool endsAtLogin = false;

    static std::string_view NameOf(NewStep step);
    static bool StepCompleted(NewStep step);  // never while nobody is logged in
    static void CompleteTutorialStep(NewStep step, const Parameters& parameters = {});
    static void UncompleteTutorialStep(NewStep step);

    // Three bands dim the screen: the HUD, the page and the page bar. Pages have a camera of their own, so
    // the band behind a lifted control must stand on that one's canvas.
    enum class BlendType { Top, Middle, Bottom };

    void Awake() override;
    void Start() override;
    void Dismiss();  // ends what runs, and switches its object off

    class ChestSlotsSystem* ChestSlotsSystem() const;
    Object* GetBlend(BlendType type) const;
    void MoveBlend(Object* target, BlendType type);
    void ResetBlends();
    void ShowBlends();
    void HideBlends();
    void SwitchInvisibleBlend(bool active);  // it only swallows taps

private:
    Ref<class ChestSlotsSystem> _chestSlotsSystem;
    Ref<Object> _blendTop, _blendMiddle, _blendBottom, _blendInvisible;
    Ref<Object> _root;  // where the bands rest
    std::vector<Ref<OutgameTutorial>> _tutorials;
    Ref<OutgameTutorial> _currentTutorial;
    const Type *_lastMenuType = nullptr, *_lastDataModelType = nullptr;
    bool _areScenesReady = false;

    Routine TakeFirstFocus();
    void OnMenuChanged(const Type& type);
    void OnPopupClosed(const Type& type);
    void OnFocusChanged(const Type& type);
    void ShowTutorial(OutgameTutorial* tutorial);

    BOOST_DESCRIBE_CLASS(TutorialController, (Behaviour), (), (),
                         (_chestSlotsSystem, _blendTop, _blendMiddle, _blendBottom, _blendInvisible, _root))
};
