#pragma once
#include <cstddef>
#include <memory>
#include <string>
#include "server/wire/origin.h"

// How a service (the backend, rooms, chat) meets the wire. All of it happens on the relay thread, which must
// never wait. None of a Connection's functions calls back into its Peer.

// The line to one client.
class Connection {
public:
    virtual void Send(std::string message) = 0;  // a client for whom a megabyte waits is dropped
    virtual size_t Unsent() const = 0;           // bytes
    virtual void SetReading(bool reading) = 0;   // off holds the client back; no message is lost
    virtual void Admit() = 0;                    // he has logged in, which ends the time limit for that
    virtual void Close() = 0;                    // takes no more messages, and closes behind what is unsent
    // The line counts among those of its household until nobody keeps this any more: what it has asked may
    // wait for longer than it lasts.
    virtual std::shared_ptr<const Origin> From() const { return std::make_shared<Origin>(); }

protected:
    ~Connection() = default;
};

// What a service keeps for one connection. It is destroyed when that has closed, for whatever reason.
class Peer {
public:
    virtual ~Peer() = default;
    virtual void OnMessage(std::string message) = 0;
    virtual void OnSent() {}  // Unsent has fallen
};

class Service {
public:
    virtual ~Service() = default;
    virtual std::unique_ptr<Peer> Accept(Connection& connection) = 0;
    // For time limits: some twenty times a second, once while nobody is connected, and before the first
    // message of whoever ends that.
    virtual void Tick() {}
};
