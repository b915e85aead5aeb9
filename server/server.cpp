#include "server/server.h"
#include "protocol/wire/messages.h"

Server::Server(ServerSettings settings, Clock clock, PostToRelay post)
    : backend(std::move(settings), std::move(clock), std::move(post)),
      _services{{wire::backendService, &backend}} {}

Service* Server::Find(std::string_view name) {
    auto found = _services.find(name);
    return found == _services.end() ? nullptr : found->second;
}

void Server::Tick() {
    for (auto [name, service] : _services) service->Tick();
}
