#pragma once
#include "match/gameplay_state.h"
#include "profile/tutorial_steps.h"

class SortingGroup;

// One line of the first duel's script, the template Tutorial/Script. It may complete a step of the tutorial.
class TutorialState : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override;

    // Draws it over everything else. End a brick's highlight before any shot: it would go to the pool with
    // it.
    static void Highlight(Object* target);
    static void DisableHighlights();

private:
    struct HighlightedObject {
        Ref<SortingGroup> group;
        std::vector<std::pair<Ref<Object>, int>> layers;  // of the target and of all below it, as they were
    };
    static inline std::vector<HighlightedObject> _highlightedObjects;

    bool _disableHightlightsOnEnter = false;
    bool _completeStepOnEnter = false, _completeStepOnExit = false;
    TutorialStep _newStep{};

    BOOST_DESCRIBE_CLASS(TutorialState, (GameplayState), (), (),
                         (_disableHightlightsOnEnter, _completeStepOnEnter, _completeStepOnExit, _newStep))
};

// The script's parts one after the other, and last an ordinary turn. To the match all of the script is part
// of its first turn.
class TutorialStatesContainer : public GameplayStatesContainer {
public:
    const std::vector<Ref<GameplayState>>& States() const override;
    int TutorialStatesCount() const;  // where the ordinary turn begins

private:
    std::vector<Ref<GameplayStatesContainer>> _containers;
    mutable std::vector<Ref<GameplayState>> _allStates;

    BOOST_DESCRIBE_CLASS(TutorialStatesContainer, (GameplayStatesContainer), (), (), (_containers))
};
