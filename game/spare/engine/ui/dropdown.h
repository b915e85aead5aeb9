#pragma once
#include <string>
#include <vector>
#include "base/event.h"
#include "engine/ui/selectable.h"

class Image;
class Text;
struct Sprite;

// One of several choices. A click opens the list of them, which is made of copies of a row.
class Dropdown : public Selectable, public IPointerClickHandler {
public:
    Ref<Text> caption;
    Ref<Image> icon;   // beside the caption, for options with pictures
    Ref<Object> list;  // is switched on while it is open
    Ref<Object> row;   // the pattern in it: a Button with a Text, and a child "Icon" for pictures
    Event<int> onValueChanged;

    const std::vector<std::string>& Options() const { return _options; }
    // Keeps the value while it is in range. Pictures are optional, one for each option.
    void SetOptions(std::vector<std::string> options, std::vector<const Sprite*> pictures = {});
    int Value() const { return _value; }
    void SetValue(int value);
    void Open();
    void Close();
    bool IsOpen() const;

    void OnEnable() override;
    void OnPointerClick(PointerEventData* event) override;

private:
    std::vector<std::string> _options;
    std::vector<const Sprite*> _pictures;
    int _value = 0;
    std::vector<Ref<Object>> _rows;

    void Show();
    void ShowPicture(Image* image, size_t option) const;

    BOOST_DESCRIBE_CLASS(Dropdown, (Selectable), (caption, icon, list, row), (), (_options, _value))
};
