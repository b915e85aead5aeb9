#pragma once
#include <optional>
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "ui/binding/binding_base.h"

// These show a state: a flag, a number, a text or an enumeration, by its text form in any case of letters.

// Objects that are seen in one state.
class VisualStateBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"State"};
    std::vector<Ref<Object>> Targets;  // not its own object, nor one above
    std::string ValidState = "true";

    void Init() override;

    BOOST_DESCRIBE_CLASS(VisualStateBinder, (BindingBase), (ValueBinding, Targets, ValidState), (), ())
};

// An object for each state.
class VisualStatesBinder : public BindingBase {
public:
    struct StateValue {
        Ref<Object> Target;
        std::string Value;
        BOOST_DESCRIBE_CLASS(StateValue, (), (Target, Value), (), ())
    };
    BindingInfo ValueBinding{"State"};
    std::vector<StateValue> Targets;
    bool IntConvert = false;  // compares whole numbers, none being 0

    void Init() override;
    void CheckContent() override;

    BOOST_DESCRIBE_CLASS(VisualStatesBinder, (BindingBase), (ValueBinding, Targets, IntConvert), (), ())
};

enum class UpdateMode { None, ImageColor, ImageSprite };
BOOST_DESCRIBE_ENUM(UpdateMode, None, ImageColor, ImageSprite)

// Gives an image one of two colours or sprites: whether a number is its own or another one. The two are only
// stored when they come; announce the number once more after binding.
class SelectByIntBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"Int value to listen"};
    BindingInfo OnEqualBinding{"On Equal"};
    BindingInfo OnNotEqualBinding{"On Not Equal"};
    UpdateMode updateMode = UpdateMode::None;
    int objectIntValue = 0;

    void Init() override;

private:
    Value _onEqual, _onNotEqual;

    BOOST_DESCRIBE_CLASS(SelectByIntBinder, (BindingBase),
                         (ValueBinding, OnEqualBinding, OnNotEqualBinding, updateMode, objectIntValue), (),
                         ())
};

// Gives a button another sprite while it is the selected one: by its number, or by a flag, whichever comes
// first. As above, the sprite is only stored when it comes.
class SelectedButtonStateBinder : public BindingBase {
public:
    BindingInfo IntValueBinding{"IntValueToListen"};
    BindingInfo BoolValueBinding{"BoolValueToListen"};
    BindingInfo OnSelectedBinding{"OnSelected"};
    int objectIntValue = 0;

    void Init() override;

private:
    enum class Source { Unknown, Number, Flag } _source = Source::Unknown;
    const Sprite *_normal = nullptr, *_onSelected = nullptr;

    void Show(Source source, bool isSelected);

    BOOST_DESCRIBE_CLASS(SelectedButtonStateBinder, (BindingBase),
                         (IntValueBinding, BoolValueBinding, OnSelectedBinding, objectIntValue), (), ())
};

// A button that grows under the pointer, and a little less while it is pressed.
class PointerScaleTween : public Behaviour,
                          public IPointerEnterHandler,
                          public IPointerExitHandler,
                          public IPointerDownHandler,
                          public IPointerUpHandler {
public:
    float NormalScale = 1, HoverScale = 1.1f, DownScale = 1.05f;
    float TweenTime = 0.1f;  // seconds

    void OnPointerEnter(PointerEventData*) override;
    void OnPointerExit(PointerEventData*) override;
    void OnPointerDown(PointerEventData*) override;
    void OnPointerUp(PointerEventData*) override;
    void OnDisable() override;

private:
    bool _isOver = false;
    RoutineHandle _running;

    bool IsIgnored() const;
    void Scale(float from, float to);
    Routine Grow(float from, float to);

    BOOST_DESCRIBE_CLASS(PointerScaleTween, (Behaviour), (NormalScale, HoverScale, DownScale, TweenTime), (),
                         ())
};
