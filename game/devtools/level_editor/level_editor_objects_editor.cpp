/*
 * Ties three number pickers to the object being edited. Edit chooses the object and which pickers
 * show, then loads its values into them; from then on each change of a picker is written straight
 * back to that object.
 */
#include "devtools/level_editor/level_editor_objects_editor.h"
#include "base/register.h"
#include "devtools/level_editor/level_editor_grid_cell.h"
#include "engine/objects/object.h"
#include "match/objects/arena_object.h"

void LevelEditorObjectsEditor::Initialize() {
    _globalHealthSetting->Initialize(1, mostHealth, "GLOBAL HEALTH");
    _healthSetting->Initialize(1, mostHealth, "HEALTH");
    _rotationSetting->Initialize({0, 90, 180, 270}, "ROTATION");
    // Added after the pickers were initialized, so their first values reach no object. With
    // nothing edited, a change just hides the pickers again.
    _healthSetting->onValueChanged.Add(
        this, [this](int health) { _edited ? _edited->SetHealth(health) : Edit(nullptr); });
    _rotationSetting->onValueChanged.Add(
        this, [this](int rotation) { _edited ? _edited->SetRotation(rotation) : Edit(nullptr); });
    Edit(nullptr);
}

LevelEditorEditableObject* LevelEditorObjectsEditor::Edited() const { return _edited; }

void LevelEditorObjectsEditor::Edit(LevelEditorEditableObject* edited) {
    // First: a picker that is hidden while a number is typed still gives it to the object before.
    const ObjectType type = edited ? edited->Data.type : ObjectType::Empty;
    _healthSetting->object->SetActive(IsBrick(type));
    _rotationSetting->object->SetActive(type == ObjectType::HalfBrick || type == ObjectType::BounceBonus);
    _hint->SetActive(!edited);
    // This goes before the two Set calls below: they fire the listeners, which write to _edited
    // and would otherwise change the former object.
    _edited = edited;
    if (!edited) return;
    _healthSetting->Set(edited->Data.health);
    _rotationSetting->Set(edited->Data.rotation);
}

REGISTER(LevelEditorObjectsEditor);
