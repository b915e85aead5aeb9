/*
 * Lets the player edit one string of UTF-8 text in place and shows it through a label, with the
 * caret as a character drawn into it. StartEditing remembers the text and turns on the window's
 * text input; from then on Update turns keys and typed letters into edits until EndEditing. Edits
 * go through SetText, which applies the limit, redraws and tells the listeners. The fields share
 * lastEdited and escapeFrame, from which other code learns whether Escape is taken.
 */
#include "engine/ui/input_field.h"
#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/app/per_run.h"
#include "engine/app/time.h"
#include "engine/app/window.h"
#include "engine/objects/object.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

namespace {
constexpr double caretBlink = 0.5;  // seconds
constexpr const char* markedColor = "#2a86f0";

Ref<InputField> lastEdited;
PerRun<int64_t> escapeFrame = -1;  // in which that key ended its typing

// In UTF-8 the bytes after the first of a letter have the form 10xxxxxx. An "é" is 0xc3 0xa9, and
// 0xa9 & 0xc0 is 0x80, so it counts once.
bool IsInsideLetter(char byte) { return (byte & 0xc0) == 0x80; }

size_t CountLetters(std::string_view text) {
    size_t count = 0;
    for (char byte : text) count += !IsInsideLetter(byte);
    return count;
}

// Its first letters.
std::string Shortened(std::string text, size_t letters) {
    for (size_t i = 0, count = 0; i < text.size(); ++i)
        if (!IsInsideLetter(text[i]) && ++count > letters) text.resize(i);
    return text;
}

std::string InOneLine(std::string text) {
    std::erase(text, '\r');
    // The '\r' are gone by now, so that "\r\n" becomes one blank and not two. The letter is
    // unsigned because iscntrl is undefined for negative values.
    std::ranges::replace_if(
        text, [](unsigned char letter) { return std::iscntrl(letter); }, ' ');
    return text;
}

bool IsHeld(std::string_view left, std::string_view right) {
    return Input::IsKeyHeld(left) || Input::IsKeyHeld(right);
}

// The share of the label's text that finds no room, even at its smallest size.
float Excess(const Text& label) {
    const RectTransform* place = label.object->Rect();
    if (!place || label.wraps) return 0;
    // With a width of 99 and a text of 200 this is 1 - 100 / 200: half of the text is too much.
    // Zero or less means that it fits.
    return 1 - (place->Width() + 1) / label.PreferredSize().x;  // a shrunk text may be a little wider
}
}  // namespace

void InputField::OnEnable() {
    Selectable::OnEnable();
    Show();
}

void InputField::OnDisable() {
    EndEditing();
    Selectable::OnDisable();
}

void InputField::SetText(std::string text) {
    if (characterLimit > 0) text = Shortened(std::move(text), size_t(characterLimit));
    if (text == _text) return;
    _text = std::move(text);
    // Show calls substr with the caret, which throws if that lies beyond the end.
    _caret = std::min(_caret, _text.size());
    Show();
    onValueChanged(_text);
}

void InputField::StartEditing() {
    // A second call while typing goes on does nothing, so _textBefore is not overwritten halfway.
    if (_isEditing || !IsActiveAndEnabled() || !IsInteractable()) return;
    _isEditing = true;
    _isTapped = false;
    _isMarked = marksText;
    lastEdited = this;
    escapeFrame = -1;
    _textBefore = _text;
    _caret = _text.size();
    Window::SetTextInput(true);
    Show();
}

void InputField::EndEditing() {
    if (!_isEditing) return;
    // Cleared before Show and the event: the caret vanishes, and a listener that calls EndEditing
    // again finds nothing to do.
    _isEditing = _isMarked = false;
    Window::SetTextInput(false);
    Show();
    onEndEdit(_text);
}

bool InputField::IsAnyEdited() { return lastEdited && lastEdited->_isEditing; }

// The frame counts for those who ask after Update has already ended the typing.
bool InputField::TakesEscape() {
    return lastEdited &&
           ((lastEdited->_isEditing && lastEdited->IsTouched()) || escapeFrame == Time::Frame());
}

void InputField::OnPointerClick(PointerEventData* event) {
    if (event->id < -1) return;
    // If this click begins the typing, StartEditing sets the mark again as marksText says; on a
    // later click it returns at once and the mark stays off. It also clears _isTapped, which is
    // therefore set after it.
    _isMarked = false;
    Select();
    StartEditing();
    _isTapped = true;
}

void InputField::OnDeselect(EventData* event) {
    Selectable::OnDeselect(event);
    auto* press = dynamic_cast<PointerEventData*>(event);
    const bool isOwnButton =
        press && button && EventSystem::FindHandler<IPointerClickHandler>(press->pressedRaw) == button;
    isOwnButton ? HandIn() : EndEditing();
}

// What the dialog has got, Escape doesn't take back. If it refuses that, he types on.
void InputField::HandIn() {
    // Both together make IsTouched false until the next tap or change.
    _textBefore = _text;
    _isTapped = false;
}

// What the keys bring from the keyboard and the clipboard. The whole line is copied, marked or not.
std::string InputField::TakeTyped() {
    std::string typed = Input::TypedText();
    const bool withControl = IsHeld("Left Ctrl", "Right Ctrl");
    auto isCalled = [&](const char* key) { return withControl && Input::IsKeyDown(key); };
    if (isCalled("A")) _isMarked = true;
    // Comes before the cut below, which empties the text.
    if ((isCalled("C") || isCalled("X")) && !_text.empty()) Window::SetClipboard(_text);
    if (isCalled("X")) SetText("");
    if (isCalled("V") || (IsHeld("Left Shift", "Right Shift") && Input::IsKeyDown("Insert")))
        typed += InOneLine(Window::Clipboard());
    return typed;
}

void InputField::ReplaceMarked(const std::string& typed) {
    const bool replaces = !typed.empty() || Input::IsKeyTyped("Backspace") || Input::IsKeyTyped("Delete");
    if (replaces) SetText("");
    if (replaces || std::ranges::any_of(std::array{"Left", "Right", "Home", "End"}, Input::IsKeyTyped))
        _isMarked = false;
}

void InputField::Update() {
    if (!_isEditing) return;
    Select();  // again, after a press on its button
    std::string typed = TakeTyped();
    // Done before the limit is applied, because removing the marked text makes room for the typed
    // one.
    if (_isMarked) ReplaceMarked(typed);
    // Steps back to the first byte of the letter before: in "aé" from 3 to 1.
    auto before = [&](size_t at) {
        while (at > 0 && IsInsideLetter(_text[--at])) {
        }
        return at;
    };
    auto after = [&](size_t at) {
        while (at < _text.size() && ++at < _text.size() && IsInsideLetter(_text[at])) {
        }
        return at;
    };
    if (characterLimit > 0) {
        // With 8 of 10 letters present, two of five typed ones are kept. Left to SetText, the
        // limit would cut off the end of the line instead.
        size_t limit = size_t(characterLimit), present = CountLetters(_text);
        typed = Shortened(std::move(typed), limit > present ? limit - present : 0);
    }
    if (!typed.empty()) {
        // A copy, because SetText compares with _text and would see no change if that were edited
        // directly.
        std::string text = _text;
        text.insert(_caret, typed);
        size_t caret = _caret + typed.size();
        SetText(std::move(text));
        // SetText leaves the caret before the inserted letters, so it is moved afterwards.
        _caret = caret;
    }
    if (Input::IsKeyTyped("Backspace") && _caret > 0) {
        size_t from = before(_caret);
        std::string text = _text;
        text.erase(from, _caret - from);
        _caret = from;
        SetText(std::move(text));
    }
    if (Input::IsKeyTyped("Delete") && _caret < _text.size()) {
        std::string text = _text;
        text.erase(_caret, after(_caret) - _caret);
        SetText(std::move(text));
    }
    if (Input::IsKeyTyped("Left")) _caret = before(_caret);
    if (Input::IsKeyTyped("Right")) _caret = after(_caret);
    if (Input::IsKeyDown("Home")) _caret = 0;
    if (Input::IsKeyDown("End")) _caret = _text.size();
    // The caret blinks and moves without a change of the text, so SetText alone would not redraw
    // it.
    Show();
    if (Input::IsKeyDown("Escape")) {
        // Asked before the text is put back, since that can make IsTouched false.
        if (IsTouched()) escapeFrame = Time::Frame();
        SetText(_textBefore);
        EndEditing();
    } else if (Input::IsKeyDown("Return") || Input::IsKeyDown("Keypad Enter")) {
        if (!button) return EndEditing();
        HandIn();
        EventSystem::ClickByKey(button);
    }
}

void InputField::OnMove(MoveEventData* event) {
    if (!_isEditing) Selectable::OnMove(event);  // the arrows move the caret
}

void InputField::Show() {
    if (placeholder) placeholder->object->SetActive(_text.empty() && !_isEditing);
    if (!label) return;
    if (_isMarked && !_text.empty())
        return label->SetText(Concat("<color=", markedColor, ">", Text::Escape(_text), "</color>"));
    if (!_isEditing) return label->SetText(Text::Escape(_text));

    const bool isLit = std::fmod(Time::SinceStart(), 2 * caretBlink) < caretBlink;
    // The dark caret is transparent rather than left out, so that the letters after it don't jump.
    const std::string caret = isLit ? "|" : "<color=#00000000>|</color>";
    auto before = [&](size_t first) { return Text::Escape(_text.substr(first, _caret - first)) + caret; };
    const std::string after = Text::Escape(_text.substr(_caret));
    label->SetText(before(0) + after);
    if (Excess(*label) <= 0) return;

    // A long text begins so far on that the caret stays in sight.
    size_t first = 0;
    while (first < _caret) {
        label->SetText(before(first) + "…");
        const float excess = Excess(*label);
        if (excess <= 0) break;
        // With 40 bytes before the caret and an excess of 0.25, ten are skipped. It is at least
        // one, so the loop ends.
        first += std::max<size_t>(1, size_t(excess * float(_caret - first)));
        while (first < _caret && IsInsideLetter(_text[first])) ++first;
    }
    label->SetText(before(first) + after);
}

REGISTER(InputField);
