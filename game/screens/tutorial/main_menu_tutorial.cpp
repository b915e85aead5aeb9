/*
 * Walks the stops in one routine, showing a hint, lifting its control and waiting for a tap at
 * each.
 */
#include "screens/tutorial/main_menu_tutorial.h"
#include "base/register.h"
#include "engine/objects/object.h"

Routine MainMenuFTUETutorial::Run() {
    TutorialController::CompleteTutorialStep(TutorialStep::MainMenuFTUEStart);
    for (Object* element : _tutorialElements) element->SetActive(false);
    // The hints set the count; a shorter companion list makes at() throw. With three stops, 0 and
    // 1 use the middle band and 2 the bottom one.
    for (size_t i = 0; i < _tutorialElements.size(); ++i) {
        bool isLast = i + 1 == _tutorialElements.size();
        _tutorialElements[i]->SetActive(true);
        Highlight(_highlightedObjectNames.at(i), false, isLast ? BlendType::Bottom : BlendType::Middle);
        if (isLast) Highlight(_nextControlName, true, BlendType::Middle);
        TutorialController::CompleteTutorialStep(_steps.at(i));
        co_await WaitForClick();
        _tutorialElements[i]->SetActive(false);
        DisableHighlights();
    }
    Complete();
}

REGISTER(MainMenuFTUETutorial);
