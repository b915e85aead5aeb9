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
        _receivers.push_back(target);
    }
    static void UnRegister(IEventReceiverBase* target) {
        std::erase_if(_receivers, [&](const auto& receiver) { return !receiver || receiver == target; });
    }
    template <class Event>
    static void Raise(const Event& event) {
        static_assert(std::is_base_of_v<IEvent, Event>);
        auto receivers = _receivers;  // they may come and go meanwhile
        for (const Ref<IEventReceiverBase>& receiver : receivers)
            if (auto* hearing = dynamic_cast<IEventReceiver<Event>*>(receiver.Get())) hearing->OnEvent(event);
    }

private:
    static inline std::vector<Ref<IEventReceiverBase>> _receivers;
};

// A value on its way as the argument of an event.
template <class T>
struct EventArgs {
    T Value{};
};

struct OnMapGenerated : IEvent {
    int mapsize = 0;
};
