/*
 * Turns bound values into a label's text, color and margins. Init looks the label up once and
 * installs the actions, which do nothing without one.
 */
#include "ui/binding/text_binder.h"
#include "base/log.h"
#include "base/register.h"

// Numbers and dates keep their type so that a pattern can format them as such.
FormatValue ForPattern(const Value& value) {
    if (value.Is<int>()) return value.As<int>();
    if (value.Is<int64_t>()) return value.As<int64_t>();
    if (value.Is<float>()) return value.As<float>();
    if (value.Is<double>()) return value.As<double>();
    if (value.Is<DateTime>()) return value.As<DateTime>();
    return value.ToText();
}

void TextBinder::Init() {
    _label = FindInChildren<Text>();
    if (!_label) LogWarning(PlaceInScene(*this), "Text Not Found");
    LabelBinding.Action = [this](const Value& value) {
        if (!_label) return;
        // On a rich-text label a string is escaped to show as written, unless IsMarkup lets its
        // tags work.
        bool escapes = value.Is<std::string>() && _label->richText && !IsMarkup;
        Value shown = escapes ? Value(Text::Escape(value.ToText())) : value;
        _label->SetText(FormatString.empty() ? TextFor(shown) : Format(FormatString, ForPattern(shown)));
    };
    ColorBinding.Show<Color>([this](Color color) {
        if (_label) _label->SetColor(color);
    });
}

void TextProBinder::Init() {
    TextBinder::Init();
    MarginsBinding.Show<Padding>([this](Padding margins) {
        if (_label) _label->margins = margins;
    });
}

std::string TextProBinder::TextFor(const Value& value) const {
    // At most two decimals: 2.5 stays 2.5, and 3.0 shows as 3.
    bool isDecimal = value.Is<float>() || value.Is<double>();
    return isDecimal ? Format("{0:0.##}", ForPattern(value)) : value.ToText();
}

REGISTER(TextBinder);
REGISTER(TextProBinder);
