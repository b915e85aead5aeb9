#include "server/server.h"
#include "protocol/wire/messages.h"
#include "server/economy/duels.h"
#include "server/social/seasons.h"

Server::Server(ServerSettings settings, Clock clock, Clock uptime, PostToRelay post)
    : backend(std::move(settings), clock, std::move(uptime), std::move(post)),
      rooms(backend, clock),
      chat(backend, clock),
      _services{{wire::backendService, &backend}, {rooms::serviceName, &rooms}, {chat::serviceName, &chat}} {
    rooms.lobby.onDeserted = [this](const rooms::Room& room) {
        backend.Transact(
            [players = room.Members(), isDeserted = room.isDeserted](ServerTransaction& transaction) {
                NoteDeserted(transaction.db, players, isDeserted);
            },
            nullptr);
    };
    backend.Transact(
        [](ServerTransaction& transaction) { Seasons::NoteServerStart(transaction.db, transaction.now); },
        nullptr);
}

Service* Server::Find(std::string_view name) {
    auto found = _services.find(name);
    return found == _services.end() ? nullptr : found->second;
}

void Server::Tick() {
    for (auto [name, service] : _services) service->Tick();
}
