#pragma once
#include <algorithm>
#include <cstring>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>
#include "base/log.h"
#include "base/ref.h"

namespace event_detail {
void LogHandlerError(const char* what);
}

// A multicast event. Handlers run at once, in order of subscription, and end with their receiver by
// themselves. A raise uses the list as it was when the raise began. An error in a handler ends that handler
// only.
template <class... Args>
class Event {
public:
    // A handler is known by its receiver and its method; the same pair may be added several times.
    template <class Receiver, class Base>
    requires std::is_base_of_v<Base, Receiver>
    void Add(Receiver* receiver, void (Base::*method)(Args...)) {
        Handler handler{receiver, {}, [receiver, method](Args... args) { (receiver->*method)(args...); }};
        std::memcpy(handler.method, &method, sizeof method);
        Writable().push_back(std::move(handler));
    }
    // For a small reaction that needs no name. Remove it with RemoveAll(receiver).
    void Add(Referable* receiver, std::function<void(Args...)> reaction) {
        Writable().push_back({receiver, {}, std::move(reaction)});
    }

    // Removes the handler added last; removing an absent one is harmless.
    template <class Receiver, class Base>
    requires std::is_base_of_v<Base, Receiver>
    void Remove(Receiver* receiver, void (Base::*method)(Args...)) {
        char bytes[sizeof(Handler::method)] = {};
        std::memcpy(bytes, &method, sizeof method);
        std::vector<Handler>& handlers = Writable();
        auto last = std::find_if(handlers.rbegin(), handlers.rend(), [&](const Handler& handler) {
            return handler.receiver == static_cast<Referable*>(receiver) &&
                   std::memcmp(handler.method, bytes, sizeof bytes) == 0;
        });
        if (last != handlers.rend()) handlers.erase(std::next(last).base());
    }
    void RemoveAll(Referable* receiver) {
        if (_handlers) std::erase_if(Writable(), [&](const Handler& h) { return h.receiver == receiver; });
    }
    void Clear() { _handlers.reset(); }

    bool HasHandlers() const {
        if (_handlers)
            for (const Handler& handler : *_handlers)
                if (handler.receiver) return true;
        return false;
    }

    void operator()(Args... args) const { Raise(args...); }
    void Raise(Args... args) const {
        Walk([&](const Handler& handler) {
            try {
                handler.call(args...);
            } catch (const std::exception& error) {
                event_detail::LogHandlerError(error.what());
            }
        });
    }
    // Lets the first error end the raise and reach the raiser.
    void RaiseThrough(Args... args) const {
        Walk([&](const Handler& handler) { handler.call(args...); });
    }

private:
    struct Handler {
        Ref<Referable> receiver;
        char method[2 * sizeof(void*)] = {};
        std::function<void(Args...)> call;
    };
    std::shared_ptr<std::vector<Handler>> _handlers;

    template <class Call>
    void Walk(Call call) const {
        auto handlers = _handlers;  // keeps the list of this raise, whatever is added or removed meanwhile
        if (!handlers) return;
        for (const Handler& handler : *handlers)
            if (handler.receiver) call(handler);
    }

    // The list to change: a copy of its own while a raise still walks the present one. Handlers whose
    // receivers are gone are dropped here.
    std::vector<Handler>& Writable() {
        if (!_handlers)
            _handlers = std::make_shared<std::vector<Handler>>();
        else if (_handlers.use_count() > 1)
            _handlers = std::make_shared<std::vector<Handler>>(*_handlers);
        std::erase_if(*_handlers, [](const Handler& handler) { return !handler.receiver; });
        return *_handlers;
    }
};
