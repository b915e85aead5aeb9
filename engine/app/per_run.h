#pragma once
#include <functional>
#include <type_traits>
#include <vector>

// What App::Start begins anew.
inline std::vector<std::function<void()>>& RunBeginnings() {
    static std::vector<std::function<void()>> all;
    return all;
}

// A static value that belongs to one run of the program: App::Start sets it back to what it was made with.
//
//     static inline PerRun<int> gamesPlayed = 0;
//     static inline PerRun<std::optional<Reminder>> missed{};
//
// A reload of the game is still the same run. What main chooses is a plain static, and so is what holds for
// every run, such as a list of classes. Copies are plain values.
template <class T>
class PerRun : public T {
public:
    explicit PerRun() : PerRun(T()) {}  // so {} in an expression makes none that soon is gone
    PerRun(T first) : T(first) {
        RunBeginnings().push_back([this, first] { static_cast<T&>(*this) = first; });
    }
    using T::operator=;
};

template <class T>
requires std::is_scalar_v<T>
class PerRun<T> {
public:
    PerRun(T first) : _value(first) {
        RunBeginnings().push_back([this, first] { _value = first; });
    }
    operator T&() { return _value; }
    operator const T&() const { return _value; }
    T& operator=(T value) { return _value = value; }

private:
    T _value;
};
