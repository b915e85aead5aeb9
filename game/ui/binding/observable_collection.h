#pragma once
#include <algorithm>
#include <stdexcept>
#include <vector>
#include "base/event.h"
#include "base/value.h"

// What lists on the screen follow: a collection without its item type. Everything is announced after the
// change.
class IObservableCollection {
public:
    Event<const Value&> onObjectAdd;
    Event<const Value&> onObjectRemove;
    Event<int, const Value&> onObjectInsert;  // position, item
    Event<> onClear;
    Event<const std::vector<Value>&> onCollectionSort;  // the items in their new order

    virtual int Count() const = 0;
    virtual Value GetObject(int index) const = 0;

    // The items as they are while it is walked. Taken from an empty collection it stays empty.
    class Objects {
    public:
        explicit Objects(const IObservableCollection* all) : _all(all) {}
        struct Iterator {
            const IObservableCollection* all;
            int index;
            Value operator*() const { return all->GetObject(index); }
            Iterator& operator++() { return ++index, *this; }
            bool operator==(std::default_sentinel_t) const { return !all || index >= all->Count(); }
        };
        Iterator begin() const { return {_all, 0}; }
        std::default_sentinel_t end() const { return {}; }

    private:
        const IObservableCollection* _all;
    };
    Objects GetObjects() const { return Objects(Count() ? this : nullptr); }

protected:
    ~IObservableCollection() = default;
};

// Stops a walk over a list that changed meanwhile.
struct ChangedWhileWalked : std::logic_error {
    ChangedWhileWalked() : std::logic_error("a list was changed while it was being walked") {}
};

// The items of both lists below. Positions are checked, and so are walks.
template <class T>
class ItemList {
public:
    struct Iterator {
        const ItemList* list;
        size_t index;
        int version;
        const T& operator*() const { return list->_items[index]; }
        Iterator& operator++() {
            if (version != list->_version) throw ChangedWhileWalked();
            return ++index, *this;
        }
        bool operator==(std::default_sentinel_t) const { return index >= list->_items.size(); }
    };
    Iterator begin() const { return {this, 0, _version}; }
    std::default_sentinel_t end() const { return {}; }

    T& operator[](int index) { return _items.at(size_t(index)); }  // writing an item announces nothing
    const T& operator[](int index) const { return _items.at(size_t(index)); }
    int IndexOf(const T& item) const {
        auto at = std::find(_items.begin(), _items.end(), item);
        return at == _items.end() ? -1 : int(at - _items.begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    const std::vector<T>& ToArray() const { return _items; }
    // Spare from here on: no caller in the game yet.
    static constexpr bool IsReadOnly() { return false; }
    void CopyTo(std::vector<T>& array, int start) const {  // over its items from there on
        if (start < 0 || size_t(start) + _items.size() > array.size())
            throw std::out_of_range("a list that doesn't fit into the array");
        std::copy(_items.begin(), _items.end(), array.begin() + start);
    }

protected:
    std::vector<T>& Change() {
        ++_version;
        return _items;
    }
    void InsertAt(int index, const T& item) {
        if (index < 0 || size_t(index) > _items.size())
            throw std::out_of_range("a position outside the list");
        Change().insert(_items.begin() + index, item);
    }

private:
    std::vector<T> _items;
    int _version = 0;
};

// A list that models show: list binders and dropdowns follow it. Items are values, shared pointers or Refs.
template <class T>
class ObservableCollection : public Referable, public IObservableCollection, public ItemList<T> {
public:
    Event<const T&> onAdd;
    Event<const std::vector<T>&> onAddCollection;
    Event<int, const T&> onInsert;
    Event<const T&> onRemove;
    Event<const std::vector<Value>&> onObjectAddCollection;

    ObservableCollection() = default;
    explicit ObservableCollection(std::vector<T> items) { this->Change() = std::move(items); }
    ObservableCollection(const ObservableCollection&) = delete;

    // Items are taken by value, for they may come out of this very list.
    void Add(T item) {
        this->Change().push_back(item);
        onAdd(item);
        onObjectAdd(item);
    }
    void Add(std::vector<T> items) {
        for (const T& item : items) Add(item);
    }
    void Insert(int index, T item) {
        this->InsertAt(index, item);
        onInsert(index, item);
        onObjectInsert(index, item);
    }
    void Remove(T item) {
        int index = this->IndexOf(item);
        if (index < 0) return;
        auto& all = this->Change();
        all.erase(all.begin() + index);
        onRemove(item);
        onObjectRemove(item);
    }
    void Remove(std::vector<T> items) {
        for (const T& item : items) Remove(item);
    }
    void Clear() {
        this->Change().clear();
        onClear();
    }
    void Release() { Clear(); }
    template <class Less = std::less<T>>
    void Sort(Less isBefore = {}) {
        auto& all = this->Change();
        std::stable_sort(all.begin(), all.end(), isBefore);
        if (onCollectionSort.HasHandlers()) onCollectionSort(AsValues(all));
    }

    int Count() const override { return int(this->ToArray().size()); }
    Value GetObject(int index) const override { return (*this)[index]; }
    // Spare from here on: no caller in the game yet.
    // Announced as one. List binders don't hear it, and show the items when they are bound again.
    void AddCollection(std::vector<T> items) {
        auto& all = this->Change();
        all.insert(all.end(), items.begin(), items.end());
        onAddCollection(items);
        if (onObjectAddCollection.HasHandlers()) onObjectAddCollection(AsValues(items));
    }

private:
    static std::vector<Value> AsValues(const std::vector<T>& items) {
        return std::vector<Value>(items.begin(), items.end());  // braces would make it a list of iterators
    }

    BOOST_DESCRIBE_CLASS(ObservableCollection, (), (), (), ())
};

// A plain list that tells of its changes. Removing by position tells nothing.
template <class T>
class ObservableList : public ItemList<T> {
public:
    Event<const T&> onAdd;
    Event<int, const T&> onInset;
    Event<const T&> onRemove;
    Event<> onClear;

    int Count() const { return int(this->ToArray().size()); }
    void Add(T item) {
        this->Change().push_back(item);
        onAdd(item);
    }
    void Insert(int index, T item) {
        this->InsertAt(index, item);
        onInset(index, item);
    }
    bool Remove(T item) {
        int index = this->IndexOf(item);
        if (index < 0) return false;
        RemoveAt(index);
        onRemove(item);
        return true;
    }
    void RemoveAt(int index) {
        (*this)[index];  // refuses a position outside the list
        auto& all = this->Change();
        all.erase(all.begin() + index);
    }
    void Clear() {
        this->Change().clear();
        onClear();
    }
};
