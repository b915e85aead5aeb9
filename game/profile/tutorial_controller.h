#pragma once
#include "base/log.h"
#include "profile/tutorial_steps.h"

// What a new player has learned so far.
class TutorialController {
public:
    using NewStep = TutorialStep;
    static constexpr auto KeySteps = tutorialKeySteps;

    static bool StepCompleted(NewStep) { return true; }
    static void CompleteTutorialStep(NewStep step) { LogInfo("TUTORIAL STEP COMPLETED: ", int(step)); }
};
