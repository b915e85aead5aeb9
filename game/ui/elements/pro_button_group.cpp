/*
 * Gives the tabs of a row their looks: selected, as in the scene, or disabled. Selecting in the
 * group marks one element and turns the active others to the disabled look. Each element keeps in
 * _current what it shows while interactable, and UpdateInteractableState picks that or the
 * disabled look by what the button answers.
 */
#include "ui/elements/pro_button_group.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/elements/pro_button.h"

void ProButtonGroupElement::SetGroup(ProButtonGroup* group, int ix) {
    _group = group;
    _ix = ix;
}

void ProButtonGroupElement::Initialize() {
    if (_isInitialized) return;
    _image = Get<Image>();
    _button = Get<ProButton>();
    // Read before anything else is shown, because SetInteractable(true) goes back to this look.
    _normal = _current = {_image->sprite, text ? text->GetColor() : Color{}};
    if (_interactableStateSetBeforeInit) _button->SetInteractable(*_interactableStateSetBeforeInit);
    UpdateInteractableState();
    _isInitialized = true;
}

void ProButtonGroupElement::Show(const Look& look) {
    _image->sprite = look.sprite;
    if (text) text->SetColor(look.text);
}

void ProButtonGroupElement::SelectButton() {
    _current = {selectedImage, textSelectedColor};
    _isSelected = true;
    Show(_current);
}

void ProButtonGroupElement::DeselectButton() {
    if (!object->IsActive()) return;
    _current = DisabledLook();
    _isSelected = false;
    Show(_current);
}

void ProButtonGroupElement::SetInteractable(bool interactable) {
    _current = interactable ? _normal : DisabledLook();
    if (!_button) {
        // Without a button yet, the wish waits for Initialize; the last one counts.
        _interactableStateSetBeforeInit = interactable;
        return;
    }
    _button->SetInteractable(interactable);
    // Redraws only when the button's answer differs from the cached one.
    if (_button->Interactable() != _interactableCache) UpdateInteractableState();
}

void ProButtonGroupElement::UpdateInteractableState() {
    _interactableCache = _button->Interactable();
    Show(_interactableCache ? _current : DisabledLook());
}

void ProButtonGroup::Initialize() {
    if (_isInitialized) return;
    for (size_t i = 0; i < groupElements.size(); ++i) {
        groupElements[i]->SetGroup(this, int(i));
        groupElements[i]->Initialize();
    }
    _isInitialized = true;
    // Comes after the loop, since showing a look needs each element's image.
    SelectButton(0);
}

void ProButtonGroup::SelectButton(int index) {
    _selectedButtonIx = index;
    for (size_t i = 0; i < groupElements.size(); ++i) {
        if (int(i) != index) {
            groupElements[i]->DeselectButton();
            continue;
        }
        groupElements[i]->SelectButton();
        // Runs inside the loop: with index 0 of three, listeners are called before elements 1 and
        // 2 are deselected.
        onButtonSelected(index);
    }
}

void ProButtonGroup::SelectButton(ProButtonGroupElement* element) {
    for (size_t i = 0; i < groupElements.size(); ++i)
        if (groupElements[i] == element) return SelectButton(int(i));
}

REGISTER(ProButtonGroupElement);
REGISTER(ProButtonGroup);
