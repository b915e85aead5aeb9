/*
 * Keeps the options, the chosen index and the rows of the open list together. Open copies the
 * pattern row once for each option, and a click on a copy closes the list and sets the value.
 * Close destroys the copies, so each opening builds them afresh from the current options.
 */
#include "spare/engine/ui/dropdown.h"
#include <algorithm>
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

void Dropdown::OnEnable() {
    Selectable::OnEnable();
    if (row) row->SetActive(false);
    Close();
    Show();
}

void Dropdown::SetOptions(std::vector<std::string> options, std::vector<const Sprite*> pictures) {
    _options = std::move(options);
    _pictures = std::move(pictures);
    // Open rows show the old options and carry their indices.
    if (IsOpen()) Close();
    // Does nothing if the value still fits, hence the Show after it, as the text at that index may
    // be new.
    SetValue(_value);
    Show();
}

void Dropdown::SetValue(int value) {
    // Of three options, 5 picks index 2. Without options the value is 0.
    value = std::clamp(value, 0, std::max(int(_options.size()) - 1, 0));
    if (value == _value) return;
    _value = value;
    Show();
    onValueChanged(value);
}

void Dropdown::Show() {
    if (caption) caption->SetText(size_t(_value) < _options.size() ? _options[size_t(_value)] : "");
    ShowPicture(icon, size_t(_value));
}

void Dropdown::ShowPicture(Image* image, size_t option) const {
    if (!image) return;
    image->sprite = option < _pictures.size() ? _pictures[option] : nullptr;
    image->object->SetActive(image->sprite);
}

bool Dropdown::IsOpen() const { return list && list->IsActiveSelf(); }

void Dropdown::Open() {
    if (!list || !row || IsOpen() || !IsInteractable()) return;
    for (size_t i = 0; i < _options.size(); ++i) {
        // The copy is filled in while asleep and woken only when its label, picture and click are
        // set.
        Object* choice = row->CopyAsleep(row->Parent());
        choice->SetActive(true);
        if (auto* label = choice->FindInChildren<Text>(true)) label->SetText(_options[i]);
        if (Object* picture = choice->FindChild("Icon")) ShowPicture(picture->Get<Image>(), i);
        if (auto* button = choice->Get<Button>())
            button->onClick.Add(this, [this, i] {
                // Closed first, so that listeners to the new value find the list shut.
                Close();
                SetValue(int(i));
            });
        choice->Wake();
        _rows.push_back(choice);
    }
    list->SetActive(true);
}

void Dropdown::Close() {
    for (const Ref<Object>& choice : _rows)
        if (choice) choice->Destroy();
    _rows.clear();
    if (list) list->SetActive(false);
}

void Dropdown::OnPointerClick(PointerEventData* event) {
    if (event->id < -1) return;
    IsOpen() ? Close() : Open();
}

REGISTER(Dropdown);
