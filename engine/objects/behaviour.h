#pragma once
#include <cstdint>
#include <type_traits>
#include <vector>
#include "base/describe.h"
#include "base/ref.h"
#include "engine/objects/routine.h"

class Object;
struct BehaviourClass;

// A part of an object that does something: everything in a scene, from a brick's rules to its picture, is
// one. Override the hooks you need, and keep them public: classes that don't override a step hook cost no
// step.
class Behaviour : public Referable {
public:
    Object* object = nullptr;  // the object it belongs to, as long as it lives

    virtual void Awake() {}  // once, when its object first becomes active; also while disabled
    virtual void OnEnable() {}
    virtual void Start() {}  // once, after the creation hooks of its scene, before its first step of any kind
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}  // after all updates, routines and tweens of the frame
    virtual void OnDisable() {}
    virtual void OnDestroy() {}    // only if Awake ran
    virtual void OnPause(bool) {}  // minimised or hidden; shown again
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}  // before the disable hooks

    // Classes with a lower number step first: `static constexpr int stepOrder = 1;` in the class changes it.
    // Those below 0 come before the interface's pointer events.
    static constexpr int stepOrder = 0;

    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _running; }

    // Look-ups on its object: see object.h.
    template <class T>
    T* Get() const;
    template <class T>
    T* GetOrAdd();
    template <class T>
    T* FindInParents() const;
    template <class T>
    T* FindInChildren(bool includeInactive = false) const;
    template <class T>
    std::vector<T*> FindAllInChildren(bool includeInactive = false) const;

    RoutineHandle StartRoutine(Routine routine, int resumeOrder = 0) {
        return Routines::Start(this, std::move(routine), resumeOrder);
    }
    void StopRoutines() { Routines::StopAll(this); }

protected:
    Behaviour() = default;

private:
    friend class Object;
    friend class Routines;
    friend class World;
    const BehaviourClass* _class = nullptr;
    routine_detail::Promise* _routines = nullptr;
    uint64_t _enableNumber = 0;  // counts enablings: those enabled earlier step earlier
    bool _enabled = true;
    bool _awake = false;    // Awake has run
    bool _running = false;  // enabled on an active object: OnEnable has run
    bool _started = false;

    BOOST_DESCRIBE_CLASS(Behaviour, (), (), (), (_enabled))
};

// What the frame loop must know of a class.
struct BehaviourClass {
    int order;
    bool updates, lateUpdates, fixedUpdates;
    Behaviour* (*create)();
};

template <class T>
const BehaviourClass& BehaviourClassOf() {
    static_assert(std::is_base_of_v<Behaviour, T>);
    static constexpr BehaviourClass description{
        T::stepOrder,
        !std::is_same_v<decltype(&T::Update), void (Behaviour::*)()>,
        !std::is_same_v<decltype(&T::LateUpdate), void (Behaviour::*)()>,
        !std::is_same_v<decltype(&T::FixedUpdate), void (Behaviour::*)()>,
        []() -> Behaviour* {
            if constexpr (std::is_abstract_v<T>)
                return nullptr;
            else
                return new T;
        },
    };
    return description;
}
