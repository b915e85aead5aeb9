/*
 * Turns a bound list into rows and keeps them in step with a collection as items come and go. A
 * source enters through UpdateSource and goes, at once or a frame later, to the Bind of the
 * concrete kind, where ShowAll makes the first rows. Both kinds share AddElement and differ in
 * where TakeElement finds a row: a fresh copy of a template, or the next child of a pool.
 * Removing, clearing and sorting look the rows up in _children.
 */
#include "spare/ui/binding/list_binder.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"

// A plain list is walked through its type description, each element being wrapped together with
// the element type. The result is a vector of its own, so a collection that changes while its rows
// are made does not disturb the loop in ShowAll.
std::vector<Value> ItemsOf(const Value& list) {
    std::vector<Value> items;
    if (auto* collection = dynamic_cast<IObservableCollection*>(list.Target())) {
        for (const Value& item : collection->GetObjects()) items.push_back(item);
    } else if (const Type* type = list.GetType(); type && type->kind == Type::List) {
        const auto& listType = static_cast<const ListType&>(*type);
        listType.each(list.Data(), [&](const void* item) { items.emplace_back(listType.element(), item); });
    }
    return items;
}

// ---- Both kinds

void ListBinderBase::Init() {
    SourceBinding.Action = [this](const Value& source) { UpdateSource(source); };
    if (LoadingMask) LoadingMask->SetActive(false);
}

void ListBinderBase::UpdateSource(const Value& source) {
    // While a delayed bind still waits, _isLoaded is false, so even with OneTime a newer source
    // can replace the waiting one.
    if (OneTime && _isLoaded) return;
    if (!DelayLoad) return Bind(source);
    if (LoadingMask) LoadingMask->SetActive(true);
    StopRoutines();  // only the newest source counts
    StartRoutine(BindLater(source));
}

// The source is taken by value, because the routine goes on after the caller's reference may have
// ended.
Routine ListBinderBase::BindLater(Value source) {
    co_await NextFrame{};
    // Bind calls StopRoutines, so what this routine still has to do stands before it.
    if (LoadingMask) LoadingMask->SetActive(false);
    Bind(source);
}

// The rows are there before the collection is followed, so that none comes twice.
void ListBinderBase::ShowAll(const Value& source) {
    for (const Value& item : ItemsOf(source)) OnAdd(item);
    _isLoaded = true;
    // Null for a plain list, which is shown once and not followed.
    _dataList = dynamic_cast<IObservableCollection*>(source.Target());
    if (!_dataList) return;
    _dataList->onObjectAdd.Add(this, &ListBinderBase::OnAdd);
    _dataList->onObjectInsert.Add(this, &ListBinderBase::OnInsert);
    _dataList->onObjectRemove.Add(this, &ListBinderBase::OnRemove);
    _dataList->onClear.Add(this, &ListBinderBase::OnClear);
}

// The sibling index counts only with SetAsFirstSibling: adding A, B, C then leaves _children as A,
// B, C but shows C, B, A.
void ListBinderBase::OnAdd(const Value& item) { AddElement(int(_children.size()), 0, item); }
void ListBinderBase::OnInsert(int position, const Value& item) { AddElement(position, position, item); }

void ListBinderBase::AddElement(int position, int siblingIndex, const Value& item) {
    Object* element = TakeElement();
    if (!element) return;
    auto* context = element->Get<BindingContext>();
    if (!context) return LogError(PlaceInScene(*this), element->name, " has no BindingContext");
    context->SetDataInstance(item);
    element->name = "_Item " + std::to_string(_index++);
    // A position past the end appends: 5 with three rows becomes 3. That can happen when an
    // earlier item got no row.
    _children.insert(_children.begin() + std::min(position, int(_children.size())), context);
    if (auto* knowing = dynamic_cast<ListBinderElementObject*>(item.Target())) {
        // The row is set before Init, so that Init can already use it.
        knowing->element = element;
        knowing->Init();
    }
    if (SetAsFirstSibling) element->SetSiblingIndex(siblingIndex);
}

void ListBinderBase::OnRemove(const Value& item) {
    auto shows = [&](const Ref<BindingContext>& context) {
        // A row destroyed elsewhere leaves an empty reference, which is passed over.
        return context && context->DataInstance() == item;
    };
    auto at = std::find_if(_children.begin(), _children.end(), shows);
    if (at == _children.end()) return;
    // Copied out first, since the erase makes the iterator invalid.
    BindingContext* context = *at;
    _children.erase(at);
    context->SetDataInstance({});
    context->object->DestroyNow();
}

void ListBinderBase::OnClear() {
    _isLoaded = false;
    // _children is emptied before the first row is destroyed, so nothing called from there finds a
    // half-cleared list. The collection stays followed, and items added later get rows again.
    for (const Ref<BindingContext>& context : std::exchange(_children, {})) {
        if (!context) continue;
        context->SetDataInstance({});
        context->object->DestroyNow();
    }
}

// ---- Rows from a template

void ListBinder::Awake() {
    ListBinderBase::Awake();
    if (!Template) return LogError(PlaceInScene(*this), "ListBinder has no Template");
    if (Template->Parent()) {  // otherwise it has a file of its own
        // The template moves out to stand beside the list, so that it does not count among the
        // rows.
        Template->SetActive(false);
        Template->SetParent(object->Parent(), false);
    }
    if (Template->Get<BindingContext>()) return;
    LogError(PlaceInScene(*this), "template item must have an Root.");
    SetEnabled(false);
}

void ListBinder::Bind(const Value& source) {
    // The old collection is let go before anything else; binding the same one again would
    // otherwise bring each new item twice.
    if (IObservableCollection* old = _dataList) {
        old->onObjectAdd.Remove(this, &ListBinder::OnAdd);
        old->onObjectInsert.Remove(this, &ListBinder::OnInsert);
        old->onObjectRemove.Remove(this, &ListBinder::OnRemove);
        old->onClear.Remove(this, &ListBinder::OnClear);
        old->onCollectionSort.Remove(this, &ListBinder::OnCollectionSort);
    }
    // A source that is no list returns early below, and must not leave the old collection here.
    _dataList = nullptr;
    OnClear();
    StopRoutines();  // binds that still wait
    const Type* type = source.GetType();
    bool isList = dynamic_cast<IObservableCollection*>(source.Target()) || (type && type->kind == Type::List);
    if (!isList) return;
    ShowAll(source);
    if (_dataList) _dataList->onCollectionSort.Add(this, &ListBinder::OnCollectionSort);
}

Object* ListBinder::TakeElement() {
    if (!Template) return nullptr;
    Object* element = Template->Copy(object->Position(), object->Angle(), object);
    element->SetLocalScale(Template->LocalScale());
    // A template that was a child has been switched off in Awake, so its copy has to be switched
    // on.
    element->SetActive(true);
    return element;
}

// Only what is seen changes places: the children stay in the order in which they came.
void ListBinder::OnCollectionSort(const std::vector<Value>& items) {
    // Each row in turn goes to the end, which leaves them in sorted order. For rows a, b, c and
    // the order c, a, b: a b c, then b c a, then c a b.
    for (const Value& item : items)
        for (const Ref<BindingContext>& context : _children) {
            if (!context || context->DataInstance() != item) continue;
            context->object->SetSiblingIndex(int(object->Children().size()) - 1);
            break;
        }
}

// ---- Rows that stand there already

void StaticListBinder::Awake() {
    ListBinderBase::Awake();
    for (Object* child : std::vector<Object*>(object->Children())) {
        _childPool.push_back(child);
        child->SetActive(false);
    }
}

// What an earlier source has shown stays, and goes on following it.
void StaticListBinder::Bind(const Value& source) {
    StopRoutines();
    if (dynamic_cast<IObservableCollection*>(source.Target())) ShowAll(source);
}

Object* StaticListBinder::TakeElement() {
    if (_childPool.empty()) {
        LogError(PlaceInScene(*this), "'", object->name, "' ChildPool is empty!");
        return nullptr;
    }
    // Taken from the front, so the children are used in the order in which they stand.
    Object* element = _childPool.front();
    _childPool.erase(_childPool.begin());
    if (element) element->SetActive(true);
    return element;
}

REGISTER(ListBinderElementObject);
REGISTER(ListBinderBase);
REGISTER(ListBinder);
REGISTER(StaticListBinder);
