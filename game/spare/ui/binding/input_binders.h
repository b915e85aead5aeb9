#pragma once
#include <optional>
#include "engine/audio/audio_clip.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "ui/binding/binding_base.h"

// What the player's changes of a control sound like: not more often than once per lag, and not in the first
// moment, when the control takes over the model's value.
class ControlSound {
public:
    void Begin(float lag) { _lag = lag, _next = Next(); }
    void Play(const AudioClip* clip);

private:
    float _lag = 0;
    double _next = 0;
    double Next() const;
};

// Shows and changes a flag; or, with a static value, sends that whenever it is switched on.
class ToggleBinder : public BindingBase {
public:
    BindingInfo EnabledBinding{"Enabled"};
    BindingInfo StaticValueBinding{"StaticValue"};
    BindingInfo ValueBinding{"Value"};
    bool UseStaticValue = false;
    std::string StaticValue;
    const AudioClip* ClickSound = nullptr;
    float SoundLag = 0.5f;  // seconds

    void Init() override;

private:
    ControlSound _sound;
    void Call(bool isOn);

    BOOST_DESCRIBE_CLASS(ToggleBinder, (BindingBase),
                         (EnabledBinding, StaticValueBinding, ValueBinding, UseStaticValue, StaticValue,
                          ClickSound, SoundLag),
                         (), ())
};

// Shows and changes a number in a range.
class SliderBinder : public BindingBase {
public:
    // In this order, so that the range comes before the value.
    BindingInfo EnabledBinding{"Enabled"};
    BindingInfo MaxValue{"MaxValue"}, MinValue{"MinValue"};
    BindingInfo DirectionBinding{"Direction"};
    BindingInfo ValueBinding{"Value"};
    bool ReadOnly = false;
    const AudioClip* SwipeSound = nullptr;
    float SoundLag = 0.5f;  // seconds

    void Init() override;

private:
    ControlSound _sound;
    std::optional<float> _shown;  // the value last given or taken, even one outside the range
    bool _isAdjusting = false;

    void HandleChange(float value);
    void Adjust(void (Slider::*setEnd)(float), float end);

    BOOST_DESCRIBE_CLASS(SliderBinder, (BindingBase),
                         (EnabledBinding, MaxValue, MinValue, DirectionBinding, ValueBinding, ReadOnly,
                          SwipeSound, SoundLag),
                         (), ())
};

// Shows and changes a text, with a command at the end of writing.
class InputFieldBinder : public BindingBase {
public:
    BindingInfo EnabledBinding{"Enabled"};
    BindingInfo SubmitBinding{"Submit", BindingFilter::Commands};
    BindingInfo TextBinding{"Text"};
    const AudioClip* TypeSound = nullptr;
    float SoundLag = 0.5f;  // seconds

    void Init() override;
    void Update() override;

private:
    ControlSound _sound;
    std::string _oldText;  // as the model knows it

    bool RemoveTabs();  // whether there were any
    void SendText();
    void SubmitText(const std::string& text);

    BOOST_DESCRIBE_CLASS(InputFieldBinder, (BindingBase),
                         (EnabledBinding, SubmitBinding, TextBinding, TypeSound, SoundLag), (), ())
};

// Shows a slider's value beside it.
class SliderLabel : public Behaviour {
public:
    std::string FormatString;
    bool MakeInt = false;  // 0.5 is shown as 50

    void Awake() override;

private:
    void SetPercent(float value);

    BOOST_DESCRIBE_CLASS(SliderLabel, (Behaviour), (FormatString, MakeInt), (), ())
};
