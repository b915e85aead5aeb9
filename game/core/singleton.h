#pragma once
#include "engine/objects/behaviour.h"
#include "engine/objects/object.h"

class IDontDestroyOnLoad {
public:
    virtual ~IDontDestroyOnLoad() = default;
    virtual void MarkAsDontDestroyOnLoad() = 0;  // its object then survives scene loads
};

// What the app's root starts one after the other. Init may finish at once or when an answer arrives.
class IInitializable {
public:
    virtual ~IInitializable() = default;
    virtual bool IsInit() const = 0;  // its data is ready
    virtual void Init() = 0;
    virtual void DeInit() = 0;
};

// A manager that a scene places and that must exist once: `class SoundManager : public
// Singleton<SoundManager>`. The first one to wake survives scene loads; a later one destroys its whole
// object. So a class with an Awake of its own goes on only as the survivor:
//
//     Singleton::Awake();
//     if (Instance() != this) return;
template <class T>
class Singleton : public Behaviour, public IDontDestroyOnLoad {
public:
    static T* Instance() { return _instance; }  // none before the first, and once it is gone

    void Awake() override { _instance = static_cast<T*>(InstanceCheck(_instance)); }
    void MarkAsDontDestroyOnLoad() override { object->SurviveSceneLoads(); }

protected:
    // Answers the one that is to survive.
    Singleton* InstanceCheck(Singleton* known) {
        if (known && known != this) {
            object->DestroyNow();
            return known;
        }
        MarkAsDontDestroyOnLoad();
        return this;
    }

private:
    static inline Ref<T> _instance;
};

// One that no scene places: it comes with its first use and survives scene loads.
template <class T>
class SimpleSingleton : public Behaviour {
public:
    static T* Instance() {
        if (!_instance) {
            _instance = Object::Create("Singleton")->Add<T>();
            _instance->object->SurviveSceneLoads();
        }
        return _instance;
    }

private:
    static inline Ref<T> _instance;
};
