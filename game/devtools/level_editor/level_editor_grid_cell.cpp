/*
 * Fills the grid's cells: a cell holds at most one placed object, which keeps its own data and
 * shows it as icon, angle and number.
 */
#include "devtools/level_editor/level_editor_grid_cell.h"
#include "base/register.h"
#include "devtools/level_editor/level_editor_icon.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/objects/arena_object.h"

namespace {
constexpr float halfBrickTextScale = 0.75f;
constexpr float halfBrickCorner = 13;  // canvas units, from the middle to the number, along each axis
}  // namespace

void LevelEditorEditableObject::Initialize(const LevelObjectData& data, const LevelEditorSprite* sprite) {
    Data = data;
    _icon->Show(sprite);
    // Other kinds still get their health stored and its text set, but hidden.
    _healthText->object->SetActive(IsBrick(data.type));
    SetHealth(data.health);
    SetRotation(data.rotation);
}

void LevelEditorEditableObject::SetHealth(int health) {
    Data.health = health;
    _healthText->SetText(ToText(health));
}

void LevelEditorEditableObject::SetRotation(int rotation) {
    Data.rotation = rotation;
    _icon->object->SetLocalAngle(float(rotation));
    if (Data.type != ObjectType::HalfBrick) return;
    _healthText->object->SetLocalScale({halfBrickTextScale, halfBrickTextScale, 1});
    // Its right angle goes round from the upper left.
    constexpr Vector2 corners[] = {{-1, 1}, {-1, -1}, {1, -1}, {1, 1}};
    // Quarter turns pick the corner, and the mask wraps them: 90 gives index 1 and (-13, -13), 360
    // gives 0 again, -90 gives 3.
    _healthText->object->Rect()->SetAnchoredPosition(corners[rotation / 90 & 3] * halfBrickCorner);
}

void LevelEditorGridCell::Initialize(int x, int y, bool highlighted) {
    _x = x;
    _y = y;
    object->name = Concat(x, "_", y);
    if (highlighted) _image->SetColor(_highlightColor);
}

// The caller checks Taken() first; an object already here would only be forgotten, not destroyed.
void LevelEditorGridCell::Take(LevelEditorEditableObject* placed) {
    _placed = placed;
    placed->object->SetParent(object, false);
    placed->object->Rect()->Stretch();
}

void LevelEditorGridCell::Clear() {
    // Destroyed at once, because the map's Load refills the cells in the same call.
    if (_placed) _placed->object->DestroyNow();
}

REGISTER(LevelEditorEditableObject);
REGISTER(LevelEditorGridCell);
