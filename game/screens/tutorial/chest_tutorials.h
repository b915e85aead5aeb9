#pragma once
#include "screens/chests/chest_info_popup.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/main_page/main_menu.h"
#include "screens/tutorial/outgame_tutorial.h"

// These four follow the first duel's chest from its slot to its opening. One that can't find the control that
// it waits for ends.

// It goes by the chest, and returns as long as that waits for the same tap: its steps are done as soon as he
// sees it, and he may leave it then.
template <class DataModel>
class ChestTutorialOf : public OutgameTutorialOf<DataModel> {
public:
    bool Completed() const override {
        return TutorialController::StepCompleted(TutorialStep::MainMenuFTUEEnd);
    }
};

// Tap the chest.
class UnlockChestTutorial : public ChestTutorialOf<UIMainMenuDM> {
public:
    bool Ready() const override;
    TutorialStep FinalStep() const override { return TutorialStep::unlock_chest_click; }
    void OnEnterView(const Type& type) override;

private:
    Routine Run() override;

    BOOST_DESCRIBE_CLASS(UnlockChestTutorial, (OutgameTutorial), (), (), ())
};

// Start its timer.
class StartOpeningChestTutorial : public ChestTutorialOf<UIChestInfoPopupDM> {
public:
    bool Ready() const override;
    TutorialStep FinalStep() const override { return TutorialStep::start_chest_opening_click; }
    void OnEnterView(const Type& type) override;

private:
    Routine Run() override;

    BOOST_DESCRIBE_CLASS(StartOpeningChestTutorial, (OutgameTutorial), (), (), ())
};

// Wait for it, and tap it again.
class OpenChestTutorial : public ChestTutorialOf<UIMainMenuDM> {
public:
    bool Ready() const override;
    TutorialStep FinalStep() const override { return TutorialStep::start_chest_opening_screen; }
    void OnEnterView(const Type& type) override;

private:
    Ref<Object> _whileWaiting, _tapOnChest;  // hints

    Routine Run() override;

    BOOST_DESCRIBE_CLASS(OpenChestTutorial, (OutgameTutorial), (), (), (_whileWaiting, _tapOnChest))
};

// It only notes that the chest was opened.
class ChestOpeningScreenTutorial : public OutgameTutorialOf<UIOpenChestPopupDM> {
public:
    bool Ready() const override;
    TutorialStep FinalStep() const override { return TutorialStep::chest_opening_screen; }
    void OnEnterView(const Type&) override { TutorialController::CompleteTutorialStep(FinalStep()); }

private:
    Routine Run() override;

    BOOST_DESCRIBE_CLASS(ChestOpeningScreenTutorial, (OutgameTutorial), (), (), ())
};
