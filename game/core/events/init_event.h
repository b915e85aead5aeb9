#pragma once
#include <optional>
#include <tuple>
#include <vector>
#include "base/event.h"

// What all init events share: reloading the game makes every one of them wait again.
class IInitEvent {
public:
    static void ResetAll();

    IInitEvent();
    IInitEvent(const IInitEvent&) = delete;
    IInitEvent& operator=(const IInitEvent&) = delete;
    virtual ~IInitEvent();
    virtual void ResetInstance() = 0;  // as newly made: not fired, and nobody waits for it
};

// Tells once that something is ready. Who comes later is told at once:
//
//     InitEvent<> gameInitialized;          gameInitialized.Add(this, &Menu::Open);
//     InitEvent<UserProfile*> onUserLoaded; onUserLoaded.FireEvents(profile);
template <class... Payload>
class InitEvent final : public IInitEvent {
public:
    template <class Receiver, class Handler>
    void Add(Receiver* receiver, Handler handler) {
        if (!_payload) return _waiting.Add(receiver, std::move(handler));
        Event<Payload...> late;
        late.Add(receiver, std::move(handler));
        std::apply(late, *_payload);
    }
    template <class Receiver, class Handler>
    void Remove(Receiver* receiver, Handler handler) {
        _waiting.Remove(receiver, handler);
    }
    void RemoveAll(Referable* receiver) { _waiting.RemoveAll(receiver); }

    void FireEvents(Payload... payload) {
        if (_payload) LogError("Double init!");
        _payload.emplace(payload...);  // first, so that a handler added by a handler runs at once
        std::exchange(_waiting, {})(payload...);
    }
    bool IsInited() const { return _payload.has_value(); }
    void ResetInstance() override {
        _payload.reset();
        _waiting.Clear();
    }

private:
    std::optional<std::tuple<std::decay_t<Payload>...>> _payload;  // of the last firing
    Event<Payload...> _waiting;
};
