#pragma once
#include <memory>
#include <string>

class Line;
class ServerFolder;
struct ServerAddress;

// The thread on which real lines work. It lasts as long as this or one of them, and then gives what is unsent
// a moment to leave.
class Network {
public:
    Network();

    std::unique_ptr<Line> OpenLocal(std::shared_ptr<const ServerFolder> folder, const std::string& service);
    // Within TLS. The certificate must have the address's fingerprint, or, without one, a chain to an
    // authority of the system and the host's name.
    std::unique_ptr<Line> OpenRemote(const ServerAddress& address, const std::string& service);

    struct Thread;

private:
    std::shared_ptr<Thread> _thread;
};
