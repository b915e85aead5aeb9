/*
 * Gives the script's states their common frame: on entering they may clear the highlights and
 * complete a step, on leaving complete one. Highlights lie in one list shared by all these states,
 * so one state can set them and a later one undo them. The container joins the states of several
 * parts into one sequence.
 */
#include "pvp/tutorial/tutorial_state.h"
#include "base/register.h"
#include "engine/draw/sorting_group.h"
#include "engine/objects/layers.h"
#include "engine/objects/object.h"
#include "profile/tutorial_controller.h"

void TutorialState::OnEnter() {
    if (_disableHightlightsOnEnter) DisableHighlights();
    if (_completeStepOnEnter) TutorialController::CompleteTutorialStep(_newStep);
}

void TutorialState::OnExit() {
    if (_completeStepOnExit) TutorialController::CompleteTutorialStep(_newStep);
}

void TutorialState::Highlight(Object* target) {
    HighlightedObject& record = _highlightedObjects.emplace_back(target->Add<SortingGroup>());
    record.group->sortingLayer = SortingLayer::Tutorial;
    // Walks the whole tree below the target, since each part has a layer of its own. The old layer
    // is kept beside the part for DisableHighlights; a target with two children gives three
    // records.
    std::vector<Object*> parts{target};
    while (!parts.empty()) {
        Object* part = parts.back();
        parts.pop_back();
        parts.insert(parts.end(), part->Children().begin(), part->Children().end());
        record.layers.emplace_back(part, std::exchange(part->layer, LayerByName("Tutorial")));
    }
}

// The latest first, for one may lie inside another. Some may have gone with an earlier duel.
void TutorialState::DisableHighlights() {
    // If a part is highlighted after its parent, its second record holds the Tutorial layer as the
    // old one. Undone last, that record would leave the part there; undone first, it gives way to
    // the parent's, which holds the original layer.
    for (; !_highlightedObjects.empty(); _highlightedObjects.pop_back()) {
        const HighlightedObject& record = _highlightedObjects.back();
        if (record.group) Object::Destroy(record.group);
        for (const auto& [part, layer] : record.layers)
            if (part) part->layer = layer;
    }
}

const std::vector<Ref<GameplayState>>& TutorialStatesContainer::States() const {
    // The list is rebuilt on every call, and the reference leads to that same list, so don't call
    // this while going through an earlier result.
    _allStates.clear();
    for (GameplayStatesContainer* part : _containers)
        _allStates.insert(_allStates.end(), part->States().begin(), part->States().end());
    return _allStates;
}

int TutorialStatesContainer::TutorialStatesCount() const {
    // With containers of 30 and 8 states it is 38 - 8 = 30: all but the last one's. Without
    // containers there is no back() to ask.
    return _containers.empty() ? 0 : int(States().size() - _containers.back()->States().size());
}

REGISTER(TutorialState);
REGISTER(TutorialStatesContainer);
