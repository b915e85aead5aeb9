#pragma once
#include <string>
#include "screens/main_page/main_menu.h"
#include "screens/tutorial/outgame_tutorial.h"

class UserProfile;

// The walk through the inventory to the first upgrade, and from there to a duel. Only a player who has closed
// the game on the first duel's results meets it: leaving them completes its final step.
class AvatarUpgradeFTUETutorial : public OutgameTutorialOf<UIMainMenuDM> {
public:
    static constexpr const char* avatarId = "wolvane";

    Ref<UserProfile> User;

    static AvatarUpgradeFTUETutorial* Running();  // none while nobody walks

    void Awake() override;
    bool Ready() const override;
    TutorialStep FinalStep() const override { return TutorialStep::tutorial_end; }

    // The screens on the way tell what was tapped.
    void CompleteInventoryButtonStep();
    void CompleteAvatarPanelButtonStep();
    void CompleteAvatarPopupStep();
    void CompleteMultiplayerButtonStep();
    void CompletePlayButtonStep();

private:
    // For each stop: its hint, if any, what it lifts, and the step that it waits for. The first one is on the
    // page bar.
    std::vector<Ref<Object>> _tutorialElements;
    std::vector<std::string> _highlightedObjectNames;
    std::vector<TutorialStep> _steps;

    Routine Run() override;
    bool HasUpgradeToMake() const;
    bool CompleteOnce(TutorialStep step);
    Routine CompleteAfter(float seconds, TutorialStep step);
    Routine Celebrate();

    BOOST_DESCRIBE_CLASS(AvatarUpgradeFTUETutorial, (OutgameTutorial), (User), (),
                         (_tutorialElements, _highlightedObjectNames, _steps))
};

// A tap on one of the walk's hints does what the control under it does.
class UIDummyElements : public Behaviour {
public:
    void OnAvatarClick();
    void OnAvatarPanelClick();
    void OnUpgradeButtonClick();
    void OnMultiplayerButtonClick();
    void OnPlayButtonClick();

    BOOST_DESCRIBE_CLASS(UIDummyElements, (Behaviour),
                         (OnAvatarClick, OnAvatarPanelClick, OnUpgradeButtonClick, OnMultiplayerButtonClick,
                          OnPlayButtonClick),
                         (), ())
};
