#pragma once
#include "server/backend/backend.h"
#include "server/chat/chat_service.h"
#include "server/rooms/room_service.h"

// All services, without a network: the listener, or a test, brings the connections. Their peers must be gone
// before it.
class Server {
public:
    // Throws when the configuration is wrong or the database can't be used. Without `post` no thread is
    // started, and Backend::Step does the database's work.
    Server(ServerSettings settings, Clock clock, Clock uptime, PostToRelay post);

    Service* Find(std::string_view name);  // by the path of the connection: "/backend" is "backend"
    void Tick();

    Backend backend;
    RoomService rooms;
    ChatService chat;

private:
    std::map<std::string_view, Service*> _services;
    // By the two players, since the last tick: whoever comes and goes all the time makes no work by it.
    std::map<std::pair<int64_t, int64_t>, std::vector<rooms::Member>> _presence;
};
