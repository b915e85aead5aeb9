/*
 * Switches a toggle and, through the same SetIsOn, the others of its group: turning one on turns
 * the rest off before its own listeners hear of it.
 */
#include "engine/ui/toggle.h"
#include "base/register.h"
#include "engine/objects/object.h"

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (mark) mark->SetActive(_isOn);
}

void Toggle::SetIsOn(bool on) {
    if (on == _isOn) return;
    if (!on && group && !group->allowSwitchOff && IsActiveAndEnabled()) {
        bool isLast = true;
        for (Selectable* control : Selectable::All())
            if (auto* other = dynamic_cast<Toggle*>(control);
                other && other != this && other->group == group && other->_isOn)
                isLast = false;
        if (isLast) return;
    }
    // Set before the others are switched off: each of them looks for another one that is on, and
    // the last would refuse if it did not find this one.
    _isOn = on;
    if (mark) mark->SetActive(on);
    if (on && group)
        for (Selectable* control : std::vector(Selectable::All()))
            if (auto* other = dynamic_cast<Toggle*>(control); other && other != this && other->group == group)
                other->SetIsOn(false);
    onValueChanged(on);
    Call(_changed, Value(on));
}

void Toggle::OnPointerClick(PointerEventData* event) {
    if (event->id >= -1 && IsInteractable()) SetIsOn(!_isOn);
}

REGISTER(Toggle);
REGISTER(ToggleGroup);
