/*
 * Frames the script and paces it between the turns: it starts and ends it, waits, shows objects,
 * highlights them and lets avatars speak. Some states do their work and call NextState within
 * OnEnter; the others leave after a time, a tap or the end of a bubble. TutorialPhaseEnded, set by
 * the end state, makes the start state skip the script from then on.
 */
#include "pvp/tutorial/telling_states.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/scenes/scene.h"
#include "match/gameplay_controller.h"
#include "match/tutorial_events.h"
#include "pvp/shoot_pvp.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float lineTime = 4;         // seconds
constexpr float longestLineTime = 5;  // seconds; a bubble that is not on the screen never tells of its end
}  // namespace

void TutorialStateStart::OnEnter() {
    // The count leaves out the last container, so as an index it points to that one's first state.
    // Returning before the base OnEnter also keeps a skipped script from completing a step.
    if (TutorialEvents::TutorialPhaseEnded)
        return _controller->GoToState(_tutorialStatesContainer->TutorialStatesCount());
    TutorialState::OnEnter();
    TutorialEvents::onScriptStarted();
    _camera->SetActive(true);
    _controller->NextState();
}

void TutorialStateEnd::OnEnter() {
    TutorialState::OnEnter();
    _camera->SetActive(false);
    // Set before the listeners are told, so that they already find the phase ended.
    TutorialEvents::TutorialPhaseEnded = true;
    TutorialEvents::onScriptEnded();
    _controller->GoToState<GameplayStateShootPVP>();
}

// Leaves out the base OnEnter, so settings that act on entering have no effect here; the step is
// completed by the base OnExit.
void TutorialStateCompleteStep::OnEnter() { _controller->NextState(); }

void TutorialStateWait::OnEnter() {
    TutorialState::OnEnter();
    NextStateAfter(_time);
}

void TutorialStateTapToContinue::OnEnter() {
    TutorialState::OnEnter();
    _tapObject->SetActive(true);
    StartRoutine(WaitForTap());
}

Routine TutorialStateTapToContinue::WaitForTap() {
    // Looks at the button only from the next frame on, so a press in the frame of entering doesn't
    // count.
    do co_await NextFrame{};
    while (!Input::IsButtonDown());
    _tapObject->SetActive(false);
    _controller->NextState();
}

void TutorialStateShowObjects::OnEnter() {
    TutorialState::OnEnter();
    for (const Data& data : _objectsToShow) data.Target->SetActive(data.Show);
    _controller->NextState();
}

void TutorialStateHighlight::OnEnter() {
    // The base may clear earlier highlights, so it must run before the new ones are added. These
    // outlast this state, until one that clears them is entered.
    TutorialState::OnEnter();
    for (const std::string& name : _names) {
        if (Object* target = Scenes::FindObject(name))
            Highlight(target);
        else
            LogError("Cannot highlight object with name ", name);
    }
    _controller->NextState();
}

void TutorialStateDisplayBubble::OnEnter() {
    TutorialState::OnEnter();
    std::string line =
        LocaleFile.empty() ? LocaleKey : LocalizationService::Instance()->GetFromFile(LocaleFile, LocaleKey);
    TutorialEvents::onSay({.isLocal = Speaker != PlayerType::Top, .text = line, .showTime = lineTime});
    // Not at once: a bubble also goes when its scene does.
    TutorialEvents::onBubbleHidden.Add(this, [this] { NextStateAfter(0); });
    NextStateAfter(longestLineTime);
}

void TutorialStateDisplayBubble::OnExit() {
    // Otherwise the end of a later bubble would push the script on from a state that is not this
    // one.
    TutorialEvents::onBubbleHidden.RemoveAll(this);
    TutorialState::OnExit();
}

REGISTER(TutorialStateStart);
REGISTER(TutorialStateEnd);
REGISTER(TutorialStateCompleteStep);
REGISTER(TutorialStateWait);
REGISTER(TutorialStateTapToContinue);
REGISTER(TutorialStateShowObjects);
REGISTER(TutorialStateHighlight);
REGISTER(TutorialStateDisplayBubble);
