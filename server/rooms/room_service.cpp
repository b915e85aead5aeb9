#include "server/rooms/room_service.h"
#include <algorithm>
#include <utility>
#include "server/backend/backend.h"
#include "server/rooms/guest.h"

namespace {
constexpr size_t mostConnectionsOfAPlayer = 4;
// Milliseconds. A clock that is set, or a server that stood still, must not drop every player.
constexpr int64_t longestTick = 1'000;
}  // namespace

RoomService::RoomService(Backend& backend, std::function<int64_t()> clock)
    : _backend(backend), _clock(std::move(clock)), _lastTick(_clock()), _run(backend.Run()) {}

std::unique_ptr<Peer> RoomService::Accept(Connection& connection) {
    auto guest = std::make_unique<rooms::Guest>(*this, connection);
    _guests.insert(guest.get());
    return guest;
}

void RoomService::Tick() {
    int64_t now = _clock();
    lobby.Advance(std::clamp<int64_t>(now - std::exchange(_lastTick, now), 0, longestTick));
    if (const std::string& run = _backend.Run(); _run != run) {
        _run = run;
        lobby.WakeUp();
    }
    for (rooms::Guest* guest : _guests) guest->Tick();
}

// The oldest connection gives way: it is mostly one that has died unnoticed.
void RoomService::Admit(rooms::Guest& guest) {
    if (_loggedIn.count(guest.Account()) == mostConnectionsOfAPlayer)
        _loggedIn.lower_bound(guest.Account())->second->Drop();
    _loggedIn.emplace(guest.Account(), &guest);
}

void RoomService::Forget(rooms::Guest& guest) {
    _guests.erase(&guest);
    LogOut(guest);
}

void RoomService::LogOut(rooms::Guest& guest) {
    auto [first, end] = _loggedIn.equal_range(guest.Account());
    auto own = std::find_if(first, end, [&](const auto& each) { return each.second == &guest; });
    if (own != end) _loggedIn.erase(own);
}
