/*
 * Makes a chat member for each connection, finds logged-in members by id, and passes on the
 * backend's news of changed friends. Tick moves the service's own time, _now, forward, then ticks
 * the connected members and tidies both allowances.
 */
#include "server/chat/chat_service.h"
#include <algorithm>
#include "server/backend/backend.h"
#include "server/chat/member.h"

namespace {
// Milliseconds. A clock that is set, or a server that stood still, is not the players' silence.
constexpr int64_t longestTick = 1'000;
constexpr size_t mostInAWhile = 20;
constexpr int64_t aWhile = 10'000;  // milliseconds
}  // namespace

ChatService::ChatService(Backend& backend, std::function<int64_t()> clock)
    : _backend(backend),
      _clock(std::move(clock)),
      _lastTick(_clock()),
      _messages(mostInAWhile, aWhile),
      _statusChanges(mostInAWhile, aWhile) {
    _backend.onFriendsChanged = [this](const std::string& id) {
        if (chat::Member* member = Find(id)) member->ReadFriends();
    };
}

std::unique_ptr<Peer> ChatService::Accept(Connection& connection) {
    return std::make_unique<chat::Member>(*this, connection);
}

void ChatService::Tick() {
    int64_t time = _clock();
    // exchange stores the new reading whatever is added. A gap of 5,000 ms adds 1,000 and a clock
    // set back adds 0, so _now never runs backwards.
    _now += std::clamp<int64_t>(time - std::exchange(_lastTick, time), 0, longestTick);
    for (chat::Member* member : _connected) member->Tick();
    _messages.Tidy(_now);
    _statusChanges.Tidy(_now);
}

chat::Member* ChatService::Find(const std::string& id) const {
    auto found = _loggedIn.find(id);
    return found == _loggedIn.end() ? nullptr : found->second;
}

// A member on another version is treated like one who isn't logged in.
chat::Member* ChatService::Find(const std::string& id, const std::string& version) const {
    chat::Member* member = Find(id);
    return member && member->Version() == version ? member : nullptr;
}
