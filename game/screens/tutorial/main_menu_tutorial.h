#pragma once
#include <string>
#include "screens/main_page/main_menu.h"
#include "screens/tutorial/outgame_tutorial.h"

// The tour of the main page: a tap anywhere leads to the next stop.
class MainMenuFTUETutorial : public OutgameTutorialOf<UIMainMenuDM> {
public:
    bool Ready() const override { return TutorialController::StepCompleted(TutorialStep::tutorial_end); }
    TutorialStep FinalStep() const override { return TutorialStep::MainMenuFTUEEnd; }

private:
    // For each stop: its hint, what it lifts, and the step that it completes. The last one is on the page
    // bar.
    std::vector<Ref<Object>> _tutorialElements;
    std::vector<std::string> _highlightedObjectNames;
    std::vector<TutorialStep> _steps;
    std::string _nextControlName;  // where the last stop sends him: it is lifted too, and takes that tap

    Routine Run() override;

    BOOST_DESCRIBE_CLASS(MainMenuFTUETutorial, (OutgameTutorial), (), (),
                         (_tutorialElements, _highlightedObjectNames, _steps, _nextControlName))
};
