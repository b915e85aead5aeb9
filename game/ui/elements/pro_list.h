#pragma once
#include <algorithm>
#include <deque>
#include <vector>
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/ui_view.h"

struct ProListElementDM : UIDataModel {
    BOOST_DESCRIBE_CLASS(ProListElementDM, (UIDataModel), (), (), ())
};

// A row of a recycled list.
class ProListElement : public UIView {
public:
    void Recycle();  // switches it off until the list needs it again
    virtual void OnRecycle() {}

    BOOST_DESCRIBE_CLASS(ProListElement, (UIView), (), (), ())
};

// Stands on the object that will hold the rows.
class ProListHelper : public Behaviour {
public:
    bool advancedOptions = true;  // off: the list makes no rows of its own
    Ref<Object> elementTemplate;

    BOOST_DESCRIBE_CLASS(ProListHelper, (Behaviour), (advancedOptions, elementTemplate), (), ())
};

// Rows of a list, which wait for their next use instead of being destroyed. Its owner places them, for a
// recycled one still stands where it was, and initialises them unless they still are.
template <class T>
class ProList {
public:
    explicit ProList(ProListHelper* helper)
        : _elementsParent(helper->object->Rect()),
          _template(helper->advancedOptions ? helper->elementTemplate.Get() : nullptr) {}

    T* operator[](int index) const { return _list.at(size_t(index)); }
    const std::vector<Ref<T>>& List() const { return _list; }  // in the order added
    std::vector<T*> ToArray() const { return {_list.begin(), _list.end()}; }
    int Count() const { return int(_list.size()); }
    auto begin() const { return _list.begin(); }
    auto end() const { return _list.end(); }
    int IndexOf(const T* element) const {
        auto at = std::find(_list.begin(), _list.end(), element);
        return at == _list.end() ? -1 : int(at - _list.begin());
    }
    bool Contains(const T* element) const { return IndexOf(element) >= 0; }

    // A new row gets this place and angle; one that waited keeps its own.
    T* AddNew(Vector3 localPosition = {}, float localAngle = 0) {
        T* element = nullptr;
        while (!element && !_recycled.empty()) {
            element = _recycled.front();
            _recycled.pop_front();
        }
        if (!element) {
            Object* object = _template->CopyAsleep(_elementsParent->object);
            object->SetLocalPosition(localPosition);
            object->SetLocalAngle(localAngle);
            object->Wake();
            element = object->template Get<T>();
        }
        element->object->SetActive(true);
        _list.push_back(element);
        return element;
    }

    // Without the check, one of another list is destroyed, too.
    void Remove(T* element, bool containsCheck = true, bool destroy = false) {
        if (containsCheck && !Contains(element)) return;
        std::erase(_list, element);
        if (destroy && element) element->object->Destroy();
    }
    void Clear(bool destroy) {
        while (!_list.empty()) {
            T* element = _list.back();
            if (element) element->DeInit();
            _list.pop_back();
            if (destroy && element) element->object->Destroy();
        }
    }

    void Recycle(T* element) {  // it stays initialised
        Keep(element);
        std::erase(_list, element);
    }
    void Dispose() {
        Clear(false);
        for (const Ref<T>& element : _recycled)
            if (element) element->DeInit();
        _recycled.clear();
    }
    // Spare from here on: no caller in the game yet.
    void RecycleAll() {  // they need a new Init
        for (const Ref<T>& element : std::vector(_list)) Keep(element);
        Clear(false);
    }

private:
    Ref<RectTransform> _elementsParent;
    Ref<Object> _template;
    std::vector<Ref<T>> _list;
    std::deque<Ref<T>> _recycled;

    void Keep(T* element) {
        element->Recycle();
        _recycled.push_back(element);
        element->object->SetSiblingIndex(int(_elementsParent->object->Children().size()) - 1);
    }
};
