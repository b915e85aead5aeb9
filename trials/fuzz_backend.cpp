// build/test/trial_fuzz_backend MESSAGES [SEED]
// Gives the backend messages of every registered call: well-formed ones with ids from its own answers and
// extreme numbers, wrong ones, and mutated bytes. Then mutates the WebSocket under them, against the real
// program. Fails on a script error, an unreadable answer, a result without a session, or a change to a
// bystander's account.
// In every test run: 6000
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <cstdio>
#include <set>
#include "base/log.h"
#include "protocol/functions/login.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "protocol/wire/server_folder.h"
#include "server/backend/calls.h"
#include "server/server.h"
#include "testing/masked_frame.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"
#include "trials/support/mutation.h"

namespace json = boost::json;

namespace {
// A run of 6000 messages thus uses three fresh accounts, at messages 0, 2000 and 4000, and then
// opens 6000 / 100 = 60 sockets.
constexpr int messagesPerAccount = 2000, messagesPerSocket = 100;
constexpr size_t valuesPerName = 128;

// Throws rather than returns, so the first broken rule ends the whole trial: main logs the text,
// and a failure among the messages leaves the sockets untried.
void Require(bool holds, const std::string& what) {
    if (!holds) throw std::runtime_error(what);
}

// Makes messages from the calls' own descriptions.
class Mutator {
public:
    // Keeps pointers into what Calls::All() gives, so those entries must outlive the mutator. The
    // values learned here also make sure that the "Id" pool is never empty, because "StoreId" is
    // filed under "Id" and Known falls back on that pool without a check.
    explicit Mutator(int seed) : _random(seed) {
        for (const auto& [name, call] : Calls::All()) _calls.push_back(&call);
        Learn("", json::parse(R"([{"StoreId":"basic","Key":"SelectedBall","VirtualCurrency":"HC"}])"));
    }

    bool OneIn(int count) { return _random.Next(count) == 0; }

    // Remembers values by their member's name, so that calls get past their look-ups.
    void Learn(std::string_view name, const json::value& value) {
        // A member's key replaces the name, while an array hands its own name on to its elements.
        // ValueOf passes names down in the same way, so a value learned from a list is found again
        // for a list of that name. Nulls, booleans, fractions and strings over 64 bytes are not
        // kept.
        if (value.is_object()) {
            for (const auto& [key, inner] : value.get_object()) Learn(key, inner);
        } else if (value.is_array()) {
            for (const json::value& inner : value.get_array()) Learn(name, inner);
        } else if (value.is_int64() || (value.is_string() && value.get_string().size() <= 64)) {
            // Texts whose name ends in "Id" share one pool, so an id that came back as StoreId can
            // be tried wherever a call wants some other id. Numbers stay under their full name.
            auto& known = _known[name.ends_with("Id") && value.is_string() ? "Id" : std::string(name)];
            // Duplicates are dropped, or a frequent value would crowd out the others. Once a pool
            // has 128 values, a new one overwrites one at random, so memory stays bounded and
            // older values fade.
            if (std::ranges::count(known, value) > 0) return;
            (known.size() < valuesPerName ? known.emplace_back() : Any(known)) = value;
        }
    }

    std::string Message() {
        const Calls::Entry& call = *Any(_calls);
        // One id in 20 goes back by up to 299 and so may repeat an earlier one: at _serial 500 it
        // lies between 201 and 500. Early in a run it can be negative.
        json::value id =
            OneIn(200) ? Odd() : json::value(ToText(OneIn(20) ? _serial - _random.Next(300) : ++_serial));
        json::object envelope{{"id", id},
                              {"call", OneIn(50) ? Odd() : json::value(call.name)},
                              {"args", ValueOf("", call.arguments())}};
        // Bytes are changed only after serializing, so a quarter of the messages may no longer be
        // JSON at all, while the rest are wrong at most in their values.
        std::string message = json::serialize(envelope);
        return OneIn(4) ? Mutated(message) : message;
    }

    // The colons are needed, since this method hides the free function of the same name. Both draw
    // from _random, so one seed drives values and bytes alike.
    std::string Mutated(std::string bytes) { return ::Mutated(std::move(bytes), _random); }

private:
    Random _random;
    std::vector<const Calls::Entry*> _calls;
    std::map<std::string, std::vector<json::value>> _known;
    // Must hold at least one signed integer and one string, as Known draws from here until the
    // kind fits and would otherwise not end. The number above the signed 64-bit range is parsed as
    // unsigned, so Known passes over it and only a plain Odd() sends it.
    json::array _odd = json::parse(R"([null, true, 0.5, 1e300, -1, 1000, 2147483647, -2147483648, 2147483648,
        9223372036854775807, -9223372036854775808, 18446744073709551615, "", "5", "\u0000", "%s%n", "../../x",
        "'; DROP TABLE accounts;--", "99999999999999999999", "9999-12-31T23:59:59Z", "żółć🐺", [], [[]], {}, {"":{}}])")
                           .as_array();
    int _serial = 0;

    template <class List>
    typename List::value_type& Any(List& list) {
        // The list must not be empty. The result is a reference, which lets Learn overwrite the
        // element it has drawn.
        return list[size_t(_random.Next(int(list.size())))];
    }

    // One in 30 is a string of about 4090 to 4100 characters, far longer than anything Learn
    // keeps.
    json::value Odd() {
        return OneIn(30) ? json::value(std::string(size_t(_random.Next(4090, 4100)), 'x')) : Any(_odd);
    }

    json::value Known(std::string_view name, json::kind kind) {
        auto found = _known.find(std::string(name));
        // A name without a pool gets an id, which is also the usual way for text members called
        // "...Id", since Learn files none under their full name.
        json::value value = Any(found != _known.end() ? found->second : _known.at("Id"));
        if (value.kind() == kind && !OneIn(8)) return value;
        // Reached when the pool's value is of another kind, as an id is for an integer, or in one
        // case of eight regardless. Three integers in four are then small, from -1 up, and the
        // rest come from the odd ones.
        if (kind == json::kind::int64 && !OneIn(4)) return _random.Next(-1, 5);
        while ((value = Odd()).kind() != kind) {
        }
        return value;
    }

    // Builds a value by walking down the type. The chance of an odd value is taken anew at each
    // level, so a whole record may be replaced or just one field deep inside it. This is where
    // values of the wrong kind come from, as Known keeps to the kind asked for.
    json::value ValueOf(std::string_view name, const Type& type) {
        if (OneIn(40)) return Odd();
        switch (type.kind) {
            case Type::Bool: return OneIn(2);
            case Type::Integer: return Known(name, json::kind::int64);
            case Type::Enumeration: return _random.Next(-1, 4);
            case Type::Text:
            case Type::TextForm: return Known(name, json::kind::string);
            case Type::Optional:
                return OneIn(4) ? json::value()
                                : ValueOf(name, static_cast<const OptionalType&>(type).element());
            case Type::List: {
                json::array list;
                // Usually none to two elements, and once in 300 about 250 or more.
                for (int count = OneIn(300) ? _random.Next(250, 260) : _random.Next(3); count > 0; --count)
                    list.push_back(ValueOf(name, static_cast<const ListType&>(type).element()));
                return list;
            }
            case Type::Class: {
                json::object record;
                // A member is left out once in 80, which differs from sending null, as an empty
                // optional does.
                for (const Member& member : static_cast<const ClassType&>(type).Members())
                    if (!OneIn(80)) record[member.name] = ValueOf(member.name, member.type());
                return record;
            }
            default: return Odd();
        }
    }
};

// A client who writes whatever he likes.
struct Intruder final : Connection {
    std::vector<std::string> answers;
    bool isClosed = false;
    std::unique_ptr<Peer> peer;
    Backend& backend;

    // The answers and isClosed are declared before peer, so they exist should Accept already send
    // or close. The backend member is bound only after peer, which is why Accept is called on the
    // parameter.
    explicit Intruder(Backend& backend) : peer(backend.Accept(*this)), backend(backend) {}
    void Send(std::string message) override { answers.push_back(std::move(message)); }
    size_t Unsent() const override { return 0; }
    void SetReading(bool) override {}
    void Admit() override {}
    void Close() override { isClosed = true; }  // only noted: logging in anew would take most of the time

    // None when it has cost him the connection.
    std::optional<wire::FromServer> Say(const std::string& message) {
        // Emptied first, so that the front answer belongs to this message. An ordinary error is a
        // valid answer and goes back to the caller; only silence, an unreadable answer or a script
        // error fails.
        answers.clear();
        peer->OnMessage(message);
        backend.Step();
        // Resets the mark, so the same peer is used for the next message although the backend has
        // asked to close.
        if (std::exchange(isClosed, false)) return {};
        Require(!answers.empty(), "No answer to " + message);
        auto answer = wire::ReadFromServer(answers.front());
        Require(answer && !answer->result.scriptError, message + " got " + answers.front());
        return answer;
    }
};

// What is stored of an account.
std::string Holdings(TestServer& server, const std::string& id) {
    // Filled through a reference, so WithAccount has to run the function before it returns.
    std::string all;
    server.WithAccount(id, [&](Account& account) {
        all = Concat(account.DisplayName(), ToJson(account.Linked()), ToJson(account.Balances()),
                     ToJson(account.Items()), ToJson(account.Statistics()), ToJson(account.Records()),
                     ToJson(account.UserData()));
    });
    return all;
}

void FuzzMessages(Mutator& mutator, int count) {
    TestServer server;
    TestPlayer bystander(server);
    std::string holdings = Holdings(server, bystander.id);
    // Teaches the mutator the names and values in the configuration before the first message.
    server.WithAccount(bystander.id, [&](Account& account) {
        for (const auto& [name, text] : account.Config().SectionTexts()) mutator.Learn("", json::parse(text));
    });

    Intruder stranger(server.Inner().backend), player(server.Inner().backend);
    int results = 0, errors = 0, closed = 0;
    std::set<std::string> served;
    for (int i = 0; i < count; ++i) {
        if (i % messagesPerAccount == 0) {
            TestPlayer fresh(server);
            server.WithAccount(fresh.id, [&](Account& account) {
                // Half of the balances start at the largest 32-bit integer, where any further gain
                // would go beyond that range.
                for (const char* currency : {"SC", "HC"})
                    account.AddBalance(currency, mutator.OneIn(2) ? INT32_MAX : 5000);
            });
            player.Say(wire::WriteRequest(RandomHex(8), direct::ShowTicket::name,
                                          ToJson(direct::ShowTicket{fresh.ticket})));
            // Taught again for each account, because newer ids may have pushed it out of the pool.
            // Without it hardly any message would aim at the bystander.
            mutator.Learn("Id", json::value(bystander.id));
            server.received.clear();
        }
        if (mutator.OneIn(200)) server.Skip(3600);

        bool isStranger = mutator.OneIn(10);
        std::string message = mutator.Message();
        auto answer = (isStranger ? stranger : player).Say(message);
        // The conditional yields one of the three counters itself, so the increment counts there.
        ++(!answer ? closed : answer->error ? errors : results);
        if (!answer || answer->error) continue;

        std::string call(json::parse(message).at("call").as_string());
        Require(!isStranger || call == "GetRemoteConfig", "Served without a session: " + message);
        // A call's first result is learned whatever its size; later ones only below 2000 bytes, so
        // big results are not parsed again and again.
        if (served.insert(call).second || answer->result.value->size() < 2000)
            mutator.Learn("", json::parse(*answer->result.value));
    }
    // Compared once at the end, so a failure does not tell which message did it. A smaller count
    // with the same seed helps to narrow it down.
    Require(Holdings(server, bystander.id) == holdings, "The bystander's account has changed");
    std::printf("%d messages: %d results of %zu calls, %d errors, %d closed connections\n", count, results,
                served.size(), errors, closed);
}

void FuzzSockets(Mutator& mutator, int count) {
    TemporaryFolder temporary;
    ServerProcess server(temporary.path);
    ServerFolder folder(temporary.path);
    TestPlayer bystander(server.LocalRoute());
    const std::string upgrade =
        "GET /backend HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Version: 13\r\n\r\n";
    sockaddr_un address{AF_UNIX, {}};
    // copy() adds no terminator; the zeroed address and the byte left free provide it.
    folder.SocketPath().copy(address.sun_path, sizeof address.sun_path - 1);

    for (int i = 0; i < count; ++i) {
        int line = socket(AF_UNIX, SOCK_STREAM, 0);
        Require(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0,
                "The server is gone");
        // The server may have hung up already, and without MSG_NOSIGNAL the write would then kill
        // the trial with SIGPIPE.
        auto write = [&](const std::string& bytes) { send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL); };
        char answer[4096];
        if (mutator.OneIn(4)) {
            write(mutator.Mutated(upgrade));
        } else {
            write(upgrade);
            Require(read(line, answer, sizeof answer) > 0, "A good handshake was refused");
            // Three frames are mutated as one run of bytes, so a changed length can make the
            // server read into the next frame.
            write(mutator.Mutated(MaskedFrame(mutator.Message()) + MaskedFrame(mutator.Message()) +
                                  MaskedFrame(mutator.Message())));
        }
        // Half of the clients end only their sending side and read until the server closes, so a
        // server that kept such a line open would hang the trial here. The others leave at once.
        if (mutator.OneIn(2) && shutdown(line, SHUT_WR) == 0)
            while (read(line, answer, sizeof answer) > 0) {
            }
        close(line);
    }
    // A client who was there before the noise must still be served after it.
    bystander.Call(direct::GetCombinedInfo{});
    Require(server.Stop() == 0, "The server did not end well");
    std::printf("%d connections with mutated bytes\n", count);
}
}  // namespace

int main(int count, char** arguments) {
    int messages = count > 1 ? std::atoi(arguments[1]) : 1'000'000;
    // Both parts share the mutator, so the sockets also get values learned from the first part's
    // answers.
    Mutator mutator(count > 2 ? std::atoi(arguments[2]) : 1);
    try {
        FuzzMessages(mutator, messages);
        FuzzSockets(mutator, messages / messagesPerSocket);
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    return ErrorCount() > 0;
}
