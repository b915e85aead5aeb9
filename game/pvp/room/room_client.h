#pragma once
#include <memory>
#include "base/ref.h"
#include "protocol/rooms/room_messages.h"

class Line;

// One connection to the room service, and the room as that has told it. It knows nothing of the game. All
// that it hears is told within Service, one message at a time; what is sent outside a room is lost.
class RoomClient : public Referable {
public:
    enum class State { Disconnected, Connecting, LoggedIn, InRoom };
    enum class Status {
        ExceptionOnConnect = 1023,
        Disconnect = 1025,  // at the own wish; for whoever makes it known
        ExceptionOnReceive = 1039,
        TimeoutDisconnect = 1040,
        DisconnectByServer = 1041,
        DisconnectByServerLogic = 1043,
    };
    BOOST_DESCRIBE_NESTED_ENUM(State, Disconnected, Connecting, LoggedIn, InRoom)
    BOOST_DESCRIBE_NESTED_ENUM(Status, ExceptionOnConnect, Disconnect, ExceptionOnReceive, TimeoutDisconnect,
                               DisconnectByServer, DisconnectByServerLogic)

    RoomClient(std::string appId, std::string appVersion);
    ~RoomClient() override;

    void Connect(const std::string& username, const std::string& token);  // nothing unless it is disconnected
    void Disconnect();  // without a status; what was sent still leaves
    void Service();     // in every frame

    State GetState() const { return _state; }
    bool IsInRoom() const { return _state == State::InRoom; }
    int LocalActor() const { return _localActor; }
    const rooms::Player* OtherPlayer() const { return _other ? &*_other : nullptr; }  // none outside a room
    bool IsMasterClient() const { return !_other || _localActor < _other->actor; }
    const rooms::Properties& LocalProperties() const { return _localProperties; }  // go with him into a room
    const rooms::Properties& RoomProperties() const { return _roomProperties; }    // as last heard

    void Request(rooms::Request request);  // outside a room: to find, enter or list them
    void RaiseEvent(uint8_t code, rooms::Value content = {});
    void SetLocalProperties(const rooms::Properties& changes);
    void SetRoomProperties(const rooms::Properties& changes);
    // The one that stands comes with the answer.
    void SetIfAbsent(const std::string& key, rooms::Value value);
    void HideRoom();
    void CloseRoom();

protected:
    virtual void OnOperationResponse(const rooms::Message&) {}
    virtual void OnEvent(const rooms::Message&) {}
    virtual void OnConnectionLost(Status) {}

private:
    std::string _appId, _appVersion;
    std::unique_ptr<Line> _line;
    State _state = State::Disconnected;
    double _lastHeard = 0, _lastKeepAlive = 0;  // real seconds
    int _localActor = 0;
    std::optional<rooms::Player> _other;
    rooms::Properties _localProperties, _roomProperties;

    void SendInRoom(const rooms::Request& request);
    void TakeResponse(const rooms::Message& response);
    void TakeEvent(const rooms::Message& event);
    void Lose(Status status);
};
