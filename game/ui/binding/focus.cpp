/*
 * Moves the selection for keyboard users: at each release of Tab to a neighbor or the default, and
 * one frame after an object is enabled. Both ways end in Focus, which also starts editing in an
 * input field.
 */
#include "ui/binding/focus.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/objects/object.h"
#include "engine/ui/event_system.h"
#include "engine/ui/input_field.h"

namespace {
void Focus(Object* object) {
    EventSystem::Select(object);
    if (auto* field = object->Get<InputField>()) field->StartEditing();
}
}  // namespace

void TabNavigation::Awake() {
    if (isMobilePlatform) SetEnabled(false);
}

void TabNavigation::LateUpdate() {
    if (!Input::IsKeyUp("Tab")) return;
    Object* selected = EventSystem::Selected();
    if (Selectable* next = Next(selected ? selected->Get<Selectable>() : nullptr)) Focus(next->object);
}

Selectable* TabNavigation::Next(const Selectable* current) const {
    Selectable* next = nullptr;
    if (current)
        next = Direction == DirectionEnum::LeftRight ? current->FindSelectableOnRight()
                                                     : current->FindSelectableOnDown();
    // Also reached when the selected object is no Selectable. Default may be null, and then the
    // selection stays.
    return next ? next : Default.Get();
}

void SelectOnEnable::OnEnable() {
    if (!DisableOnMobile || !isMobilePlatform) StartRoutine(SelectLater());
}

Routine SelectOnEnable::SelectLater() {
    co_await NextFrame{};
    // Checked anew, as the object may have been switched off during the wait.
    if (IsActiveAndEnabled()) Focus(object);
}

REGISTER(TabNavigation);
REGISTER(SelectOnEnable);
