#pragma once
#include "backend/line/server_route.h"
#include "base/guid.h"
#include "protocol/chat/chat_messages.h"
#include "protocol/functions/duels.h"
#include "protocol/functions/friends.h"
#include "protocol/functions/login.h"
#include "testing/test_server.h"

// His own books name the other as an opponent, who may then invite him.
inline void StartDuel(TestServer& server, TestPlayer& player, const std::string& opponentId) {
    server.WithAccount(player.id, [](Account& account) { account.AddBalance("SC", 1000); });
    player.Call(cloud::StartGame{"arena_1", {}, {.Id = opponentId}}).GameLog.value();
}

// The whole way: a duel, an invitation, and yes.
inline void Befriend(TestServer& server, TestPlayer& inviter, TestPlayer& invited) {
    StartDuel(server, invited, inviter.id);
    inviter.Call(cloud::InviteFriend{{}, {.Id = invited.id}});
    if (invited.Call(cloud::AcceptFriend{inviter.id}).Status != 0)
        throw std::runtime_error("They are no friends");
}

// A yes to a challenge. Both go to the room that it names.
inline chat::Body YesOf(const std::string& id, const std::string& challengerId,
                        const std::string& arena = "arena_1", const std::string& room = ToText(Guid::New())) {
    using enum chat::Key;
    return {chat::FriendEvent::ChallengeAccept,
            {{RoomName, room}, {ArenaId, arena}, {PlayerA, challengerId}, {PlayerB, id}}};
}

std::string GamesReleaseVersion();  // only players of one see each other

// A connection to the chat service, without the game.
class Chatter {
public:
    explicit Chatter(TestServer& server) : _server(server), _line(server.Route()->Open(chat::serviceName)) {}
    // Logged in and online, with the welcome read.
    Chatter(TestServer& server, TestPlayer& player, const std::string& version = GamesReleaseVersion())
        : Chatter(server) {
        std::string token = player.Call(direct::GetRoomToken{}).Token;
        Say({.op = chat::Op::Login, .id = player.id, .token = token, .version = version});
        Say({.op = chat::Op::SetStatus, .status = chat::online});
        if (Heard().at(0).op != chat::Op::Welcome) throw std::runtime_error("The chat has refused him");
    }

    void Say(const chat::Message& message) { SayText(chat::Write(message)); }
    void Send(const std::string& to, chat::Body body) {
        Say({.op = chat::Op::Send, .to = to, .body = std::move(body)});
    }
    void SayText(std::string text) {
        _line->Send(std::move(text));
        _server.Step();
    }

    std::vector<chat::Message> Heard() {  // since the last time
        _server.Step();
        std::vector<chat::Message> messages;
        while (auto text = _line->Receive()) messages.push_back(chat::Read(*text).value());
        return messages;
    }
    bool IsClosed() const { return _line->GetState() == Line::State::Closed; }

private:
    TestServer& _server;
    std::unique_ptr<Line> _line;
};
