#pragma once
#include <algorithm>
#include <optional>
#include <tuple>
#include <vector>
#include "engine/objects/callbacks.h"
#include "engine/scenes/asset.h"

template <class... Payload>
class GameEventListenerOf;

// An event that lies in a file of its own, so that objects of different scenes can meet at it.
template <class... Payload>
class GameEventOf : public Asset {
public:
    using Listener = GameEventListenerOf<Payload...>;

    void Raise(Payload... payload) {
        _last.emplace(payload...);
        // From the last to the first, and with a look at the length: a listener may leave, or take others
        // along.
        for (size_t i = _listeners.size(); i-- > 0;)
            if (i < _listeners.size()) Tell(_listeners[i], {payload...});
    }

    void RegisterListener(Listener* listener) {
        if (std::find(_listeners.begin(), _listeners.end(), listener) == _listeners.end())
            _listeners.push_back(listener);
        if (_isInitEvent && _last) Tell(listener, *_last);
    }
    void UnregisterListener(Listener* listener) { std::erase(_listeners, listener); }
    void Clear() { _last.reset(); }

    bool IsInitEvent() const { return _isInitEvent; }
    const std::vector<Ref<Listener>>& EventListeners() const { return _listeners; }

protected:
    bool _isInitEvent = false;  // tells those who come later of the last raise

private:
    using Values = std::tuple<std::decay_t<Payload>...>;
    std::optional<Values> _last;
    std::vector<Ref<Listener>> _listeners;

    // With a copy of the payload: the listener may clear the event, or raise it again.
    static void Tell(Ref<Listener> listener, Values payload) {
        if (listener) std::apply([&](auto&... values) { listener->OnEventRaised(values...); }, payload);
    }

    BOOST_DESCRIBE_CLASS(GameEventOf, (Asset), (Raise, Clear), (_isInitEvent), ())
};

// Answers an event with what its scene says, while it is enabled.
template <class... Payload>
class GameEventListenerOf : public Behaviour {
public:
    void OnEnable() override { _event->RegisterListener(this); }
    void OnDisable() override {
        if (_event) _event->UnregisterListener(this);
    }
    void OnEventRaised(Payload... payload) { Call(_response, Value(payload)...); }

protected:
    Ref<GameEventOf<Payload...>> _event;
    std::vector<Callback> _response;

    BOOST_DESCRIBE_CLASS(GameEventListenerOf, (Behaviour), (), (_event, _response), ())
};

// The kinds that scenes name.
class GameEvent : public GameEventOf<> {
    BOOST_DESCRIBE_CLASS(GameEvent, (GameEventOf<>), (), (), ())
};
class GameEventListener : public GameEventListenerOf<> {
    BOOST_DESCRIBE_CLASS(GameEventListener, (GameEventListenerOf<>), (), (), ())
};
class IntGameEvent : public GameEventOf<int> {
    BOOST_DESCRIBE_CLASS(IntGameEvent, (GameEventOf<int>), (), (), ())
};
