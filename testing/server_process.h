#pragma once
#include <sys/types.h>
#include <csignal>
#include <memory>
#include <string>
#include <vector>

class ServerRoute;

// The real brickvolley-server from beside the program, for tests and trials of the real wire.
class ServerProcess {
public:
    // Returns when it listens. Throws when it ends before that. `descriptors`: how many it may have; 0: as
    // we.
    explicit ServerProcess(std::string dataFolder, std::vector<std::string> options = {},
                           unsigned descriptors = 0);
    ~ServerProcess() { Stop(); }
    ServerProcess(const ServerProcess&) = delete;

    int Stop(int signal = SIGTERM);  // waits for its end; the exit code, or -1 when a signal ended it
    pid_t Id() const { return _id; }
    const std::string& Address() const { return _address; }  // as it printed it, with --listen
    std::shared_ptr<ServerRoute> LocalRoute() const;

private:
    std::string _folder, _address;
    pid_t _id = 0;
};
