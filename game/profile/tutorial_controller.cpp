/*
 * Answers and changes which tutorial steps are done by passing each request to the settings of the
 * current profile.
 */
#include "profile/tutorial_controller.h"
#include "base/log.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"

std::string_view TutorialController::NameOf(NewStep step) {
    return static_cast<const EnumerationType&>(TypeOf<NewStep>()).values.at(size_t(step)).name;
}

// The skip flag wins before any profile is looked up, so it holds even with nobody logged in.
bool TutorialController::StepCompleted(NewStep step) {
    UserProfile* profile = UserProfile::Current();
    return isSkipped || (profile && profile->Settings->IsTutorialStepCompleted(step));
}

void TutorialController::CompleteTutorialStep(NewStep step, const Parameters& parameters) {
    LogInfo("TUTORIAL STEP COMPLETED: ", NameOf(step));
    // Without a profile nothing is recorded, yet the event below still fires.
    if (UserProfile* profile = UserProfile::Current()) profile->Settings->CompleteTutorialStep(step);
    onTutorialStepCompleted(step, parameters);
}

void TutorialController::UncompleteTutorialStep(NewStep step) {
    if (UserProfile* profile = UserProfile::Current()) profile->Settings->UncompleteTutorialStep(step);
}
