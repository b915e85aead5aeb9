/*
 * Connects toggles, sliders and input fields to the model in both directions, and plays sounds for
 * what changes. A slider's value that was pushed by a new range is kept from the model by
 * _isAdjusting, and text that came from the model by comparing it with _oldText. Input fields are
 * polled in each Update, and the end of editing sends any unsent text before the command.
 */
#include "spare/ui/binding/input_binders.h"
#include <cmath>
#include "base/format.h"
#include "base/register.h"
#include "core/sound/sound_manager.h"
#include "engine/app/time.h"
#include "engine/ui/text.h"
#include "spare/ui/binding/audio_2d.h"

double ControlSound::Next() const { return Time::Now() + _lag; }

void ControlSound::Play(const AudioClip* clip) {
    // _next is the time up to which further sounds are dropped: with a lag of 0.1, a sound at 5.0
    // seconds silences those until 5.1.
    if (!clip || _next >= Time::Now()) return;
    _next = Next();
    SoundManager* sounds = SoundManager::Instance();
    if (sounds && sounds->Sound() && sounds->SoundEnabled()) Audio2DListener::PlayUI(clip, 1);
}

// ---- Toggle

void ToggleBinder::Init() {
    _sound.Begin(SoundLag);
    auto* toggle = Get<Toggle>();
    if (!toggle) return;
    toggle->onValueChanged.Add(this, &ToggleBinder::Call);
    EnabledBinding.Show<bool>([toggle](bool enabled) { toggle->SetInteractable(enabled); });
    ValueBinding.Show<bool>([this, toggle](bool isOn) {
        // With a static value the toggle stands for that value and not for a flag, so the model's
        // flag doesn't move it.
        if (!UseStaticValue) toggle->SetIsOn(isOn);
    });
}

void ToggleBinder::Call(bool isOn) {
    // With a static value only switching on counts. Switching off neither sounds nor sends, or the
    // value would be sent by the toggle that is no longer chosen.
    if (UseStaticValue && !isOn) return;
    _sound.Play(ClickSound);
    if (UseStaticValue)
        SetValue(StaticValueBinding, StaticValue);
    else
        SetValue(ValueBinding, isOn);
}

// ---- Slider

void SliderBinder::Init() {
    _sound.Begin(SoundLag);
    auto* slider = Get<Slider>();
    if (!slider) return;
    // Without this handler nothing that the slider does reaches the model, and no sound is played.
    if (!ReadOnly) slider->onValueChanged.Add(this, &SliderBinder::HandleChange);
    EnabledBinding.Show<bool>([slider](bool enabled) { slider->SetInteractable(enabled); });
    MaxValue.Show<float>([this](float end) { Adjust(&Slider::SetMaxValue, end); });
    MinValue.Show<float>([this](float end) { Adjust(&Slider::SetMinValue, end); });
    DirectionBinding.Show<SliderDirection>([slider](SliderDirection d) { slider->SetDirection(d); });
    ValueBinding.Show<float>([this, slider](float value) {
        _shown = value;
        slider->SetValue(value);
    });
}

// A new range may push the slider's value. That is no wish of the player's, so the model doesn't hear of it,
// and its own value is shown again as soon as it fits.
void SliderBinder::Adjust(void (Slider::*setEnd)(float), float end) {
    auto* slider = Get<Slider>();
    _isAdjusting = true;
    (slider->*setEnd)(end);
    // Done while the flag is still set, since this may change the slider too. If the value is 5
    // and the maximum drops to 3, the slider stands at 3 but _shown stays 5, so a later maximum of
    // 10 brings the 5 back.
    if (_shown) slider->SetValue(*_shown);
    _isAdjusting = false;
}

void SliderBinder::HandleChange(float value) {
    if (_isAdjusting) return;
    // The player's choice replaces the model's value here, so that a later change of range
    // restores the newer one.
    _shown = value;
    _sound.Play(SwipeSound);
    SetValue(ValueBinding, value);
}

void SliderLabel::Awake() {
    auto* slider = FindInParents<Slider>();
    if (!slider) return;
    slider->onValueChanged.Add(this, &SliderLabel::SetPercent);
    // The event comes only with a change, so the first text is set by hand.
    SetPercent(slider->Value());
}

void SliderLabel::SetPercent(float value) {
    auto* label = Get<Text>();
    if (!label) return;
    // MakeInt turns a share into a percentage: 0.756 becomes 76. Otherwise the value is passed on
    // as it is. In the default rounding mode, halves go to the even number, so 12.5 becomes 12.
    FormatValue shown = MakeInt ? FormatValue(int(std::nearbyint(value * 100))) : FormatValue(value);
    label->SetText(Format(FormatString.empty() ? "{0}" : FormatString, {shown}));
}

// ---- Input field

void InputFieldBinder::Init() {
    _sound.Begin(SoundLag);
    auto* field = Get<InputField>();
    if (!field) return;
    // The text that the field starts with counts as known, so the first Update doesn't send it.
    _oldText = field->GetText();
    field->onEndEdit.Add(this, &InputFieldBinder::SubmitText);
    EnabledBinding.Show<bool>([field](bool enabled) { field->SetInteractable(enabled); });
    TextBinding.Action = [this, field](const Value& value) {
        // Noting the model's text here lets the next Update find no difference, so it isn't sent
        // back.
        _oldText = value.ToText();
        field->SetText(_oldText);
    };
}

void InputFieldBinder::Update() {
    if (!RemoveTabs()) SendText();  // the next frame finds the cleaned text
}

// Tabs are left out; they only move on to the next field.
bool InputFieldBinder::RemoveTabs() {
    auto* field = Get<InputField>();
    if (!field || field->GetText() == _oldText) return false;
    std::string text = field->GetText();
    if (std::erase(text, '\t') == 0) return false;
    // If a tab follows "ab", the field is set back to "ab". That equals _oldText again, so the
    // next frame sends nothing.
    field->SetText(text);
    return true;
}

void InputFieldBinder::SendText() {
    auto* field = Get<InputField>();
    if (!field || field->GetText() == _oldText) return;
    std::string text = field->GetText();
    _sound.Play(TypeSound);
    // Noted before the model hears of it. If the model answers with a text of its own,
    // TextBinding's handler stores that one, and it must not be overwritten afterwards.
    _oldText = text;
    SetValue(TextBinding, text);
}

// The command may come in the same frame as the last letter, and must find it in the model.
void InputFieldBinder::SubmitText(const std::string& text) {
    bool isEmpty = text.empty();
    RemoveTabs();
    SendText();
    // An emptied field still sends its empty text to the model above; only the command is left
    // out.
    if (!isEmpty) SetValue(SubmitBinding);
}

REGISTER(ToggleBinder);
REGISTER(SliderBinder);
REGISTER(SliderLabel);
REGISTER(InputFieldBinder);
