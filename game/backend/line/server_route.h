#pragma once
#include <memory>
#include <optional>
#include <string>

// One connection to a service of the server. Nothing here waits. When it is destroyed, what was sent still
// leaves, and then it closes.
class Line {
public:
    enum class State { Connecting, Open, Closed };

    virtual ~Line() = default;
    virtual State GetState() const = 0;
    virtual void Send(std::string message) = 0;        // kept while connecting, lost once closed
    virtual std::optional<std::string> Receive() = 0;  // what arrived before a close is still handed out
    virtual std::string Failure() const = 0;           // why it is closed
    // Closed, since it could not prove to be the one asked for.
    virtual bool IsWrongServer() const { return false; }
};

// The way to one server.
class ServerRoute {
public:
    virtual ~ServerRoute() = default;
    virtual std::unique_ptr<Line> Open(const std::string& service) = 0;  // "backend"
    virtual std::string Key() const = 0;                                 // see BackendClient::ServerKey

    virtual void StartServer() {}                  // if it is this machine's own, and doesn't run
    virtual bool IsDown() const { return false; }  // known for sure: it neither runs nor starts
    // Where this machine's own server tells what hinders it, as a full disk does; empty while nothing does.
    virtual std::string FailureLog() const { return {}; }
    bool isFailing = false;  // as its last answer says

    // To the server that the player named (--server), or to the local one for an empty address. Throws
    // std::invalid_argument for an address of wrong form, and std::system_error when the local one has no
    // folder.
    static std::shared_ptr<ServerRoute> To(const std::string& address);
    // To the server of that folder. One that this route starts ends `idleTime` seconds after its last player.
    static std::shared_ptr<ServerRoute> ToLocal(const std::string& folder, double idleTime = 10);
};
