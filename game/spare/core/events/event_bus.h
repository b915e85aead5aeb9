#pragma once
#include <algorithm>
#include <vector>
#include "base/ref.h"

// News for whoever wants them: events are small records, and a class that derives from IEventReceiver of one
// hears it wherever it is raised, as long as it is registered.
//
//     class Minimap : public Behaviour, public IEventReceiver<OnMapGenerated> { ... };
//     EventBus::Register(this);
//     EventBus::Raise(OnMapGenerated{9});
struct IEvent {};

class IEventReceiverBase {
public:
    virtual ~IEventReceiverBase() = default;
};

template <class Event>
class IEventReceiver : public virtual IEventReceiverBase {
public:
    virtual void OnEvent(const Event& event) = 0;
};

class EventBus {
public:
    static void Register(IEventReceiverBase* target) {
        UnRegister(target);
        _receivers.push_back({target, ++_lastNumber});
    }
    static void UnRegister(IEventReceiverBase* target) {
        std::erase_if(_receivers, [&](const auto& known) { return !known.target || known.target == target; });
    }
    template <class Event>
    static void Raise(const Event& event) {
        static_assert(std::is_base_of_v<IEvent, Event>);
        auto receivers = _receivers;  // they may come and go meanwhile
        for (const auto& [target, number] : receivers)
            if (auto* hearing = dynamic_cast<IEventReceiver<Event>*>(target.Get()))
                if (number > _clearedNumber<Event>) hearing->OnEvent(event);
    }
    // Nobody hears this event any more until he registers anew. Other events reach all as before.
    template <class Event>
    static void Clear() {
        _clearedNumber<Event> = _lastNumber;
    }

private:
    struct Receiver {
        Ref<IEventReceiverBase> target;
        int number;  // counts registrations
    };
    static inline std::vector<Receiver> _receivers;
    static inline int _lastNumber = 0;
    template <class Event>
    static inline int _clearedNumber = 0;
};

// A value on its way as the argument of an event.
template <class T>
struct EventArgs {
    T Value{};
};

struct OnMapGenerated : IEvent {
    int mapsize = 0;
};
