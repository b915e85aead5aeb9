/*
 * Keeps a dropdown in step with a list from the model and carries the selection both ways. Bind
 * copies the items into _data and follows the collection if it can be observed. Each later change
 * is made to the copy first, and ShowOptions then rebuilds all options from it. An option's index
 * is therefore also its index in _data, which lets OnChange turn a choice back into an item.
 */
#include "spare/ui/binding/dropdown_binder.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "spare/ui/binding/list_binder.h"

void DropdownBinder::Init() {
    _element = Get<Dropdown>();
    if (!_element) return;
    _element->onValueChanged.Add(this, &DropdownBinder::OnChange);
    EnabledBinding.Show<bool>([this](bool enabled) { _element->SetInteractable(enabled); });
    ItemsBinding.Action = [this](const Value& items) { Bind(items); };
    if (SelectedBinding.IsBound())
        SelectedBinding.Action = [this](const Value& item) {
            // Found by equality. An item that isn't in the list shows option 0, as a negative
            // index does below.
            auto at = std::find(_data.begin(), _data.end(), item);
            _element->SetValue(at == _data.end() ? 0 : int(at - _data.begin()));
        };
    else
        ValueBinding.Show<int>([this](int index) { _element->SetValue(std::max(index, 0)); });
}

void DropdownBinder::Bind(const Value& items) {
    // The old collection is let go first, or its changes would go on altering the copy of the new
    // list.
    if (IObservableCollection* old = _dataList) {
        old->onObjectAdd.Remove(this, &DropdownBinder::OnAdd);
        old->onObjectInsert.Remove(this, &DropdownBinder::OnInsert);
        old->onObjectRemove.Remove(this, &DropdownBinder::OnRemove);
        old->onClear.Remove(this, &DropdownBinder::OnClear);
    }
    _data = ItemsOf(items);
    ShowOptions();
    // Null for a list that can't be observed, and the next Bind then has nothing to unsubscribe
    // from.
    _dataList = dynamic_cast<IObservableCollection*>(items.Target());
    if (!_dataList) return;
    _dataList->onObjectAdd.Add(this, &DropdownBinder::OnAdd);
    _dataList->onObjectInsert.Add(this, &DropdownBinder::OnInsert);
    _dataList->onObjectRemove.Add(this, &DropdownBinder::OnRemove);
    _dataList->onClear.Add(this, &DropdownBinder::OnClear);
}

void DropdownBinder::OnInsert(int index, const Value& item) {
    // The index must lie between 0 and the size. The size itself, which OnAdd passes, appends.
    _data.insert(_data.begin() + index, item);
    ShowOptions();
}

void DropdownBinder::OnRemove(const Value& item) {
    // The collection names the item and not its place, so among equal items the first one goes.
    auto at = std::find(_data.begin(), _data.end(), item);
    if (at == _data.end()) return LogWarning("DropDown option not found :", item.ToText());
    _data.erase(at);
    ShowOptions();
}

void DropdownBinder::OnClear() {
    _data.clear();
    ShowOptions();
}

// Fewer options may move the dropdown to another one. The player didn't choose it, so the model isn't told.
void DropdownBinder::ShowOptions() {
    std::vector<std::string> labels;
    std::vector<const Sprite*> images;
    for (const Value& item : _data) {
        auto* option = dynamic_cast<IOptionData*>(item.Target());
        labels.push_back(option ? option->OptionLabel() : item.ToText());
        images.push_back(option ? option->OptionImage() : nullptr);
    }
    _isFilling = true;
    _element->SetOptions(std::move(labels), std::move(images));
    _isFilling = false;
}

void DropdownBinder::OnChange(int index) {
    if (_isFilling || !_element->IsInteractable()) return;
    // With three items, index 2 sends the third one, while 3 or -1 sends an empty Value. The index
    // itself goes out unchanged in each case.
    bool isThere = index >= 0 && size_t(index) < _data.size();
    SetValue(SelectedBinding, isThere ? _data[size_t(index)] : Value());
    SetValue(ValueBinding, index);
}

REGISTER(DropdownBinder);
