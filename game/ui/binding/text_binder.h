#pragma once
#include "base/format.h"
#include "engine/ui/text.h"
#include "ui/binding/binding_base.h"

// Shows a value as text. The text may also stand on a child.
class TextBinder : public BindingBase {
public:
    BindingInfo ColorBinding{"Color"};
    BindingInfo LabelBinding{"Label"};  // any value, none is the empty text
    std::string FormatString;           // "Wave {0}"; the value alone without one
    // The value's tags count. Off, only the pattern's do: the value may be a player's name.
    bool IsMarkup = false;

    void Init() override;

protected:
    Ref<Text> _label;

    virtual std::string TextFor(const Value& value) const { return value.ToText(); }

    BOOST_DESCRIBE_CLASS(TextBinder, (BindingBase), (ColorBinding, LabelBinding, FormatString, IsMarkup), (),
                         ())
};

// The same for numbers that are read: 1.24 and 3 instead of 1.239 and 3.000001.
class TextProBinder : public TextBinder {
public:
    BindingInfo MarginsBinding{"Margins"};  // Padding

    void Init() override;

private:
    std::string TextFor(const Value& value) const override;

    BOOST_DESCRIBE_CLASS(TextProBinder, (TextBinder), (MarginsBinding), (), ())
};

// A value for a pattern: numbers can be formatted as such.
FormatValue ForPattern(const Value& value);
