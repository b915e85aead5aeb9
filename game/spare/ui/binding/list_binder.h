#pragma once
#include "ui/binding/binding_base.h"
#include "ui/binding/observable_collection.h"
#include "ui/binding/observable_object.h"

// An item that wants to know the row that shows it.
class ListBinderElementObject : public ObservableObject {
public:
    Ref<Object> element;
    virtual void Init() {}  // the row is there

    BOOST_DESCRIBE_CLASS(ListBinderElementObject, (ObservableObject), (), (), ())
};

// What both kinds of lists share. Each row is an object with a BindingContext in MockBinding mode, which is
// given the item; the row's binders do the rest.
class ListBinderBase : public BindingBase {
public:
    BindingInfo SourceBinding{"DataSource"};  // a collection, which is followed, or any other list
    bool OneTime = false;                     // takes no other source until the present one is cleared
    bool DelayLoad = false;                   // binds a source one frame later
    bool SetAsFirstSibling = false;           // the newest row comes first
    Ref<Object> LoadingMask;                  // covers the list until then

    const std::vector<Ref<BindingContext>>& Children() const { return _children; }
    bool IsLoaded() const { return _isLoaded; }

    void Init() override;
    void UpdateSource(const Value& source);
    virtual void Bind(const Value& source) = 0;

protected:
    std::vector<Ref<BindingContext>> _children;  // in the order of the items
    Ref<IObservableCollection> _dataList;        // the one followed last
    bool _isLoaded = false;

    void ShowAll(const Value& source);
    void OnAdd(const Value& item);
    void OnInsert(int position, const Value& item);
    void OnRemove(const Value& item);
    void OnClear();

private:
    int _index = 0;  // for the rows' names

    virtual Object* TakeElement() = 0;  // a row, switched on; none when there is none
    void AddElement(int position, int siblingIndex, const Value& item);
    Routine BindLater(Value source);

    BOOST_DESCRIBE_CLASS(ListBinderBase, (BindingBase),
                         (SourceBinding, OneTime, DelayLoad, SetAsFirstSibling, LoadingMask), (), ())
};

// Shows a list by copies of a template, placed as children of its own object:
//
//     "ListBinder": {"SourceBinding": "Offers", "Template": "Offer"}
class ListBinder : public ListBinderBase {
public:
    Ref<Object> Template;  // a child, or "template:Shop/Offer"

    void Awake() override;
    void Bind(const Value& source) override;

private:
    void OnCollectionSort(const std::vector<Value>& items);
    Object* TakeElement() override;

    BOOST_DESCRIBE_CLASS(ListBinder, (ListBinderBase), (Template), (), ())
};

// Shows a list by the children that its object already has. None comes back, so give it OneTime: without, it
// takes more of them at every enabling.
class StaticListBinder : public ListBinderBase {
public:
    void Awake() override;
    void Bind(const Value& source) override;

private:
    std::vector<Ref<Object>> _childPool;  // not used yet

    Object* TakeElement() override;

    BOOST_DESCRIBE_CLASS(StaticListBinder, (ListBinderBase), (), (), ())
};

// The items of any list that a value holds; none when it holds no list.
std::vector<Value> ItemsOf(const Value& list);
