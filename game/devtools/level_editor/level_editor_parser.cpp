/*
 * Turns two lines of numbers into level objects, previews them and places them on the map. Load
 * fills the codes and healths, GeneratePreview converts each pair into an object with a cell of
 * its own, and Apply sends what is left to the map. The marks of the struck columns are kept apart
 * from the objects, so they last from one preview to the next. Every change of a mark repaints the
 * preview and decides anew whether Apply is allowed.
 */
#include "devtools/level_editor/level_editor_parser.h"
#include <algorithm>
#include <climits>
#include <cmath>
#include <stdexcept>
#include "base/parse_number.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "devtools/level_editor/level_editor_controller.h"
#include "devtools/level_editor/level_editor_icon.h"
#include "devtools/level_editor/level_editor_map.h"
#include "devtools/level_editor/level_editor_objects_editor.h"
#include "engine/objects/object.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "match/objects/arena_object.h"
#include "ui/elements/interactable_element.h"

namespace {
constexpr int columnsToStrike = 2;
constexpr Color keptColor{1, 1, 1, 1}, struckColor{1, 0.2f, 0.25f, 1};
}  // namespace

// The marks start out false, so marking the first and the last column strikes both. That makes
// two, and a level can be applied without further clicks.
void LevelEditorParser::Start() {
    for (int column = 0; column < columns; ++column)
        _markers->Children().at(size_t(column))->Get<Button>()->onClick.Add(this, [this, column] {
            MarkColumn(column);
        });
    MarkColumn(0);
    MarkColumn(columns - 1);
}

// The list is emptied first and filled entry by entry, so after a throw it holds the numbers
// before the bad one.
void LevelEditorParser::ParseLayer(const std::string& layer, std::vector<int>& list) {
    list.clear();
    for (const std::string& entry : SplitToList(layer, ',', true)) {
        std::optional<int> number = ParseWrittenNumber<int>(entry);
        if (!number) throw std::runtime_error(Concat('"', Truncate(entry, 20), "\" is no number"));
        list.push_back(*number);
    }
}

// Both layers are read into locals and moved into the fields at the end, so text that is refused
// leaves the level loaded before untouched. Equal sizes matter because Convert reads both lists
// with the same index.
void LevelEditorParser::Load(const std::string& text) {
    std::vector<std::string> lines = SplitToList(Trimmed(text), '\n', true);
    if (lines.size() != 2) throw std::runtime_error("it must have two lines, the codes and the healths");
    std::vector<int> types, health;
    ParseLayer(lines[0], types);
    ParseLayer(lines[1], health);
    if (types.size() != health.size())
        throw std::runtime_error(Concat("it has ", types.size(), " codes, but ", health.size(), " healths"));
    _types = std::move(types);
    _health = std::move(health);
}

// Columns are mirrored and rows counted from the bottom. With 22 cells, index 0 gets x 10 and y 2,
// and index 21 gets x 0 and y 1. Cells beyond the last full row get y 0.
LevelObjectData LevelEditorParser::Convert(int index) const {
    const int code = _types[size_t(index)], health = _health[size_t(index)];
    // A negative code becomes a huge size_t, so it too fails the comparison and gets the empty
    // element instead of reading outside the table.
    ParsedElement element = size_t(code) < _elements.size() ? _elements[size_t(code)] : ParsedElement{};
    // An unknown code counts as a brick just when it has health. Code 0 stays empty whatever its
    // health is.
    if (health != 0 && code != 0 && element.CorrespondingType == ObjectType::Empty) {
        LogInfo("Unknown type: ", code, ", replacing with normal brick");
        element = {ObjectType::Brick};
    }
    return {.type = element.CorrespondingType,
            .x = columns - 1 - index % columns,
            .y = int(_types.size()) / columns - index / columns,
            .health = int(std::clamp<int64_t>(health * (int64_t(1) + element.HealthMultiplier), 0, INT_MAX)),
            .rotation = element.Rotation * 90};
}

// Builds one cell for each object, in the same order. It clears first, since RefreshPreview pairs
// the two by index and older cells would shift that.
void LevelEditorParser::GeneratePreview() {
    Clear();
    _previewPanel->SetActive(true);
    _healthPercent->SetText("100");
    const Vector2 cellSize = _cellTemplate->Rect()->Size();
    int least = 99999, most = 0;
    for (int index = 0; index < int(_types.size()); ++index) {
        const LevelObjectData& data = _levelObjects.emplace_back(Convert(index));
        Object* cell = _cellTemplate->Copy(_previewContainer->object);
        cell->name = ToText(data.x);
        cell->Rect()->SetAnchoredPosition({cellSize.x * float(data.x), cellSize.y * float(data.y)});
        auto* icon = cell->FindInChildren<LevelEditorIcon>();
        icon->Show(_controller->TypeToSprite(data.type));
        icon->object->SetLocalAngle(float(data.rotation));
        if (!IsBrick(data.type)) continue;
        least = std::min(least, data.health);
        most = std::max(most, data.health);
    }
    _healthRange->SetText(Concat("Original health:\n", least, "-", most));
    // Rows run up to y = size / columns, and row 0 counts too: 22 cells reach y 2 and need the
    // height of three rows.
    _previewContainer->SetHeight(cellSize.y * float(_types.size() / columns + 1));
    _scroll->SetVerticalNormalizedPosition(0);
    RefreshPreview();
}

// Flips the mark, so a second click takes a column back. A column outside the range throws from
// at().
void LevelEditorParser::MarkColumn(int columnIndex) {
    _struckOut.at(size_t(columnIndex)) ^= true;
    RefreshPreview();
}

bool LevelEditorParser::CanApply() const {
    return !_levelObjects.empty() && std::ranges::count(_struckOut, true) == columnsToStrike;
}

void LevelEditorParser::RefreshPreview() {
    auto colorOf = [&](int column) { return _struckOut[size_t(column)] ? struckColor : keptColor; };
    for (int column = 0; column < columns; ++column)
        _markers->Children()[size_t(column)]->Get<Image>()->SetColor(colorOf(column));
    // Child i belongs to object i, so its colour comes from that object's x, which is already
    // mirrored.
    for (size_t i = 0; i < _levelObjects.size(); ++i)
        for (Image* image : _previewContainer->object->Children()[i]->FindAllInChildren<Image>(true))
            image->FadeTint(colorOf(_levelObjects[i].x), 0);
    _applyButton->SetInteractable(CanApply());
}

// Checks CanApply itself before it clears the map, so a call that doesn't come from the button
// can't wipe the map without a valid import.
void LevelEditorParser::Apply() {
    if (!CanApply()) return;
    _map->Clear();
    // A percentage that can't be read counts as 100.
    const int percent = ParseWrittenNumber<int>(_healthPercent->GetText()).value_or(100);
    int placed = 0, lost = 0;
    for (LevelObjectData data : _levelObjects) {
        if (data.type == ObjectType::Empty || _struckOut[size_t(data.x)]) continue;
        // Closes the gaps by moving an object left by the number of struck columns before it. With
        // 0 and 10 struck, x 5 becomes 4, and columns 1 to 9 become 0 to 8.
        data.x -= int(std::count(_struckOut.begin(), _struckOut.begin() + data.x, true));
        // At 50 percent, health 5 gives 2.5 and becomes 2. The lower bound of 1 keeps a small
        // percentage from leaving a brick without health.
        if (IsBrick(data.type))  // a half goes to the even neighbour
            data.health = int(std::clamp<double>(std::nearbyint(double(percent) * data.health / 100), 1,
                                                 LevelEditorObjectsEditor::mostHealth));
        const bool isPlaced = _map->CreateEditableObject(data);
        ++(isPlaced ? placed : lost);
        if (!isPlaced) LogWarning(data.ToString());
    }
    Cancel();
    if (lost > 0) return _controller->Complain(Concat(lost, " objects could not be placed: see the log."));
    _controller->Tell(Concat("Imported ", placed, " objects."));
}

void LevelEditorParser::Cancel() {
    Clear();
    _previewPanel->SetActive(false);
}

// The reference follows the container's own list, which shrinks as each cell is destroyed at once;
// that is what ends the loop. With a delayed destruction it would not end.
void LevelEditorParser::Clear() {
    _levelObjects.clear();
    const std::vector<Object*>& cells = _previewContainer->object->Children();
    while (!cells.empty()) cells.back()->DestroyNow();
}

REGISTER(LevelEditorParser);
