// build/test/trial_fuzz_rooms MUTATED_MESSAGES [SEED]
// A few players say whatever comes to their minds to the room service, sound or mutated, lose their lines and
// stop reading, beside an honest duel whose room they know. Fails when that duel notices them, when a game
// couldn't read a message, when a queue grows without bound, or when a room is left in the end.
// In every test run: 2000
#include <cstdio>
#include "base/log.h"
#include "testing/room_visitor.h"
#include "trials/support/mutation.h"

using namespace rooms;
using enum Operation;

namespace {
// With twice as many intruders as accounts, several lines end up using the same login at once.
constexpr size_t intruderCount = 8, accountCount = 4, mostUnsent = 3 << 20;

void Require(bool holds, const char* otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
}

class Fuzzer {
public:
    explicit Fuzzer(int seed) : _random(seed) {
        while (_logins.size() < accountCount) _logins.push_back(_hall.NewLogin());
        for (RoomVisitor& player : _honest) {
            player.Say(_hall.NewLogin());
            player.Say({.op = Join,
                        .name = "duel",
                        .options = RoomOptions{.properties = {{"C0", "A"}, {"honest", true}},
                                               .lobbyProperties = {"C0"}}});
        }
        // Clears away whatever the logins and joins have brought, since PassTime counts on finding
        // exactly one message per player.
        for (RoomVisitor& player : _honest) player.Take();
    }

    void Run(int mutations) {
        // Only mutated messages count, so more are sent in all: a line past its login has about
        // every second one mutated. Held turns count for nothing.
        while (_mutated < mutations) {
            Intrude(_intruders[size_t(_random.Next(intruderCount))]);
            if (OneIn(20)) PassTime();
        }
        for (Intruder& intruder : _intruders) intruder.line.reset();
        // The intruders' lines go first, then time passes, and only then are the rooms counted.
        // The honest lines stay but say nothing more, so zero has to include their duel.
        _hall.Pass(80'000);
        Require(_hall.service.lobby.RoomCount() == 0, "A room has outlived its players");
        std::printf(
            "%d messages, %d of them mutated (%d still readable): %d answers, %d events, %d refusals, %d "
            "times held\n",
            _messages, _mutated, _readable, _answers, _events, _refusals, _held);
    }

private:
    struct Intruder {
        std::optional<RoomVisitor> line;
        bool isDeaf = false;
    };

    Random _random;
    RoomHall _hall;
    std::vector<Request> _logins;
    // Built with _hall, so these and the intruders have to be declared after it; they are then
    // also destroyed before it.
    RoomVisitor _honest[2]{RoomVisitor(_hall), RoomVisitor(_hall)};
    Intruder _intruders[intruderCount];
    int _messages = 0, _mutated = 0, _readable = 0, _answers = 0, _events = 0, _refusals = 0, _held = 0;

    bool OneIn(int count) { return _random.Next(count) == 0; }
    // A value that is listed more often comes more often: {2, 2, 2, 1, 0, 9} gives 2 in half of
    // the cases.
    template <class T>
    T Any(std::initializer_list<T> list) {
        return list.begin()[_random.Next(int(list.size()))];
    }

    rooms::Value AnyValue() {
        if (OneIn(300)) return Custom{4, std::string(40'000, 'x')};
        return Any<rooms::Value>(
            {None{}, true, uint8_t(2), 1, INT32_MIN, 0.5f, "A", "ż\n", Custom{5, "aim"}});
    }

    // Empty half of the time, and each further entry is half as likely; a repeated key overwrites.
    // No key is "honest", which Intrude takes for the mark of the honest room.
    Properties AnyTable() {
        Properties table;
        while (OneIn(2)) table[Any({"C0", "C3", "game", "result0", ""})] = AnyValue();
        return table;
    }

    Request AnyRequest() {
        Request request{.op = Any({KeepAlive, ListRooms, JoinRandom, Join, Join, Create, SetIfAbsent,
                                   SetProperties, SetProperties, RaiseEvent, RaiseEvent, Leave})};
        if (request.op == JoinRandom) request.filter = Any({R"(C0 = "A")", R"(C0 >= "" AND C3 <= 1)"});
        if (request.op == Join || request.op == Create) {
            // Names move on with every 200 messages, so that intruders meet in a few rooms while
            // new ones keep coming up: at message 1000 it is 5, 6 or 7.
            request.name = OneIn(10) ? "duel" : ToText(_messages / 200 + _random.Next(3));
            if (!OneIn(4))
                request.options = {Any({2, 2, 2, 1, 0, 9}),
                                   Any({100, -1, INT32_MAX}),
                                   Any({60'000, 0, INT32_MAX}),
                                   !OneIn(8),
                                   AnyTable(),
                                   {"C0", "C3"}};
        }
        request.player = AnyTable();
        request.room = AnyTable();
        request.hide = OneIn(20);
        request.close = OneIn(20);
        // Leaves out 100, the code of the honest players, so that PassTime wouldn't take such an
        // event for theirs.
        request.code = uint8_t(Any({0, 1, 2, 252, 253, 255}));
        request.content = AnyValue();
        return request;
    }

    void Intrude(Intruder& intruder) {
        // The one in 200 also frees a deaf intruder whose line is held, as he never empties it
        // himself.
        const bool isNew = !intruder.line || intruder.line->isClosed || OneIn(200);
        if (isNew) {
            intruder.line.emplace(_hall);
            intruder.isDeaf = OneIn(4);
        }
        RoomVisitor& line = *intruder.line;
        if (!line.isRead) {
            ++_held;
            return;
        }

        Request request = isNew || OneIn(500) ? _logins[size_t(_random.Next(accountCount))] : AnyRequest();
        if (intruder.isDeaf && request.op == RaiseEvent && OneIn(10))
            request.content = std::string(64'000, 'x');
        std::string text = Write(request);
        // Logins are mutated less often, since all that follows on the line builds on them.
        if (OneIn(isNew ? 10 : 2)) {
            text = Mutated(text, _random);
            ++_mutated;
            bool isReadable = ReadRequest(text).has_value();
            _readable += isReadable;
            // The reader has had it. Mostly that is all, or nobody would stay long enough to get far.
            if (!isReadable && !isNew && !OneIn(30)) text = "{}";
        }
        line.SayText(std::move(text));
        ++_messages;

        // Comes before the deaf ones return: nobody empties their queues, so theirs are the
        // likeliest to grow.
        Require(line.Unsent() < mostUnsent, "A queue has no bound");
        if (intruder.isDeaf) return;
        for (const Message& message : line.Take()) {
            // The name tells nothing: a mutated login may be of another application, with a "duel" of its
            // own.
            Require(!message.room.contains("honest") && message.players.size() <= 2,
                    "A third player has entered");
            ++(message.event ? _events : message.returnCode == ReturnCode::Ok ? _answers : _refusals);
        }
    }

    void PassTime() {
        _hall.Pass(OneIn(50) ? 3000 : 50);
        for (RoomVisitor& player : _honest) player.Say({.op = RaiseEvent, .code = 100});
        // A loop of its own, because each hears the other's event: both must have spoken before
        // either listens. A single message means no echo, no answer and nothing from an intruder
        // since the last time.
        for (RoomVisitor& player : _honest) {
            std::vector<Message> heard = player.Take();
            Require(heard.size() == 1 && heard[0].event == 100 && player.isRead,
                    "The honest duel was disturbed");
        }
    }
};
}  // namespace

int main(int count, char** arguments) {
    try {
        Fuzzer(count > 2 ? std::atoi(arguments[2]) : 1).Run(count > 1 ? std::atoi(arguments[1]) : 1'000'000);
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    // Errors that were logged without an exception fail the run too.
    return ErrorCount() > 0;
}
