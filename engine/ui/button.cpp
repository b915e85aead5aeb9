/*
 * Passes a click on to onClick, then _clicked, while the button is active and interactable.
 */
#include "engine/ui/button.h"
#include "base/register.h"

void Button::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    onClick();
    Call(_clicked);
}

void Button::OnPointerClick(PointerEventData* event) {
    if (event->id >= -1 && event->canClick) Click();
}

REGISTER(Button);
