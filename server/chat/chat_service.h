#pragma once
#include <functional>
#include <unordered_map>
#include <unordered_set>
#include "protocol/chat/chat_messages.h"
#include "server/allowance.h"
#include "server/wire/service.h"

class Backend;
namespace chat {
class Member;
}

// The service in which friends see each other online, and pass their messages.
class ChatService : public Service {
public:
    ChatService(Backend& backend, std::function<int64_t()> clock);  // milliseconds

    std::unique_ptr<Peer> Accept(Connection& connection) override;
    void Tick() override;

private:
    friend class chat::Member;

    Backend& _backend;
    std::function<int64_t()> _clock;
    int64_t _lastTick;
    int64_t _now = 0;  // milliseconds for which it has run
    std::unordered_set<chat::Member*> _connected;
    std::unordered_map<std::string, chat::Member*> _loggedIn;  // by id
    Allowance<int64_t> _messages, _statusChanges;              // by account: they outlast his line

    chat::Member* Find(const std::string& id) const;
    chat::Member* Find(const std::string& id, const std::string& version) const;
};
