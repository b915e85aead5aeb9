#pragma once
#include "engine/ui/button.h"
#include "ui/binding/binding_base.h"

// The argument of the command that a button on the same object sends.
class ButtonParamater : public BindingBase {
public:
    BindingInfo ParameterBinding{"Parameter"};
    ParameterTypeEnum ParameterType = ParameterTypeEnum::Static;  // Context: what the context stands for
    std::string StaticParamater;

    void Init() override {}
    Value GetValue();
    bool HasParamaterBinding() const { return ParameterType == ParameterTypeEnum::Binding; }

    BOOST_DESCRIBE_CLASS(ButtonParamater, (BindingBase), (ParameterBinding, ParameterType, StaticParamater),
                         (), ())
};

// Sends a command at a click.
class ButtonBinder : public BindingBase {
public:
    BindingInfo EnabledBinding{"Enabled"};
    BindingInfo OnClickBinding{"OnClick", BindingFilter::Commands};

    void Init() override;
    void Call();  // nothing while the button is disabled

    BOOST_DESCRIBE_CLASS(ButtonBinder, (BindingBase), (EnabledBinding, OnClickBinding, Call), (), ())
};

// Tells the model whether the button is being pressed.
class ButtonValueBinder : public BindingBase, public IPointerDownHandler, public IPointerUpHandler {
public:
    BindingInfo EnabledBinding{"Enabled"};
    BindingInfo IsPressedBinding{"IsPressed"};

    void Init() override;
    void OnPointerDown(PointerEventData*) override { Send(true); }
    void OnPointerUp(PointerEventData*) override { Send(false); }

private:
    void Send(bool isPressed);

    BOOST_DESCRIBE_CLASS(ButtonValueBinder, (BindingBase), (EnabledBinding, IsPressedBinding), (), ())
};

// Whether a key (engine/app/input.h) was released in this frame; with `isDouble`, for the second time within
// a moment. Each caller keeps the time of the first release for it.
bool WasHit(std::string_view key, bool isDouble, double& lastHit);

// A key that presses the bound button on the same object.
class ButtonKey : public Behaviour {
public:
    std::string Key;
    bool RequireDouble = false;

    void Update() override;

private:
    double _lastHit = -1;

    BOOST_DESCRIBE_CLASS(ButtonKey, (Behaviour), (Key, RequireDouble), (), ())
};

enum class PlatformEnum { All, Mobile, Desktop };
BOOST_DESCRIBE_ENUM(PlatformEnum, All, Mobile, Desktop)

// A key that sends a command.
class KeyBinder : public BindingBase {
public:
    BindingInfo CommandBinding{"Command", BindingFilter::Commands};
    std::string Key;
    bool RequireDouble = false;
    PlatformEnum Platform = PlatformEnum::All;

    void Init() override;
    void Update() override;
    void Call() { SetValue(CommandBinding); }
    bool ValidPlatform() const;

private:
    double _lastHit = -1;

    BOOST_DESCRIBE_CLASS(KeyBinder, (BindingBase), (CommandBinding, Key, RequireDouble, Platform), (), ())
};
