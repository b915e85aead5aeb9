#pragma once
#include <algorithm>
#include <functional>
#include <map>
#include <vector>
#include "base/event.h"
#include "engine/scenes/asset.h"

// A list that the whole game shares: arenas, friends, the item catalogue. T is a small value, such as a
// pointer.
template <class T>
class RuntimeSet : public Asset {
public:
    std::vector<T> Items;
    Event<T> onItemAdded;
    Event<T> onItemRemoved;
    Event<const std::vector<T>&> onItemsAdded;  // after a batch: the whole list

    // Each thing stands in the list once. The hook and the event tell of every call, also when nothing
    // changed.
    void Add(T thing) {
        if (std::find(Items.begin(), Items.end(), thing) == Items.end()) Items.push_back(thing);
        OnAdd(thing);
        onItemAdded(thing);
    }
    void Remove(T thing) {
        auto at = std::find(Items.begin(), Items.end(), thing);
        if (at != Items.end()) Items.erase(at);
        OnRemove(thing);
        onItemRemoved(thing);
    }
    // A batch is not searched for duplicates.
    void Add(const std::vector<T>& items) {
        Items.insert(Items.end(), items.begin(), items.end());
        OnAdd(items);
        onItemsAdded(Items);
    }
    virtual void Clear() { Items.clear(); }

protected:
    virtual void OnAdd(const T&) {}
    virtual void OnRemove(const T&) {}
    virtual void OnAdd(const std::vector<T>&) {}
};

// One that also finds its items by a key.
template <class Key, class T>
class RuntimeSetWithDictionary : public RuntimeSet<T> {
public:
    std::map<Key, T, std::less<>> ItemDictionary;

    virtual Key GetKey(const T& item) const = 0;
    void Clear() override {
        RuntimeSet<T>::Clear();
        ItemDictionary.clear();
    }

protected:
    void OnAdd(const T& item) override { ItemDictionary[GetKey(item)] = item; }
    void OnRemove(const T& item) override { ItemDictionary.erase(GetKey(item)); }
    // The index then holds this batch alone: clear the set before adding its one batch.
    void OnAdd(const std::vector<T>& items) override {
        ItemDictionary.clear();
        for (const T& item : items) ItemDictionary[GetKey(item)] = item;
    }
};
