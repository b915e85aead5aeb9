#pragma once
#include "base/event.h"
#include "engine/objects/callbacks.h"
#include "engine/ui/selectable.h"

class ToggleGroup;

// On or off. Values are told when they really change, whoever changes them.
class Toggle : public Selectable, public IPointerClickHandler {
public:
    Ref<Object> mark;        // is seen while it is on
    Ref<ToggleGroup> group;  // of which one is on
    Event<bool> onValueChanged;

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool on);

    void OnEnable() override;
    void OnPointerClick(PointerEventData* event) override;

private:
    bool _isOn = false;
    std::vector<Callback> _changed;

    BOOST_DESCRIBE_CLASS(Toggle, (Selectable), (mark, group), (), (_isOn, _changed))
};

class ToggleGroup : public Behaviour {
public:
    bool allowSwitchOff = false;  // none may be on

    BOOST_DESCRIBE_CLASS(ToggleGroup, (Behaviour), (allowSwitchOff), (), ())
};
