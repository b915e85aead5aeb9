#pragma once
#include <algorithm>
#include <deque>
#include <stdexcept>

// A queue that may be changed while it is walked: what is added waits for the next pass, what is removed is
// gone at once.
template <class T>
class QueueR {
public:
    void Enqueue(T item) { (_iterating ? _late : _main).push_back(std::move(item)); }

    // One pass over all items; those for which the action answers false are dropped, and so is one whose
    // action fails.
    template <class Action>
    void ForEach(Action action) {
        if (_iterating) throw std::logic_error("Can not iterate twice");
        _iterating = true;
        struct EndOfPass {
            QueueR& queue;
            ~EndOfPass() { queue.EndPass(); }
        } endOfPass{*this};
        while (!_main.empty()) {
            T item = std::move(_main.front());
            _main.pop_front();
            _current = &item;
            if (action(item) && _current) _kept.push_back(std::move(item));
        }
    }

    template <class Test>
    void Remove(Test test) {
        if (_removing) throw std::logic_error("Can not iterate twice");
        _removing = true;
        struct EndOfRemoval {
            bool& removing;
            ~EndOfRemoval() { removing = false; }
        } endOfRemoval{_removing};
        if (_current && test(*_current)) _current = nullptr;
        std::erase_if(_main, test);
        std::erase_if(_kept, test);
    }

private:
    std::deque<T> _main;
    std::deque<T> _kept;  // by the running pass
    std::deque<T> _late;  // added during it
    const T* _current = nullptr;
    bool _iterating = false, _removing = false;

    void EndPass() {
        // After a failed action _main still holds those that were not visited.
        for (std::deque<T>* rest : {&_main, &_late}) {
            std::move(rest->begin(), rest->end(), std::back_inserter(_kept));
            rest->clear();
        }
        std::swap(_main, _kept);
        _current = nullptr;
        _iterating = false;
    }
};
