#pragma once
#include "base/event.h"
#include "profile/tutorial_steps.h"

// What a new player has learned so far.
class TutorialController {
public:
    using NewStep = TutorialStep;
    static constexpr auto KeySteps = tutorialKeySteps;

    static inline Event<NewStep> onTutorialStepCompleted;  // also of one that was done before
    static inline bool FirstTimeBricksCollision = false;   // has been explained since the program's start

    // For developers and tests: every player counts as having finished the tutorial. Nothing is stored.
    static inline bool isSkipped = false;

    static std::string_view NameOf(NewStep step);
    static bool StepCompleted(NewStep step);  // never while nobody is logged in
    static void CompleteTutorialStep(NewStep step);
    static void UncompleteTutorialStep(NewStep step);
};
