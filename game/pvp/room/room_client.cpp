/*
 * Keeps one line to the room service and a local picture of the room: its properties, the own
 * actor and the other player. Connect opens the line and logs in, Request then enters a room, and
 * the messages for a room are sent only while the state is InRoom. Service reads what has arrived,
 * updates the picture and only then calls the virtual handlers, so these see the new state. Every
 * loss of the line found here goes through Lose, which tidies up before it reports.
 */
#include "pvp/room/room_client.h"
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "engine/app/time.h"

using rooms::Operation, rooms::ReturnCode;

RoomClient::RoomClient(std::string appId, std::string appVersion)
    : _appId(std::move(appId)), _appVersion(std::move(appVersion)) {}

RoomClient::~RoomClient() { Disconnect(); }

void RoomClient::Connect(const std::string& username, const std::string& token) {
    // Without a route nothing is opened and the state stays as it was, so a later call can try
    // again.
    if (_line || !BackendClient::Route()) return;
    _line = BackendClient::Route()->Open(rooms::serviceName);
    _state = State::Connecting;
    // Both clocks start afresh, else the silence since an earlier connection would count as a
    // timeout.
    _lastHeard = _lastKeepAlive = Time::SinceStart();
    _line->Send(rooms::Write(rooms::Request{.op = Operation::Login,
                                            .username = username,
                                            .token = token,
                                            .appId = _appId,
                                            .appVersion = _appVersion}));
}

void RoomClient::Disconnect() {
    // Must come before the line and the state are reset: it is sent only in a room.
    SendInRoom({.op = Operation::Leave});
    _line.reset();
    _other.reset();
    _state = State::Disconnected;
}

void RoomClient::Lose(Status status) {
    _state = State::Disconnected;  // so that nothing more is sent
    Disconnect();
    // Comes last, when the line is gone, so that a handler can connect again.
    OnConnectionLost(status);
}

// Reads before it judges the silence: after a pause without frames the messages are long there. Any handler
// may end the line.
void RoomClient::Service() {
    if (!_line) return;
    // Taken before the reading: if the line closes during the loop, that is judged in the next
    // call, after its last messages have been read.
    const bool isClosed = _line->GetState() == Line::State::Closed;
    const double now = Time::SinceStart();
    while (std::optional<std::string> text = _line->Receive()) {
        _lastHeard = now;
        std::optional<rooms::Message> message = rooms::ReadMessage(*text);
        if (!message) return Lose(Status::ExceptionOnReceive);
        // Events are dropped outside a room, while answers are taken in any state.
        if (message->op)
            TakeResponse(*message);
        else if (message->event && IsInRoom())
            TakeEvent(*message);
        if (!_line) return;
    }
    if (isClosed)
        return Lose(_state == State::Connecting ? Status::ExceptionOnConnect : Status::DisconnectByServer);
    // Time is kept in seconds and the limits in milliseconds, hence the factor.
    if ((now - _lastHeard) * 1000 >= rooms::silenceTime) return Lose(Status::TimeoutDisconnect);
    if ((now - _lastKeepAlive) * 1000 < rooms::keepAliveTime) return;
    _lastKeepAlive = now;
    // A request without an operation serves as the sign of life, also outside a room.
    _line->Send(rooms::Write(rooms::Request{}));
}

void RoomClient::TakeResponse(const rooms::Message& response) {
    const bool isOk = response.returnCode == ReturnCode::Ok;
    if (isOk && response.op == Operation::Login) _state = State::LoggedIn;
    // An actor number marks the answer as an entry into a room. Its properties then replace the
    // old ones as a whole, so nothing from an earlier room remains.
    if (isOk && response.actor != 0) {
        _state = State::InRoom;
        _localActor = response.actor;
        _roomProperties = response.room;
        for (const rooms::Player& player : response.players)
            if (player.actor != _localActor) _other = player;
    } else {
        rooms::Apply(_roomProperties, response.room);  // a value that stands, or all those of a closed room
    }
    OnOperationResponse(response);
    // The handler hears of the refused login first, and may have ended the line itself.
    if (!isOk && response.op == Operation::Login && _line) Lose(Status::DisconnectByServerLogic);
}

void RoomClient::TakeEvent(const rooms::Message& event) {
    // Judged before the event changes who the other player is.
    const bool isOfOther = _other && _other->actor == event.actor;
    if (event.event == rooms::playerJoined && event.actor != _localActor)
        _other = {event.actor, event.player, event.username};
    if (event.event == rooms::playerLeft && isOfOther) _other.reset();
    if (event.event == rooms::propertiesChanged) {
        rooms::Apply(_roomProperties, event.room);
        if (isOfOther) rooms::Apply(_other->properties, event.player);
    }
    OnEvent(event);
}

void RoomClient::Request(rooms::Request request) {
    if (_state != State::LoggedIn) return;
    // The own properties go along with each request, so what was set before entering is not lost.
    request.player = _localProperties;
    _line->Send(rooms::Write(request));
}

void RoomClient::SendInRoom(const rooms::Request& request) {
    if (IsInRoom()) _line->Send(rooms::Write(request));
}

void RoomClient::RaiseEvent(uint8_t code, rooms::Value content) {
    SendInRoom({.op = Operation::RaiseEvent, .code = code, .content = std::move(content)});
}

void RoomClient::SetLocalProperties(const rooms::Properties& changes) {
    rooms::Apply(_localProperties, changes);
    SendInRoom({.op = Operation::SetProperties, .player = changes});
}

void RoomClient::SetRoomProperties(const rooms::Properties& changes) {
    // Applied at once, so the own side reads the new value without waiting for the service.
    if (IsInRoom()) rooms::Apply(_roomProperties, changes);
    SendInRoom({.op = Operation::SetProperties, .room = changes});
}

void RoomClient::SetIfAbsent(const std::string& key, rooms::Value value) {
    // Not applied here, unlike in SetRoomProperties: another value may already stand, and the
    // answer tells which.
    SendInRoom({.op = Operation::SetIfAbsent, .room = {{key, std::move(value)}}});
}

void RoomClient::HideRoom() { SendInRoom({.op = Operation::SetProperties, .hide = true}); }

void RoomClient::CloseRoom() { SendInRoom({.op = Operation::SetProperties, .close = true}); }
