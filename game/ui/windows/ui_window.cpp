/*
 * Opens and closes a window at once by switching its object, or hands the tweened part to event
 * listeners.
 */
#include "ui/windows/ui_window.h"
#include "base/register.h"
#include "engine/objects/object.h"

void UIWindow::Open() {
    // Taken before OpenInstantly, which makes the object active.
    bool isTweened = _isTweened && !object->IsActive();
    OpenInstantly();
    if (isTweened) onTweenedShowEvent(this);
}

void UIWindow::Close() {
    if (_isTweened && object->IsActive())
        onTweenedHideEvent(this);
    else
        CloseInstantly();
}

void UIWindow::OpenInstantly() {
    object->SetActive(true);
    onShownEvent(this);
}

void UIWindow::CloseInstantly() {
    object->SetActive(false);
    onHiddenEvent(this);
}

REGISTER(UIWindow);
