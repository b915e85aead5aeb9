#pragma once
#include <string>
#include <vector>
#include "engine/event.h"
#include "engine/ui/selectable.h"

class Text;

// One of several choices. A click opens the list of them, which is made of copies of a row.
class Dropdown : public Selectable, public IPointerClickHandler {
public:
    Ref<Text> caption;
    Ref<Object> list;  // is switched on while it is open
    Ref<Object> row;   // the pattern in it: a Button with a Text
    Event<int> onValueChanged;

    const std::vector<std::string>& Options() const { return _options; }
    void SetOptions(std::vector<std::string> options);  // keeps the value while it is in range
    int Value() const { return _value; }
    void SetValue(int value);
    void Open();
    void Close();
    bool IsOpen() const;

    void OnEnable() override;
    void OnPointerClick(PointerEventData* event) override;

private:
    std::vector<std::string> _options;
    int _value = 0;
    std::vector<Ref<Object>> _rows;

    void Show();

    BOOST_DESCRIBE_CLASS(Dropdown, (Selectable), (caption, list, row), (), (_options, _value))
};
