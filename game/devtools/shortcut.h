#pragma once
#include <string_view>
#include "engine/app/input.h"
#include "engine/ui/event_system.h"
#include "engine/ui/input_field.h"

// A letter's key went down, and not to write that letter into a text field.
inline bool IsShortcutDown(std::string_view key) {
    if (!Input::IsKeyDown(key)) return false;
    auto* field = EventSystem::Selected() ? EventSystem::Selected()->Get<InputField>() : nullptr;
    return !field || !field->IsEditing();
}
