/*
 * Holds the services together: connections find one by name, and each tick drives them all and
 * then books which pairs of players met in rooms. The constructor also has the server's start
 * noted in the database. Presence gathers in a map between ticks and goes out in one transaction.
 */
#include "server/server.h"
#include "protocol/wire/messages.h"
#include "server/economy/verdicts.h"
#include "server/social/seasons.h"

Server::Server(ServerSettings settings, Clock clock, Clock uptime, PostToRelay post)
    : backend(std::move(settings), clock, uptime, std::move(post)),
      rooms(backend, std::move(uptime)),
      chat(backend, clock),
      _services{{wire::backendService, &backend}, {rooms::serviceName, &rooms}, {chat::serviceName, &chat}} {
    rooms.lobby.onPresenceChanged = [this](const rooms::Room& room) {
        const std::vector<rooms::Member>& members = room.Members();
        // minmax gives a pair the same key in either order; a later change replaces the earlier.
        if (members.size() == 2) _presence[std::minmax(members[0].account, members[1].account)] = members;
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
    if (_presence.empty()) return;
    // The services have ticked by now, so their changes are in; the map is left empty for the next
    // ones.
    auto note = [changes = std::exchange(_presence, {}),
                 now = rooms.lobby.Now()](ServerTransaction& transaction) {
        for (const auto& [accounts, members] : changes) NotePresence(transaction, members, now);
    };
    backend.Transact(note, nullptr);
}
