#pragma once
#include <string>
#include "match/player_type.h"
#include "pvp/tutorial/tutorial_state.h"

// The states of the script that frame it, tell and show. They leave the board alone.

// Every turn begins here. Once the script is over, it leads past it.
class TutorialStateStart : public TutorialState {
public:
    void OnEnter() override;

private:
    Ref<TutorialStatesContainer> _tutorialStatesContainer;
    Ref<Object> _camera;  // holds what the script draws over the board

    BOOST_DESCRIBE_CLASS(TutorialStateStart, (TutorialState), (), (), (_tutorialStatesContainer, _camera))
};

// Hands over to an ordinary shot.
class TutorialStateEnd : public TutorialState {
public:
    void OnEnter() override;

private:
    Ref<Object> _camera;

    BOOST_DESCRIBE_CLASS(TutorialStateEnd, (TutorialState), (), (), (_camera))
};

// Only for the step that it completes when it is left.
class TutorialStateCompleteStep : public TutorialState {
public:
    void OnEnter() override;

    BOOST_DESCRIBE_CLASS(TutorialStateCompleteStep, (TutorialState), (), (), ())
};

class TutorialStateWait : public TutorialState {
public:
    void OnEnter() override;

private:
    float _time = 0.1f;  // seconds

    BOOST_DESCRIBE_CLASS(TutorialStateWait, (TutorialState), (), (), (_time))
};

class TutorialStateTapToContinue : public TutorialState {
public:
    void OnEnter() override;

private:
    Ref<Object> _tapObject;  // shown until the tap

    Routine WaitForTap();

    BOOST_DESCRIBE_CLASS(TutorialStateTapToContinue, (TutorialState), (), (), (_tapObject))
};

class TutorialStateShowObjects : public TutorialState {
public:
    struct Data {
        Ref<Object> Target;
        bool Show = true;
        BOOST_DESCRIBE_CLASS(Data, (), (Target, Show), (), ())
    };

    void OnEnter() override;

private:
    std::vector<Data> _objectsToShow;

    BOOST_DESCRIBE_CLASS(TutorialStateShowObjects, (TutorialState), (), (), (_objectsToShow))
};

class TutorialStateHighlight : public TutorialState {
public:
    void OnEnter() override;

private:
    std::vector<std::string> _names;  // or paths; each finds one object

    BOOST_DESCRIBE_CLASS(TutorialStateHighlight, (TutorialState), (), (), (_names))
};

// An avatar says a line. It ends with the first bubble that goes, by itself or by a tap.
class TutorialStateDisplayBubble : public TutorialState {
public:
    PlayerType Speaker = PlayerType::Bottom;
    std::string LocaleKey, LocaleFile;  // without a file the key is the line

    void OnEnter() override;
    void OnExit() override;

    BOOST_DESCRIBE_CLASS(TutorialStateDisplayBubble, (TutorialState), (Speaker, LocaleKey, LocaleFile), (),
                         ())
};
