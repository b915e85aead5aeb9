/*
 * Keeps a sorted map from each priority to a queue of its items, so the next item is the front of
 * the first queue. Enqueue makes a queue when a priority first appears, and whatever takes the
 * last item out of one must erase it too: IsEmpty, Peek and Dequeue rely on every stored queue
 * having a front.
 */
#pragma once
#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <stdexcept>

// Serves the lowest priority value first, and within one priority whoever came first.
template <class Priority, class T>
class PriorityQueue {
public:
    int Count() const {
        // Adds up the queues one by one; IsEmpty is the cheaper question.
        size_t count = 0;
        for (const auto& [priority, items] : _storage) count += items.size();
        return int(count);
    }
    bool IsEmpty() const { return _storage.empty(); }

    // With a at 2, then b and c at 1, the items come out as b, c, a.
    void Enqueue(T item, Priority priority) { _storage[priority].push_back(std::move(item)); }

    T Dequeue() {
        if (IsEmpty()) throw std::logic_error("Please check that priorityQueue is not empty before dequeing");
        // The key is passed by value, so it outlives the map entry that the call may erase. The
        // result is never none here, as the first queue has an item.
        return *Dequeue(_storage.begin()->first);
    }
    std::optional<T> Dequeue(Priority priority) {
        auto at = _storage.find(priority);
        if (at == _storage.end()) return {};
        // Moved out before pop_front destroys the original.
        T item = std::move(at->second.front());
        at->second.pop_front();
        if (at->second.empty()) _storage.erase(at);
        return item;
    }
    template <class Action>
    void ForEach(Action action) const {
        // Each priority gets a fresh copy of the action, so totals belong in variables it captures
        // by reference.
        for (const auto& [priority, items] : _storage) std::ranges::for_each(items, action);
    }
    // The reference holds until this item is taken out.
    const T& Peek() const {
        if (IsEmpty()) throw std::logic_error("Please check that priorityQueue is not empty before peeking");
        return _storage.begin()->second.front();
    }

    template <class Test>
    bool Contains(Test test) const {
        for (const auto& [priority, items] : _storage)
            if (std::any_of(items.begin(), items.end(), test)) return true;
        return false;
    }
    // Takes out what matches in the first priority that has a match; later ones keep theirs.
    template <class Test>
    bool Remove(Test test) {
        for (auto at = _storage.begin(); at != _storage.end(); ++at) {
            if (!std::erase_if(at->second, test)) continue;
            // This ends the iterator's life, so the loop must be left at once.
            if (at->second.empty()) _storage.erase(at);
            return true;
        }
        return false;
    }

private:
    std::map<Priority, std::deque<T>> _storage;  // no empty queues
};
