/*
 * Covers the game with a fading screen, reports a loading step that takes too long, and waits for
 * conditions. Show and Hide work on the instance that Awake has set and do nothing without it, so
 * that onComplete does not come either. The sentinel runs one watch at a time; UIWaitForCondition
 * asks its condition in Update.
 */
#include "ui/framework/loading_screen.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas_group.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr float longestStep = 15;  // seconds
}

Ref<LoadingScreen> LoadingScreen::_instance;

void LoadingScreen::Show(float time, std::function<void()> onComplete) {
    if (!_instance) return;
    _instance->Fade(true, time);
    if (onComplete) CallAfter(_instance.Get(), time, std::move(onComplete));
    onShown();
}

void LoadingScreen::Hide(float time) {
    if (_instance) _instance->Fade(false, time);
}

void LoadingScreen::Fade(bool isShown, float time) {
    _canvasGroup->SetInteractable(isShown);
    _canvasGroup->blocksPointers = isShown;
    _fade.Cancel();
    // Starts from the present alpha, so a fade that replaces another does not jump.
    _fade = ValueTo(_canvasGroup.Get(), _canvasGroup->Alpha(), isShown ? 1 : 0, time,
                    [this](float alpha) { _canvasGroup->SetAlpha(alpha); });
}

void LoadingSentinel::WaitFor(std::string step) {
    Stop();
    if (!step.empty()) _watch = _executor->StartRoutine(Watch(std::move(step)));
}

// A popup waits for the player, who may take his time.
Routine LoadingSentinel::Watch(std::string step) {
    for (float waited = 0; waited < longestStep;) {
        co_await NextFrame{};
        if (!UIPopupGroup::IsPopupOpen()) waited += Time::Delta();
    }
    LogError("[LoadingSentinel] Waiting for ", step);
    onLoadingError();
}

void UIWaitForCondition::Initialize(std::function<bool()> removeCondition, std::function<void()> onComplete) {
    _removeCondition = std::move(removeCondition);
    _onComplete = std::move(onComplete);
}

void UIWaitForCondition::Update() {
    if (!_removeCondition || !_removeCondition()) return;
    // Emptied first, so that a further Update before the object is gone cannot complete twice.
    _removeCondition = nullptr;
    object->Destroy();
    if (_onComplete) _onComplete();
}

REGISTER(LoadingScreen);
REGISTER(UIWaitForCondition);
