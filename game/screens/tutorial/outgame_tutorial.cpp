/*
 * Runs the life of a lesson: StartTutorial announces it and launches the subclass's Run, which
 * lifts controls and awaits taps, and EndTutorial undoes this. Lifting puts a sorted canvas on the
 * control and has the controller move a dimming band into that control's root canvas. Each lift is
 * recorded, so that the controls get back what they had.
 */
#include "screens/tutorial/outgame_tutorial.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/tap_guard.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
// Over the menu's popups, between dimming and hints. The layer Tutorial would take the taps that are meant
// for the popup of a lost connection.
constexpr int liftedOrder = 100;
}  // namespace

void OutgameTutorial::StartTutorial() {
    _isRunning = true;
    UITivaneMenuGroup::SetInTutorial(true);
    onTutorialStarted(this);
    StartRoutine(Run());
}

void OutgameTutorial::EndTutorial() {
    // Cleared even if the tutorial isn't running, so that the controller may offer it again.
    _ongoing = false;
    if (!_isRunning) return;
    DisableHighlights();
    object->SetActive(false);
    _controller->HideBlends();
    TellEnd();
}

void OutgameTutorial::TellEnd() {
    // The exchange makes the end known once per start, whether EndTutorial or OnDestroy comes
    // first.
    if (!std::exchange(_isRunning, false)) return;
    UITivaneMenuGroup::SetInTutorial(false);
    onTutorialEnded(this);
}

void OutgameTutorial::Complete(const TutorialController::Parameters& parameters) {
    // The step goes first, so that listeners to the end already find it completed.
    TutorialController::CompleteTutorialStep(FinalStep(), parameters);
    EndTutorial();
}

bool OutgameTutorial::Highlight(std::string_view name, bool allowRaycasting, BlendType blendType) {
    Object* target = Scenes::FindObject(name);
    if (!target) {
        LogInfo("There is nothing to highlight with the name ", name);
        return false;
    }
    Highlight(target, allowRaycasting, blendType);
    return true;
}

void OutgameTutorial::Highlight(Object* target, bool allowRaycasting, BlendType blendType) {
    // One that an ended highlight has left stays until the frame's end, switched off.
    std::vector<Canvas*> canvases = target->GetAll<Canvas>();
    auto own = std::ranges::find_if(canvases, &Canvas::IsEnabled);
    bool isAdded = own == canvases.end();
    Canvas* canvas = isAdded ? target->Add<Canvas>() : *own;
    if (isAdded) {
        canvas->overrideSorting = true;
        canvas->sortingLayer = SortingLayer::Popups;
        canvas->order = liftedOrder;
        canvas->takesPointers = false;
    }
    // The old value must be saved before the next line changes it, or DisableHighlights would
    // restore the wrong one.
    _highlightedObjects.push_back({canvas, isAdded, canvas->takesPointers});
    canvas->takesPointers |= allowRaycasting;
    _controller->MoveBlend(target, blendType);
}

void OutgameTutorial::DisableHighlights() {
    // Last in, first out: for a control lifted twice, the second record restores the first lift's
    // setting before the first record removes the canvas.
    for (; !_highlightedObjects.empty(); _highlightedObjects.pop_back()) {
        const auto& [canvas, isAdded, tookPointers] = _highlightedObjects.back();
        if (!canvas) continue;
        canvas->takesPointers = tookPointers;
        if (!isAdded) continue;
        // Switched off at once, so that a new Highlight in the same frame doesn't take the dying
        // canvas for the control's own.
        canvas->SetEnabled(false);
        Object::Destroy(canvas);
    }
    _controller->ResetBlends();
}

Routine OutgameTutorial::WaitForClick() {
    TapGuard::OverlookTaps();  // nobody has read the hint yet
    do co_await NextFrame{};
    while (!Input::IsButtonDown() || TapGuard::OverlooksTaps());
}

REGISTER(OutgameTutorial);
REGISTER(OutgameTutorialActions);
