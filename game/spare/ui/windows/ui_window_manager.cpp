/*
 * Registers the windows below the manager by class, hides them at the start and runs the stack of
 * open ones. The windows' own shown and hidden events change the stack, not the calls that open or
 * close them: a shown window closes the top and is pushed, and a hidden top is popped and the one
 * below opened.
 */
#include "spare/ui/windows/ui_window_manager.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr double exitInterval = 2;  // seconds between the two presses that leave the game
}  // namespace

void UIWindowManager::Awake() {
    Singleton::Awake();
    // A manager that isn't the instance registers no windows.
    if (Instance() != this) return;
    for (UIWindow* window : FindAllInChildren<UIWindow>(true))
        if (!Register(window)) return;
}

bool UIWindowManager::Register(UIWindow* window) {
    // The key is the window's actual class, so a derived window isn't found under its base. Of two
    // alike the first stays, and registration ends there.
    if (!_windows.emplace(typeid(*window), window).second) {
        LogError("There are two windows of one class: ", window->object->Path());
        return false;
    }
    // Other windows send the manager no shown or hidden events, so they don't enter the stack.
    if (window->IsStackable()) {
        window->onShownEvent.Add(this, &UIWindowManager::OnShown);
        window->onHiddenEvent.Add(this, &UIWindowManager::OnHidden);
    }
    if (window->IsFullscreen()) {
        window->onShowTweenCompleted.Add(this,
                                         [this](UIWindow* shown) { onFullscreenWindowShowCompleted(shown); });
        window->onTweenedHideEvent.Add(this, [this](UIWindow* hidden) { onFullscreenWindowHide(hidden); });
    }
    return true;
}

void UIWindowManager::Start() {
    for (const auto& [type, window] : _windows)
        if (window) window->object->SetActive(false);
}

UIWindow* UIWindowManager::Top() {
    while (!_windowStack.empty() && !_windowStack.back()) _windowStack.pop_back();  // destroyed
    return _windowStack.empty() ? nullptr : _windowStack.back().Get();
}

void UIWindowManager::OnShown(UIWindow* window) {
    if (Top() && Top() != window) CloseTop(false);
    // A window that OpenTop opens again is still in the stack and must not be pushed twice.
    if (std::find(_windowStack.begin(), _windowStack.end(), window) == _windowStack.end())
        _windowStack.push_back(window);
    onActiveWindowCountChanged(int(_windowStack.size()));
}

void UIWindowManager::OnHidden(UIWindow* window) {
    // With A below B, hiding B pops it and opens A. A window hidden after another was pushed above
    // it stays in the stack, to come back later.
    if (Top() == window) {
        _windowStack.pop_back();
        OpenTop();
    }
    onActiveWindowCountChanged(int(_windowStack.size()));
}

bool UIWindowManager::CloseTop(bool isBackButton) {
    UIWindow* top = Top();
    if (!top) return false;
    // The back button leaves the decision to the window; the result is true even if it stays open.
    isBackButton ? top->OnBackButtonPress() : top->Close();
    return true;
}

void UIWindowManager::OpenTop() {
    if (UIWindow* top = Top()) top->Open();
}

// The stack is empty before the first one closes: otherwise each would open the one below it again.
void UIWindowManager::CloseAll() {
    auto open = std::exchange(_windowStack, {});
    for (size_t i = open.size(); i-- > 0;)
        if (open[i]) open[i]->Close();
}

void UIWindowManager::CloseAllInstant() {
    // Emptied first, so that no window is opened again. The loop takes the registered windows, not
    // the stack, and so reaches those that don't stack.
    _windowStack.clear();
    for (const auto& [type, window] : _windows)
        if (window && window->object->IsActive()) window->CloseInstantly();
}

void UIWindowManager::ExitWithBackButton() {
    // After a press at 10 seconds, one at 11.5 quits and one at 12 asks again. The initial minus
    // infinity makes the first press ask.
    if (Time::SinceStart() - LastTimeExitConfirmationShowed < exitInterval) return Quit();
    LastTimeExitConfirmationShowed = Time::SinceStart();
    if (LocalizationService* service = LocalizationService::Instance())
        FloatingTextController::Show(service->GetFromFile("Texts", "FT_EXIT_CONFIRMATION"));
}

void UIWindowManager::Quit() { App::Quit(); }

REGISTER(UIWindowManager);
