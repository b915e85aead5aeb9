// build/test/trial_fuzz_chat MESSAGES [SEED]
// Three players, two of them friends, give the chat service well-formed and mutated messages, and come and
// go. Fails when it says something unreadable, or lets anything pass between strangers or to one who has not
// logged in.
// In every test run: 20000
#include <cstdio>
#include "base/log.h"
#include "testing/chatter.h"
#include "trials/support/mutation.h"

using chat::Key;
using chat::Message;
using chat::Op;

namespace {
constexpr int messagesPerStep = 5;  // of one connection, so that some wait for the books

// The token's initializer calls on player, so player has to be declared before it.
struct Seat {
    TestPlayer player;
    std::string token = player.Call(direct::GetRoomToken{}).Token;
    std::unique_ptr<Line> line = {};
    bool isWelcome = false;
};

class Fuzzer {
public:
    int delivered = 0, presences = 0, logins = 0;

    explicit Fuzzer(int seed) : _random(seed) {
        // The first two seats are friends and the third is a stranger to both. AnySeat and
        // AreTheFriends rely on this number and order.
        for (int i = 0; i < 3; ++i) _seats.push_back({TestPlayer(_server)});
        Befriend(_server, _seats[0].player, _seats[1].player);
    }

    void Step() {
        Seat& seat = AnySeat();
        if (!seat.line || seat.line->GetState() == Line::State::Closed || OneIn(100)) Connect(seat);
        for (int i = 0; i < messagesPerStep; ++i)
            seat.line->Send(Mutated(chat::Write(AnyMessage(seat)), _random));
        // One message goes unmutated after the five, and main does not count it: 20000 messages
        // make 4000 steps.
        seat.line->Send(chat::Write(AnyMessage(seat)));
        if (OneIn(200)) seat.line.reset();
        _server.Skip(0.5);
        _server.Step();
        // Every seat is emptied, not just the one that spoke, since what it sent may turn up at
        // another.
        for (Seat& each : _seats)
            while (auto text = each.line ? each.line->Receive() : std::nullopt) Check(each, *text);
    }

private:
    Random _random;
    TestServer _server;
    std::vector<Seat> _seats;

    bool OneIn(int count) { return _random.Next(count) == 0; }
    Seat& AnySeat() { return _seats[size_t(_random.Next(3))]; }
    std::string AnyId() {
        return OneIn(10) ? std::string(size_t(_random.Next(1200)), 'A') : AnySeat().player.id;
    }

    // He knows no token but his own.
    Message Login(const Seat& seat) {
        // Four times in five the id is his own. Otherwise it is drawn, and by chance may still be
        // his, so about 12% of logins pair another player's id with his token.
        return {.op = Op::Login,
                .id = OneIn(5) ? AnyId() : seat.player.id,
                .token = seat.token,
                .version = OneIn(10) ? "2" : "1"};
    }

    void Connect(Seat& seat) {
        // The new line and the cleared flag belong together, as Check expects a fresh connection
        // to be welcomed or refused before it hears anything else. One in ten never gets a login
        // from here.
        seat.line = _server.Route()->Open(chat::serviceName);
        seat.isWelcome = false;
        if (!OneIn(10)) seat.line->Send(chat::Write(Login(seat)));
    }

    Message AnyMessage(const Seat& seat) {
        // Starting from a login means that a drawn Op::Login carries usable credentials. The
        // sender is drawn apart from the seat, so players often speak in another's name.
        Message message = Login(seat);
        message.op = OneIn(2) ? Op::Send : Op(_random.Next(int(Op::Delivered) + 1));
        message.status = _random.Next(5);
        message.ids = {AnyId(), AnyId()};
        message.statuses = {{AnyId(), chat::online}};
        message.from = AnyId();
        message.to = AnyId();
        message.body = {chat::FriendEvent(_random.Next(10)),
                        {{Key::RoomName, "room"},
                         {Key::ArenaId, "arena_1"},
                         {Key::PlayerA, message.to},
                         {Key::PlayerB, message.from},
                         {Key::Name, "Ada"},
                         {Key::Avatar, "wolvane"}}};
        return message;
    }

    bool AreTheFriends(const std::string& one, const std::string& other) const {
        // Sorting both pairs makes the order irrelevant. A player paired with himself does not
        // count as friends.
        return std::minmax(one, other) == std::minmax(_seats[0].player.id, _seats[1].player.id);
    }

    void Check(Seat& seat, const std::string& text) {
        const std::string& own = seat.player.id;
        std::optional<Message> message = chat::Read(text);
        // Exactly one side may be true: before the welcome only Welcome or Refused is right, and
        // after it neither is. A delivery to one not welcomed gives false != false, and so fails.
        // Unreadable text fails before anything is read from it.
        bool isRight =
            message && seat.isWelcome != (message->op == Op::Welcome || message->op == Op::Refused);
        if (isRight && message->op == Op::Welcome) seat.isWelcome = true, ++logins;
        if (isRight && message->op == Op::Delivered) {
            // The receiver may be either end, so a sender hearing of his own message is accepted.
            isRight =
                AreTheFriends(message->from, message->to) && (own == message->from || own == message->to);
            ++delivered;
        }
        if (isRight)
            for (const auto& [id, status] : message->statuses)
                if (status != chat::offline) isRight &= AreTheFriends(own, id), ++presences;
        if (!isRight) throw std::runtime_error(own + " was told " + text);
    }
};
}  // namespace

int main(int count, char** arguments) {
    int messages = count > 1 ? std::atoi(arguments[1]) : 1'000'000;
    try {
        Fuzzer fuzzer(count > 2 ? std::atoi(arguments[2]) : 1);
        for (int sent = 0; sent < messages; sent += messagesPerStep) fuzzer.Step();
        std::printf("%d mutated messages: %d logins, %d deliveries, %d friends seen online\n", messages,
                    fuzzer.logins, fuzzer.delivered, fuzzer.presences);
        // Silence would pass every check, so a run in which nothing was delivered or seen fails
        // too. A very short run can fail for this reason alone.
        if (fuzzer.delivered == 0 || fuzzer.presences == 0) LogError("Nothing has got through");
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    return ErrorCount() > 0;
}
