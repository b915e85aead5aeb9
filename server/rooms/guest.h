#pragma once
#include "protocol/rooms/room_messages.h"
#include "server/rooms/room_filter.h"
#include "server/wire/service.h"

class RoomService;

namespace rooms {

class Lobby;
class Room;

// One connection to the room service: its login, its requests, and the pace of its line.
class Guest final : public Peer {
public:
    Guest(RoomService& service, Connection& connection);
    ~Guest() override;

    void OnMessage(std::string text) override;
    void OnSent() override;
    void Tick();

    int64_t Account() const { return _account; }
    const std::string& Username() const { return _username; }
    bool IsFull() const;  // his queue: whoever sends to him has to wait
    void Send(const Message& message);
    void Drop();     // as if his line were lost
    void Replace();  // a newer connection of his takes the seat

private:
    enum class State { New, LoggingIn, LoggedIn, Dropped };

    RoomService& _service;
    Lobby& _lobby;
    Connection& _connection;
    std::shared_ptr<Guest*> _self;  // for the answer of the database, which may come after his end
    State _state = State::New;
    int64_t _account = 0;
    bool _isCurrent = false;  // Sessions::IsCurrent, when he logged in
    std::string _username;
    std::string _application;  // its id and its version
    Room* _room = nullptr;
    std::optional<Filter> _failedSearch;
    int64_t _lastHeard, _lastTaken, _nextKeepAlive;
    bool _isHeld = false;  // nothing is read from him

    void LogIn(const Request& request);
    void OnLoginChecked(std::optional<int64_t> account, bool isCurrent);
    ReturnCode Serve(Request& request);
    ReturnCode ServeInRoom(Request& request);
    ReturnCode JoinRandom(const Request& request);
    ReturnCode JoinOrCreate(const Request& request);
    ReturnCode Enter(Room& room, const Request& request);
    ReturnCode SetIfAbsent(const Request& request);
    Guest* Other() const;
    void Pace();
};

}  // namespace rooms
