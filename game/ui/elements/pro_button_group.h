#pragma once
#include <optional>
#include <vector>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class ProButton;
class ProButtonGroup;
class Image;
class Text;
struct Sprite;

// One tab of a row, on the object of its ProButton and image.
class ProButtonGroupElement : public Behaviour {
public:
    const Sprite *selectedImage = nullptr, *disabledImage = nullptr;
    Ref<Text> text;
    Color textSelectedColor, textDisabledColor{0.6627f, 0.6627f, 0.6627f, 1};

    void Initialize();  // once; the group's Initialize does it, too
    void SetGroup(ProButtonGroup* group, int ix);
    void SelectButton();
    void DeselectButton();  // nothing while its object is inactive
    void SetInteractable(bool interactable);
    void UpdateInteractableState();
    int Index() const { return _ix; }

    void Start() override { Initialize(); }
    // Spare from here on: no caller in the game yet.
    bool IsSelected() const { return _isSelected; }

private:
    struct Look {
        const Sprite* sprite = nullptr;
        Color text;
    };
    Ref<ProButton> _button;
    Ref<Image> _image;
    Ref<ProButtonGroup> _group;
    int _ix = -1;
    Look _normal, _current;  // as in the scene; as shown while interactable
    bool _isSelected = false, _isInitialized = false;
    bool _interactableCache = true;
    std::optional<bool> _interactableStateSetBeforeInit;

    void Show(const Look& look);
    Look DisabledLook() const { return {disabledImage, textDisabledColor}; }

    BOOST_DESCRIBE_CLASS(ProButtonGroupElement, (Behaviour),
                         (selectedImage, disabledImage, text, textSelectedColor, textDisabledColor), (), ())
};

// A row of tabs, one of which is shown as selected. Its view selects them, in its own click handler.
class ProButtonGroup : public Behaviour {
public:
    std::vector<Ref<ProButtonGroupElement>> groupElements;
    Event<int> onButtonSelected;

    void Initialize();             // once; selects the first
    void SelectButton(int index);  // one outside the row deselects all
    void SelectButton(ProButtonGroupElement* element);

    void Start() override { Initialize(); }
    // Spare from here on: no caller in the game yet.
    int SelectedButtonIx() const { return _selectedButtonIx; }

private:
    int _selectedButtonIx = -1;
    bool _isInitialized = false;

    BOOST_DESCRIBE_CLASS(ProButtonGroup, (Behaviour), (groupElements), (), ())
};
