#pragma once
#include <algorithm>
#include <functional>
#include <span>
#include <string>
#include <type_traits>
#include <vector>
#include "base/guid.h"
#include "base/random.h"
#include "base/text.h"

// What lists are asked for everywhere. "None" is an empty value: a null pointer, or 0.

template <class List>
bool IsNullOrEmpty(const List& list) {
    return list.empty();
}
template <class List>
bool IsNotNullOrEmpty(const List& list) {
    return !list.empty();
}

// ---- Neighbours and chance

template <class T>
int IndexOf(const std::vector<T>& list, const std::type_identity_t<T>& element) {
    auto at = std::find(list.begin(), list.end(), element);
    return at == list.end() ? -1 : int(at - list.begin());
}

template <class T>
T At(const std::vector<T>& list, int id, std::type_identity_t<T> defaultValue) {
    return id >= 0 && id < int(list.size()) ? list[size_t(id)] : defaultValue;
}

// The element after the current one. Behind the last comes the first, or none without `loop`. Who isn't in
// the list stands before the first.
template <class T>
T GetNext(const std::vector<T>& list, std::type_identity_t<T> current, bool loop = false) {
    if (list.empty()) return current;
    return At(list, IndexOf(list, current) + 1, loop ? list.front() : T{});
}

template <class T>
T GetPrev(const std::vector<T>& list, std::type_identity_t<T> current, bool loop = false) {
    if (list.empty()) return current;
    if (!std::is_arithmetic_v<T> && current == T{}) return list.front();
    return At(list, IndexOf(list, current) - 1, loop ? list.back() : T{});
}

template <class T>
T GetRandom(const std::vector<T>& list) {
    return list.empty() ? T{} : list[size_t(SharedRandom::Range(0, int(list.size())))];
}

// In a random order that no match depends on.
template <class T>
std::vector<T> Randomize(std::vector<T> list) {
    static Random pool{Guid::New().Hash()};
    for (size_t n = list.size(); n > 1; --n) std::swap(list[n - 1], list[size_t(pool.Next(int(n)))]);
    return list;
}

template <class List, class Action>
const List& ForEach(const List& list, Action action) {
    for (const auto& element : list) action(element);
    return list;
}

// ---- Changes

template <class T>
T PopLast(std::vector<T>& list, std::type_identity_t<T> defaultValue = {}) {
    if (list.empty()) return defaultValue;
    T last = std::move(list.back());
    list.pop_back();
    return last;
}

template <class To, class From, class Caster>
void AddAll(std::vector<To>& target, const std::vector<From>& source, Caster caster) {
    for (const From& element : source) target.push_back(caster(element));
}

// Puts an element before the one at `destIndex`: moved towards the end, it lands one place earlier than that.
template <class T>
void MoveIndex(std::vector<T>& list, int srcIndex, int destIndex) {
    int count = int(list.size());
    if (srcIndex < 0 || srcIndex >= count || destIndex < 0 || destIndex > count) return;
    auto at = list.begin();
    if (srcIndex < destIndex)
        std::rotate(at + srcIndex, at + srcIndex + 1, at + destIndex);
    else
        std::rotate(at + destIndex, at + srcIndex, at + srcIndex + 1);
}

template <class T, class Test>
void RemoveIf(std::vector<T>& list, Test test, bool breakAfterFirst = true) {
    if (!breakAfterFirst)
        std::erase_if(list, test);
    else if (auto first = std::find_if(list.begin(), list.end(), test); first != list.end())
        list.erase(first);
}

// Keeps the order of equal elements, and bears comparisons that contradict themselves.
template <class T, class Greater = std::greater<>>
void BubbleSort(std::vector<T>& list, Greater isGreater = {}) {
    for (size_t end = list.size(); end > 1; --end)
        for (size_t i = 1; i < end; ++i)
            if (isGreater(list[i - 1], list[i])) std::swap(list[i - 1], list[i]);
}

// ---- Views and texts

template <class T>
std::span<const T> Range(const std::vector<T>& list, int start, int count) {
    return std::span(list).subspan(size_t(start), size_t(count));
}

template <class T>
std::string ToStringWithSeparators(const std::vector<T>& list, std::string_view separator) {
    std::string text;
    for (const T& element : list) text.append(ToText(element)).append(separator);
    return text;
}

// With `ignoreOrder` the lists must be equal as they stand; without it, their order doesn't matter.
template <class T>
bool CompareLists(std::vector<T> a, std::vector<T> b, bool ignoreOrder) {
    if (!ignoreOrder) {
        std::sort(a.begin(), a.end());
        std::sort(b.begin(), b.end());
    }
    return a == b;
}

template <class T>
std::vector<T> To1D(const std::vector<std::vector<T>>& rows) {
    std::vector<T> all;
    for (const std::vector<T>& row : rows) all.insert(all.end(), row.begin(), row.end());
    return all;
}

// ---- Maps and sets. Their values are pointers, references or optional values.

template <class Map>
void ClearNullValues(Map& map) {
    std::erase_if(map, [](const auto& entry) { return !entry.second; });
}

template <class Map>
Map& SetIfCondition(Map& map, typename Map::key_type key, typename Map::mapped_type value, bool condition) {
    if (condition) map[std::move(key)] = std::move(value);
    return map;
}

template <class Map>
Map& SetIfNotNull(Map& map, typename Map::key_type key, typename Map::mapped_type value) {
    bool isSet = bool(value);
    return SetIfCondition(map, std::move(key), std::move(value), isSet);
}

template <class Set, class T>
void AddList(Set& set, const std::vector<T>& list) {
    set.insert(list.begin(), list.end());
}
