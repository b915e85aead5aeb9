#pragma once
#include <cstdint>
#include <stdexcept>
#include <type_traits>

// Anything that a Ref can point to: objects, behaviours, assets, running routines, data models.
// References read as none as soon as the target is gone, or says that it is (Expire).
class Referable {
public:
    Referable();
    Referable(const Referable&) : Referable() {}
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable() { Expire(); }

    bool IsExpired() const { return _slot == 0; }

protected:
    void Expire();

private:
    template <class T>
    friend class Ref;
    uint32_t _slot;
    uint32_t _generation;
};

// Thrown by using a reference to something that is gone. It ends the hook, handler or routine that did so.
struct DeadReference : std::runtime_error {
    DeadReference() : std::runtime_error("a reference to something that is gone was used") {}
};

namespace ref_detail {
extern uint32_t* generations;  // by slot; slot 0 is never alive
}

// A weak reference. Copy it freely, store it anywhere, compare it with pointers:
// it converts to the plain pointer, which must not outlive the frame.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        const Referable* referable;
        if constexpr (std::is_base_of_v<Referable, T>)
            referable = target;
        else
            referable = dynamic_cast<const Referable*>(target);  // an interface
        if (!referable) return;
        _slot = referable->_slot;
        _generation = referable->_generation;
    }
    template <class Derived>
    requires(!std::is_same_v<Derived, T> && std::is_convertible_v<Derived*, T*>)
        Ref(const Ref<Derived>& other)
        : Ref(other.Get()) {}

    T* Get() const { return ref_detail::generations[_slot] == _generation ? _target : nullptr; }
    operator T*() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        throw DeadReference();
    }

private:
    T* _target = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};
