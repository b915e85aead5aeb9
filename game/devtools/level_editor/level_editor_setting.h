#pragma once
#include <string>
#include <vector>
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "engine/ui/pointer_events.h"

class InputField;
class Text;

// Picks one of some numbers: by its arrows, by the mouse's wheel, or by typing.
class LevelEditorSetting : public Behaviour, public IScrollHandler {
public:
    Event<int> onValueChanged;

    void Initialize(int min, int max, const std::string& label);
    void Initialize(std::vector<int> values, const std::string& label);  // in rising order

    int Value() const { return _value; }
    void Set(int value);  // any: a level's file may hold one that can't be picked
    void OnLeftButtonClicked();
    void OnRightButtonClicked();
    void OnInput(const std::string& text);

    void Awake() override;
    void OnScroll(PointerEventData* event) override;

private:
    Ref<InputField> _input;
    Ref<Text> _label;
    std::vector<int> _values;
    int _value = 0;

    BOOST_DESCRIBE_CLASS(LevelEditorSetting, (Behaviour), (OnLeftButtonClicked, OnRightButtonClicked), (),
                         (_input, _label))
};
