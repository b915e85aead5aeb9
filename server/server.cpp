#include "server/server.h"
#include "protocol/wire/messages.h"
#include "server/economy/duels.h"
#include "server/social/seasons.h"

Server::Server(ServerSettings settings, Clock clock, Clock uptime, PostToRelay post)
    : backend(std::move(settings), clock, std::move(uptime), std::move(post)),
      rooms(backend, clock),
      chat(backend, clock),
      _services{{wire::backendService, &backend}, {rooms::serviceName, &rooms}, {chat::serviceName, &chat}} {
    rooms.lobby.onDeserted = [this](const rooms::Room& room) { _deserted[room.Members()] = room.isDeserted; };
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
    if (_deserted.empty()) return;
    auto note = [rooms = std::exchange(_deserted, {})](ServerTransaction& transaction) {
        for (const auto& [players, isDeserted] : rooms) NoteDeserted(transaction.db, players, isDeserted);
    };
    backend.Transact(note, nullptr);
}
