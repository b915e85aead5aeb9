/*
 * Keeps a current number and a sorted list of those that can be picked. The arrows, the wheel and
 * typing all end in Set, which stores the number, tells the listeners and rewrites the field.
 */
#include "devtools/level_editor/level_editor_setting.h"
#include <algorithm>
#include <numeric>
#include "base/parse_number.h"
#include "base/register.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"

void LevelEditorSetting::Awake() { _input->onEndEdit.Add(this, &LevelEditorSetting::OnInput); }

// Both ends are included: 1 to 999 makes 999 values.
void LevelEditorSetting::Initialize(int min, int max, const std::string& label) {
    std::vector<int> values(size_t(max - min + 1));
    std::iota(values.begin(), values.end(), min);
    Initialize(std::move(values), label);
}

// The list must not be empty, as its first value is set at once, and it must be sorted for the
// binary searches below.
void LevelEditorSetting::Initialize(std::vector<int> values, const std::string& label) {
    _values = std::move(values);
    _label->SetText(label);
    Set(_values.front());
}

void LevelEditorSetting::Set(int value) {
    _value = value;
    onValueChanged(value);
    _input->SetText(ToText(value));
}

// Works for a value outside the list as well. Among 0, 90, 180 and 270, a value of 45 steps left
// to 0 and right to 90, while 0 steps left round to 270.
void LevelEditorSetting::OnLeftButtonClicked() {
    auto present = std::ranges::lower_bound(_values, _value);
    Set(present == _values.begin() ? _values.back() : *(present - 1));
}

void LevelEditorSetting::OnRightButtonClicked() {
    auto next = std::ranges::upper_bound(_values, _value);
    Set(next == _values.end() ? _values.front() : *next);
}

void LevelEditorSetting::OnScroll(PointerEventData* event) {
    event->scroll.y + event->scroll.x > 0 ? OnRightButtonClicked() : OnLeftButtonClicked();
}

void LevelEditorSetting::OnInput(const std::string& text) {
    int typed = ParseWrittenNumber<int>(text).value_or(0);
    if (std::ranges::binary_search(_values, typed)) return Set(typed);
    // A number outside the list is not taken: the field gets the current value back, and no
    // listener is told.
    _input->SetText(ToText(_value));
}

REGISTER(LevelEditorSetting);
