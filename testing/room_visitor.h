#pragma once
#include <deque>
#include "protocol/functions/login.h"
#include "server/server.h"
#include "testing/test_server.h"

// The room service on a clock of its own, without a network.
struct RoomHall {
    TestServer server;
    int64_t now = 0;  // milliseconds
    RoomService service{server.Inner().backend, [this] { return now; }};

    rooms::Request NewLogin() {
        TestPlayer player(server);
        return {.op = rooms::Operation::Login,
                .username = player.id,
                .token = player.Call(direct::GetRoomToken{}).Token,
                .appId = "game",
                .appVersion = "1.00"};
    }

    void Pass(int64_t milliseconds) {
        for (int64_t end = now + milliseconds; now < end; service.Tick()) now = std::min(end, now + 50);
    }
};

// One connection to it. What the server sends stays unsent until he takes it.
class RoomVisitor final : Connection {
public:
    bool isRead = true, isClosed = false;  // as the server wants it

    explicit RoomVisitor(RoomHall& hall) : _hall(hall), _peer(hall.service.Accept(*this)) {}

    void SayText(std::string text) {
        _peer->OnMessage(std::move(text));
        _hall.server.Inner().backend.Step();
    }
    void Say(const rooms::Request& request) { SayText(rooms::Write(request)); }
    void Cut() { _peer.reset(); }

    // All that waits, but for keep-alives. Throws at a message that a game couldn't read.
    std::vector<rooms::Message> Take() {
        std::vector<rooms::Message> messages;
        while (!_waiting.empty()) {
            rooms::Message message = rooms::ReadMessage(_waiting.front()).value();
            if (message.op || message.event) messages.push_back(std::move(message));
            _unsent -= _waiting.front().size();
            _waiting.pop_front();
            if (_peer) _peer->OnSent();
        }
        return messages;
    }

    size_t Unsent() const override { return _unsent; }

private:
    RoomHall& _hall;
    std::deque<std::string> _waiting;
    size_t _unsent = 0;
    std::unique_ptr<Peer> _peer;

    void Send(std::string message) override {
        if (!isClosed) _unsent += _waiting.emplace_back(std::move(message)).size();
    }
    void SetReading(bool reading) override { isRead = reading; }
    void Admit() override {}
    void Close() override { isClosed = true; }
};
