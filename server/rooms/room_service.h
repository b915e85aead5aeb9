#pragma once
#include <functional>
#include <unordered_set>
#include "server/rooms/lobby.h"
#include "server/wire/service.h"

class Backend;

// The service in which two players meet and pass their messages to each other.
class RoomService : public Service {
public:
    RoomService(Backend& backend, std::function<int64_t()> clock);  // milliseconds

    std::unique_ptr<Peer> Accept(Connection& connection) override;
    void Tick() override;

    rooms::Lobby lobby;

private:
    friend class rooms::Guest;

    Backend& _backend;
    std::function<int64_t()> _clock;
    int64_t _lastTick;
    std::string _run;  // the server's
    std::unordered_set<rooms::Guest*> _guests;
    std::multimap<int64_t, rooms::Guest*> _loggedIn;  // by account, the oldest first

    void Admit(rooms::Guest& guest);
    void LogOut(rooms::Guest& guest);
    void Forget(rooms::Guest& guest);
};
