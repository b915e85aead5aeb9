#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class Server;
struct Certificate;

// The server's sockets, and the relay thread that serves them: WebSocket, plain on a Unix socket and within
// TLS on the network. It must outlive the server.
class Listener {
public:
    struct Limits {
        double loginTime = 30;    // seconds from connecting until a service admits the client
        double silenceTime = 60;  // seconds without a byte; he is pinged after half of them
        size_t mostUnsent = 1 << 20;
        // Lines over the network, of a household (wire/origin.h) and of all. The local socket has no limit.
        size_t linesPerHousehold = 128, networkLines = 4096;
    };

    explicit Listener(Limits limits);
    ~Listener();

    // Both throw when they can't. A socket that was left behind is replaced, and port 0 means any.
    void ListenLocally(const std::string& socketPath);
    uint16_t ListenWithTls(const std::string& host, uint16_t port, const Certificate& certificate);
    void StopOnSignals();

    // Makes this thread the relay thread, until Stop. Every connection is closed when it returns.
    void Run(Server& server, std::function<void()> onTick = {});
    void Stop();                            // takes no connection from here on; relay thread only
    void Post(std::function<void()> work);  // any thread
    size_t ConnectionCount() const;

    struct State;

private:
    std::unique_ptr<State> _state;
};
