#pragma once
#include "spare/engine/ui/dropdown.h"
#include "ui/binding/binding_base.h"
#include "ui/binding/observable_collection.h"

// An item that says how its option looks.
class IOptionData {
public:
    virtual std::string OptionLabel() const = 0;
    virtual const Sprite* OptionImage() const { return nullptr; }

protected:
    ~IOptionData() = default;
};

// Offers the items of a list, and shows and changes which one is selected: by the item, by its index, or by
// both. The item then decides what is shown.
class DropdownBinder : public BindingBase {
public:
    BindingInfo EnabledBinding{"Enabled"};
    BindingInfo ItemsBinding{"Items"};  // a collection, which is followed, or any other list
    BindingInfo ValueBinding{"Value"};
    BindingInfo SelectedBinding{"Selected"};

    void Init() override;
    void Bind(const Value& items);

private:
    Ref<Dropdown> _element;
    std::vector<Value> _data;              // in the order of the options
    Ref<IObservableCollection> _dataList;  // the one that it follows
    bool _isFilling = false;

    void OnAdd(const Value& item) { OnInsert(int(_data.size()), item); }
    void OnInsert(int index, const Value& item);
    void OnRemove(const Value& item);
    void OnClear();
    void ShowOptions();
    void OnChange(int index);

    BOOST_DESCRIBE_CLASS(DropdownBinder, (BindingBase),
                         (EnabledBinding, ItemsBinding, ValueBinding, SelectedBinding), (), ())
};
