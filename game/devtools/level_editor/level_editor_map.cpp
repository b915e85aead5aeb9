/*
 * Builds the grid, paints and erases on it, and converts between its rows and the waves of a
 * level. Initialize creates the cells once; afterwards only their contents change, by the pointer
 * through EditCell or by Load, and both create objects through CreateEditableObject. In a level, y
 * counts downward from the top row of its wave, while grid rows count upward, so RowOf translates
 * in both directions: Load uses it to place objects and GetWaves to read them back.
 */
#include "devtools/level_editor/level_editor_map.h"
#include <algorithm>
#include <set>
#include "base/register.h"
#include "devtools/level_editor/level_editor_carousel.h"
#include "devtools/level_editor/level_editor_controller.h"
#include "devtools/level_editor/level_editor_grid_cell.h"
#include "devtools/level_editor/level_editor_objects_editor.h"
#include "devtools/level_editor/level_editor_utils.h"
#include "devtools/shortcut.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "match/match_mode.h"

namespace {
constexpr float firstZoom = 0.85f;
}

void LevelEditorMap::Initialize() {
    _objectsEditor->Initialize();
    // The first wave needs _height rows, so there are never fewer.
    _rows = std::max(_rows, _height);
    _cells.resize(size_t(_width * _rows));
    const Vector2 cell = _cellTemplate->Rect()->Size();
    _container->SetSize(
        {cell.x * float(_width) + _waveLabelTemplate->Rect()->Width(), cell.y * float(_rows)});
    for (int y = 0; y < _rows; ++y) AddRow(y);
    // Made the last children, so that the cells added above don't cover the frames.
    for (RectTransform* frame : {_hoverFrame.Get(), _editedFrame.Get()})
        frame->object->SetSiblingIndex(int(_container->object->Children().size()) - 1);
    _zoomSlider->SetValue(firstZoom);
    _zoomSlider->onValueChanged.Add(this, &LevelEditorMap::OnSlider);
    // Called by hand, since the slider got its value before the handler was added.
    OnSlider(firstZoom);
}

void LevelEditorMap::AddRow(int y) {
    for (int x = 0; x < _width; ++x) {
        auto* cell = _cellTemplate->Copy(_container->object)->Get<LevelEditorGridCell>();
        cell->Initialize(x, y, y < _height);
        cell->object->Rect()->SetAnchoredPosition(PlaceOf(x, y));
        _cells[size_t(x * _rows + y)] = cell;
    }
    // The first wave gets a single label, at its top row. With a height of 13, row 12 is labelled
    // 1, row 13 is 2, and rows 0 to 11 have none.
    if (y < _height - 1) return;
    Object* label = _waveLabelTemplate->Copy(_container->object);
    label->Rect()->SetAnchoredPosition({0, PlaceOf(0, y).y});
    label->Get<Text>()->SetText(ToText(y - _height + 2));
}

Vector2 LevelEditorMap::PlaceOf(int x, int y) const {
    const Vector2 cell = _cellTemplate->Rect()->Size();
    // x comes out negative, as it is measured from the right edge: with 9 columns, column 0 is at
    // -8.5 cells and column 8 at -0.5. The space left over at the left is for the wave labels.
    return {cell.x * (float(x - _width) + 0.5f), cell.y * (float(y) + 0.5f)};
}

void LevelEditorMap::OnSlider(float value) {
    const float before = _container->object->LocalScale().y;
    // At 0 the container is as high as the viewport. If that is a tenth of its full height, a
    // value of 0.85 gives 0.1 + 0.9 * 0.85 = 0.865.
    const float scale = Lerp(_viewport->Height() / _container->Height(), 1, value);
    _container->object->SetLocalScale({scale, scale, 1});
    _container->SetAnchoredPosition(_container->AnchoredPosition() * (scale / before));  // the same rows stay
}

void LevelEditorMap::Update() {
    if (MatchMode::inTestMode) return;
    if (IsShortcutDown("D")) _eraseToggle->SetIsOn(!_eraseToggle->IsOn());
    // Runs in each frame while the button is held, so a drag paints or erases a whole trail.
    if (Input::IsButtonHeld(PointerButton::Right)) EditCell(Input::PointerPosition());
    ShowFrames();
}

void LevelEditorMap::ShowFrames() {
    LevelEditorGridCell* hovered = CellSeenAt(Input::PointerPosition());
    _hoverFrame->object->SetActive(hovered);
    if (hovered) _hoverFrame->SetAnchoredPosition(PlaceOf(hovered->X(), hovered->Y()));
    _hoverFrame->object->FindChild("Eraser")->SetActive(_eraseToggle->IsOn());

    LevelEditorEditableObject* edited = _objectsEditor->Edited();
    _editedFrame->object->SetActive(edited);
    if (edited) _editedFrame->SetAnchoredPosition(PlaceOf(edited->Data.x, edited->Data.y));
}

LevelEditorGridCell* LevelEditorMap::CellAt(int x, int y) const {
    return x >= 0 && x < _width && y >= 0 && y < _rows ? _cells[size_t(x * _rows + y)].Get() : nullptr;
}

// Cells take no pointers, so the viewport is the topmost element wherever they are seen.
LevelEditorGridCell* LevelEditorMap::CellSeenAt(Vector2 screenPoint) const {
    std::vector<Ref<Object>> under = EventSystem::ElementsUnder(screenPoint);
    // Anything that lies over the viewport, such as a panel, hides the cells from the pointer.
    if (under.empty() || under.front() != _viewport->object) return nullptr;
    return LevelEditorUtils::FindObjectUnderPoint(screenPoint, _cells);
}

void LevelEditorMap::EditCell(Vector2 screenPoint) {
    LevelEditorGridCell* cell = CellSeenAt(screenPoint);
    if (!cell) return _objectsEditor->Edit(nullptr);
    if (_eraseToggle->IsOn())
        cell->Clear();
    else if (LevelEditorCarouselItem* brush = LevelEditorCarousel::HighlightedItem; brush && !cell->Taken())
        CreateEditableObject(brush->Data.type, cell->X(), cell->Y(), _objectsEditor->GlobalHealth(), 0);
    // The objects editor follows the last cell touched: a new or existing object is selected,
    // while an erased or empty cell closes the selection.
    _objectsEditor->Edit(cell->Placed());
}

LevelEditorEditableObject* LevelEditorMap::CreateEditableObject(ObjectType type, int x, int y, int life,
                                                                int rotation) {
    return CreateEditableObject({type, x, y, life, rotation});
}

LevelEditorEditableObject* LevelEditorMap::CreateEditableObject(const LevelObjectData& data) {
    LevelEditorGridCell* cell = CellAt(data.x, data.y);
    if (!cell) LogError("Position out of bounds");
    const LevelEditorSprite* sprite = _controller->TypeToSprite(data.type);
    // A taken cell or an unknown kind is refused without a log entry, so callers have to expect
    // nullptr.
    if (!cell || cell->Taken() || !sprite) return nullptr;
    auto* placed = _objectTemplate->Copy(cell->object)->Get<LevelEditorEditableObject>();
    cell->Take(placed);
    placed->Initialize(data, sprite);
    return placed;
}

void LevelEditorMap::Clear() {
    // Deselected first, so that the objects editor doesn't hold on to an object destroyed below.
    _objectsEditor->Edit(nullptr);
    for (LevelEditorGridCell* cell : _cells) cell->Clear();
}

std::vector<LevelObjectData> LevelEditorMap::GetAllObjects() const {
    std::vector<LevelObjectData> objects;
    for (LevelEditorGridCell* cell : _cells)
        if (cell->Taken()) objects.push_back(cell->GetItemData());
    return objects;
}

std::vector<LevelWaveData> LevelEditorMap::GetWaves() const {
    std::vector<LevelWaveData> waves;
    for (LevelObjectData data : GetAllObjects()) {
        // With a height of 13, rows 0 to 12 are wave 0, row 13 is wave 1 and row 14 is wave 2. For
        // row 14, RowOf gives 13 + 2 - 14 - 1 = 0, the only y that a later wave can have.
        const int wave = std::max(0, data.y - _height + 1);
        data.y = RowOf(wave, data);  // the way back is the same sum
        // Grows up to this wave, so a gap between waves stays as an empty one.
        waves.resize(std::max(waves.size(), size_t(wave) + 1));
        waves[size_t(wave)].objects.push_back(data);
    }
    return waves;
}

// Checks everything without placing anything, and answers with the first fault. The controller
// calls it before Load, which would skip such objects silently.
std::string LevelEditorMap::FindMisfit(const LevelData& level) const {
    std::set<const LevelEditorGridCell*> taken;
    auto faultOf = [&](int wave, const LevelObjectData& data) -> const char* {
        if (!_controller->TypeToSprite(data.type)) return "is of a kind that the palette lacks";
        // A later wave has one grid row. At height 13, y = 1 in wave 2 would land in row 13 and be
        // read back as wave 1.
        if (wave > 0 && data.y != 0) return "is off row 0, as only the first wave's objects may be";
        // A negative y is ruled out by itself, because RowOf would turn -1 in the first wave into
        // row 13, a valid cell of the next wave.
        const LevelEditorGridCell* cell = data.y < 0 ? nullptr : CellAt(data.x, RowOf(wave, data));
        if (!cell) return "is outside the grid";
        return taken.insert(cell).second ? nullptr : "shares its cell with another";
    };
    for (int wave = 0; wave < int(level.Waves.size()); ++wave)
        for (const LevelObjectData& data : level.Waves[size_t(wave)].objects)
            if (const char* fault = faultOf(wave, data))
                return Concat("in wave ", wave + 1, ", (", data.ToString(), ") ", fault);
    return "";
}

void LevelEditorMap::Load(const LevelData& level) {
    Clear();
    for (int wave = 0; wave < int(level.Waves.size()); ++wave)
        for (const LevelObjectData& data : level.Waves[size_t(wave)].objects)
            CreateEditableObject(data.type, data.x, RowOf(wave, data), data.health, data.rotation);
    // Stopped before the position is reset, or the remaining scroll movement could carry the view
    // away again.
    _scroll->StopMovement();
    _container->SetAnchoredPosition({});  // the lowest rows
}

REGISTER(LevelEditorMap);
