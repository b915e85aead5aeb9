// The real server's room service over its socket. The players are plain sockets on one thread, so that they
// cost less than what they measure.
#include <benchmark/benchmark.h>
#include <sys/epoll.h>
#include <sys/resource.h>
#include <utility>  // Asio forgets it

#include <boost/asio/local/stream_protocol.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <fstream>
#include <span>
#include <thread>
#include "base/json.h"
#include "base/text.h"
#include "bench/processor_time.h"
#include "protocol/functions/login.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "protocol/wire/server_address.h"
#include "protocol/wire/server_folder.h"
#include "server/backend/backend.h"
#include "server/rooms/guest.h"
#include "server/rooms/room_service.h"
#include "testing/bare_line.h"
#include "testing/masked_frame.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"

namespace asio = boost::asio;
using namespace std::chrono_literals;
using rooms::Operation;
using Local = asio::local::stream_protocol;
using Steady = std::chrono::steady_clock;

namespace {
// Counts the filler letters only; what rooms::Write and the frame put around them comes on top.
constexpr size_t bytesOfAnAim = 110;

double Milliseconds(Steady::duration time) { return std::chrono::duration<double, std::milli>(time).count(); }

// The second field of statm is the resident size in pages, so reading twice into one variable
// leaves that and drops the total size. With pages of 4,096 bytes, 2,560 pages give 10,240 KiB. If
// the file can't be opened, the result is 0.
double KiBOf(pid_t process) {
    size_t pages = 0;
    std::ifstream(Concat("/proc/", process, "/statm")) >> pages >> pages;
    return double(pages * size_t(getpagesize())) / 1024;
}

// For how long its main thread could have run, but others had the processors.
double MillisecondsQueued(pid_t process) {
    // schedstat starts with the nanoseconds spent running, then those spent waiting on a run
    // queue. The second read overwrites the first.
    double nanoseconds = 0;
    std::ifstream(Concat("/proc/", process, "/schedstat")) >> nanoseconds >> nanoseconds;
    return nanoseconds / 1e6;
}

// Gives a complete frame, masked as a client's must be. The benchmarks build it once and write the
// same bytes again, so that no serialising falls into the measured loops.
std::string EventOf(size_t bytes) {
    return MaskedFrame(rooms::Write(rooms::Request{
        .op = Operation::RaiseEvent, .code = 1, .content = rooms::Custom{5, std::string(bytes, 'x')}}));
}

// Players 0 and 1 are opponents, 2 and 3, and so on.
class Crowd {
public:
    // A player's index is his identity: `index ^ 1` is his opponent, and epoll hands the index
    // back in Poll. So players may be added at the end, but not removed or reordered.
    std::deque<BareLine> players;

    ~Crowd() { close(_poll); }

    // With TLS each comes from an address of his own: one has too few for a crowd.
    void Connect(Door door, std::string_view service, size_t count) {
        auto lastWord = Steady::now();
        while (players.size() < count) {
            // Else the first are taken for gone before the last have come.
            if (Steady::now() - lastWord > 3s) {
                for (BareLine& player : players) player.Say("{}");
                lastWord = Steady::now();
            }
            // Player 0 gets the ending 0.1, player 249 gets 0.250 and player 250 gets 1.1, so the
            // last part stays between 1 and 250. On Linux the whole 127 block is loopback and
            // needs no setup.
            if (door.tlsPort)
                door.from = Concat("127.1.", players.size() / 250, ".", players.size() % 250 + 1);
            players.emplace_back(door, service);
        }
        // Waiting starts when all lines are open, so the handshakes overlap instead of following
        // one another.
        for (BareLine& player : players) player.AwaitHandshake();
    }

    // Works in batches of up to 200 players, whose lines close with `some` at the end of each
    // pass: 4,000 logins take 20 batches. Both requests go out for the whole batch before the
    // first answer is awaited, so the server works on many at once.
    static std::vector<rooms::Request> NewLogins(const std::string& path, size_t count) {
        std::vector<rooms::Request> logins;
        while (logins.size() < count) {
            Crowd some;
            some.Connect({path}, wire::backendService, std::min<size_t>(200, count - logins.size()));
            for (BareLine& player : some.players) {
                player.Send(direct::LoginWithDeviceId{NewSecret(), true});
                player.Send(direct::GetRoomToken{});
            }
            for (BareLine& player : some.players)
                logins.push_back({.op = Operation::Login,
                                  .username = player.Answer<direct::LoginWithDeviceId>().PlayFabId,
                                  .token = player.Answer<direct::GetRoomToken>().Token});
        }
        return logins;
    }

    // Players 2k and 2k + 1 both join the room named k, without waiting for each other. Either may
    // come second and become actor 2; both hear of that, and then the room is full. The number of
    // logins has to be even, or the last player has no actor 2 to wait for.
    void Meet(const Door& door, const std::vector<rooms::Request>& logins) {
        Connect(door, rooms::serviceName, logins.size());
        rooms::RoomOptions options{.properties = {{"game", rooms::Custom{4, std::string(1500, 'x')}}}};
        rooms::Properties own{{"props", rooms::Custom{6, std::string(450, 'x')}}};
        for (size_t i = 0; i < players.size(); ++i) {
            players[i].Say(rooms::Write(logins[i]));
            players[i].Say(rooms::Write(rooms::Request{
                .op = Operation::Join, .name = ToText(i / 2), .options = options, .player = own}));
        }
        for (BareLine& player : players)
            for (rooms::Message message; message.event != rooms::playerJoined || message.actor != 2;) {
                message = rooms::ReadMessage(player.Hear()).value();
                if (!message.problem.empty()) throw std::runtime_error(message.problem);
            }
    }

    // Calls onEvent(receiver) for all that arrives within a millisecond.
    template <class OnEvent>
    void Poll(OnEvent onEvent) {
        // Only players added since the last call are registered, so Poll can run in a tight loop
        // and the crowd may still grow between calls.
        for (; _watched < players.size(); ++_watched) {
            epoll_event watch{EPOLLIN, {.u64 = _watched}};
            epoll_ctl(_poll, EPOLL_CTL_ADD, players[_watched].Socket(), &watch);
        }
        epoll_event ready[512];
        // epoll_wait gives -1 when a signal interrupts it, which becomes an empty span here.
        // Sockets beyond the 512 stay ready and are reported by the next call.
        for (const epoll_event& each :
             std::span(ready, size_t(std::max(0, epoll_wait(_poll, ready, std::size(ready), 1))))) {
            BareLine& player = players[each.data.u64];
            // One read can bring several messages, and epoll knows only of bytes still in the
            // socket. Whatever stayed in the player's buffer would wait until more arrives, so
            // Take is repeated until it has nothing left.
            player.Read();
            while (auto message = player.Take())
                if (*message != "{}") onEvent(size_t(each.data.u64));  // else a keep-alive
        }
    }

private:
    int _poll = epoll_create1(EPOLL_CLOEXEC);
    size_t _watched = 0;
};

// The order of the members matters. The server starts in the finished folder, and idleKiB is read
// before the constructor's body connects the first player. On the way out the crowd goes before
// the server, and the folder last.
struct Hall {
    TemporaryFolder folder;
    ServerProcess server{folder.path, {"--listen", "127.0.0.1:0"}};
    ServerFolder files{folder.path};  // the path holds only while this lives
    std::string path = files.SocketPath();
    Crowd crowd;
    double idleKiB = KiBOf(server.Id());

    explicit Hall(size_t duels, bool withTls = false) {
        // Each player holds a descriptor in this process: 2,000 duels need 4,000, more than the
        // usual soft limit of 1,024. A process may raise its soft limit up to the hard one without
        // privileges.
        rlimit open{};
        getrlimit(RLIMIT_NOFILE, &open);
        open.rlim_cur = open.rlim_max;
        setrlimit(RLIMIT_NOFILE, &open);
        // Port 0 makes the crowd use the local socket. The logins are fetched over that in both
        // cases, so TLS bears only on the room connections.
        uint16_t port = withTls ? ServerAddress::Parse(server.Address()).port : 0;
        crowd.Meet({path, port}, Crowd::NewLogins(path, 2 * duels));
    }
};

// Ten events a second in every duel, and each player's keep-alive. With 2,000 duels, 99 in 100 should arrive
// within 10 ms, and a connection should cost at most 64 KiB. The delays count only when the server was
// "queued" for next to none of the time.
void Duels(benchmark::State& state) {
    const auto duels = size_t(state.range(0));
    Hall hall(duels, state.range(1));
    auto& players = hall.crowd.players;
    const std::string aim = EventOf(bytesOfAnAim), keepAlive = MaskedFrame("{}");
    std::vector<std::deque<Steady::time_point>> underWay(players.size());  // by receiver
    std::vector<double> delays;

    const double before = ProcessorMilliseconds(hall.server.Id());
    const double queuedBefore = MillisecondsQueued(hall.server.Id());
    const auto start = Steady::now();
    const size_t events = duels * 10 * 5;
    for (size_t sent = 0; auto _ : state)
        while (delays.size() < events) {
            // The number due follows from the time since the start, not from the last pass, so a
            // late loop catches up and a slow server doesn't lower the rate. With 500 duels, 50
            // events are due after 10 ms, and all 25,000 after 5 s.
            auto due = std::min(events, size_t(Milliseconds(Steady::now() - start) * double(duels) / 100));
            for (; sent < due; ++sent) {
                // A round is one event in every duel, and the two opponents take turns by round.
                // With 500 duels, event 1,203 is in round 2 and duel 203: player 406 sends it to
                // 407, who sends in round 3.
                size_t round = sent / duels, sender = sent % duels * 2 + round % 2;
                // The time is noted before the write, so the write's own cost counts as delay.
                // Events to one receiver arrive in the order sent, which is why the front of his
                // queue belongs to the next arrival.
                underWay[sender ^ 1].push_back(Steady::now());
                players[sender].Write(aim);
                // A player sends in every second round, five times a second, and `round / 2`
                // counts these turns. Every fifth one brings a keep-alive, hence one a second;
                // adding the duel's number spreads them over the crowd.
                if ((round / 2 + sent % duels) % 5 == 0) players[sender].Write(keepAlive);
            }
            hall.crowd.Poll([&](size_t receiver) {
                delays.push_back(Milliseconds(Steady::now() - underWay[receiver].front()));
                underWay[receiver].pop_front();
            });
        }
    // The loop ends with exactly `events` delays, as no more than that are sent. Of 25,000 sorted
    // delays, the one at 24,750 is the 99% mark.
    std::ranges::sort(delays);
    state.counters["median ms"] = delays[events / 2];
    state.counters["99% ms"] = delays[events * 99 / 100];
    // Processor time over elapsed time: 1.5 means that one and a half processors were busy on
    // average.
    state.counters["cores"] =
        (ProcessorMilliseconds(hall.server.Id()) - before) / Milliseconds(Steady::now() - start);
    state.counters["queued"] =
        (MillisecondsQueued(hall.server.Id()) - queuedBefore) / Milliseconds(Steady::now() - start);
    state.counters["KiB/connection"] = (KiBOf(hall.server.Id()) - hall.idleKiB) / double(players.size());
}
// The one iteration is the whole run. `delays` and `start` lie outside the loop, so a second
// iteration would find all events arrived and do nothing.
BENCHMARK(Duels)
    ->ArgNames({"duels", "tls"})
    ->ArgsProduct({{500, 2000}, {false, true}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

// The least that a relay can do: it writes to one what it has read from the other.
class BareRelay {
public:
    // The acceptor listens as soon as it is constructed, so players can connect before the thread
    // gets to accept them. _thread is declared last because Run uses all the other members.
    BareRelay(const std::string& path, size_t count)
        : _door(_io, path), _thread([this, count] { Run(count); }) {}
    // Stopping makes _io.run() return; then _thread, destroyed first, can join while the streams
    // still exist. This doesn't interrupt the blocking accepts, so all `count` players have to be
    // connected by then.
    ~BareRelay() { _io.stop(); }

    std::jthread& Thread() { return _thread; }

private:
    struct End {
        // Naming the io_context's executor avoids asio's type-erased default, and `false` leaves
        // out support for compression.
        boost::beast::websocket::stream<asio::basic_stream_socket<Local, asio::io_context::executor_type>,
                                        false>
            stream;
        boost::beast::flat_buffer buffer;
    };
    asio::io_context _io{1};
    Local::acceptor _door;
    std::deque<End> _ends;
    std::jthread _thread;

    // Ends are stored in the order of connecting, the same in which Crowd::Connect opens its
    // players, so `i ^ 1` pairs the same opponents on both sides. Forwarding starts once all are
    // accepted.
    void Run(size_t count) {
        while (_ends.size() < count)
            _ends.emplace_back(decltype(End::stream)(_door.accept(_io))).stream.accept();
        for (size_t i = 0; i < count; ++i) Pass(_ends[i], _ends[i ^ 1]);
        _io.run();
    }

    // Each direction carries one message at a time: the next read starts when the write is done.
    // So the buffer isn't cleared while it is being sent, and writes to `to` don't overlap. A read
    // error ends the direction. The handlers keep references, which hold because a deque doesn't
    // move its elements as it grows.
    static void Pass(End& from, End& to) {
        from.buffer.clear();
        from.stream.async_read(from.buffer, [&](boost::system::error_code error, size_t) {
            if (!error) to.stream.async_write(from.buffer.data(), [&](auto, size_t) { Pass(from, to); });
        });
    }
};

// Every event is answered at once. Both ratios should be at least 0.5; the one by the relays' processor time
// holds also on a busy machine.
void FlatOutAgainstABareRelay(benchmark::State& state) {
    constexpr size_t duels = 200;
    Hall hall(duels);
    BareRelay relay(hall.folder.path + "/bare", 2 * duels);
    Crowd bare;
    bare.Connect({hall.folder.path + "/bare"}, "", 2 * duels);

    const std::string aim = EventOf(bytesOfAnAim);
    // Each player sends one event, and each arrival triggers the next, so 400 are under way all
    // the time. After the second is over, arrivals still count but aren't answered; the loop runs
    // until all have landed, so that none spills into the next round.
    auto playASecond = [&](Crowd& crowd) {
        size_t sent = 0, arrived = 0;
        for (; sent < crowd.players.size(); ++sent) crowd.players[sent].Write(aim);
        for (auto end = Steady::now() + 1s; arrived < sent;)
            crowd.Poll([&](size_t receiver) {
                ++arrived;
                if (Steady::now() > end) return;
                crowd.players[receiver].Write(aim);
                ++sent;
            });
        return double(arrived);
    };

    double ours = 0, theirs = 0;
    // Starting from the negated reading makes the later addition a difference. The relay is
    // measured by its thread, since it shares this process with the players.
    double ourTime = -ProcessorMilliseconds(hall.server.Id()),
           theirTime = -ProcessorMilliseconds(relay.Thread());
    for (auto _ : state) {
        ours += playASecond(hall.crowd);
        theirs += playASecond(bare);
    }
    ourTime += ProcessorMilliseconds(hall.server.Id());
    theirTime += ProcessorMilliseconds(relay.Thread());
    state.counters["events/s"] = {ours, benchmark::Counter::kAvgIterations};
    state.counters["us/event"] = ourTime * 1000 / ours;
    state.counters["ratio"] = ours / theirs;
    // Compares events per millisecond of processor time. If ours are 300,000 in 1,500 ms and
    // theirs 400,000 in 1,000 ms, that is 200 against 400, a ratio of 0.5, while the plain ratio
    // is 0.75.
    state.counters["ratio by processor"] = (ours / ourTime) / (theirs / theirTime);
}
BENCHMARK(FlatOutAgainstABareRelay)->Iterations(4)->Unit(benchmark::kSecond);

// In every duel one floods, and the other never reads. What that costs the server must not grow with time.
void FloodsAtDeafPlayers(benchmark::State& state) {
    constexpr size_t duels = 50;
    Hall hall(duels);
    const std::string flood = EventOf(45'000);
    std::vector<size_t> written(duels);
    // Gives the growth of the server's memory per duel during this call alone. Nothing here calls
    // Poll, so the odd players' sockets stay unread.
    auto floodFor = [&](Steady::duration time) {
        const double before = KiBOf(hall.server.Id());
        for (auto end = Steady::now() + time; Steady::now() < end; std::this_thread::sleep_for(1ms))
            for (size_t i = 0; i < duels; ++i) {
                // A full socket may take just part of a frame. The next send must go on at that
                // byte, or the server would see a broken frame; `written` therefore outlives the
                // call, and the second flood resumes where the first stopped.
                std::string_view rest = std::string_view(flood).substr(written[i] % flood.size());
                int line = hall.crowd.players[2 * i].Socket();
                // send gives -1 when the socket is full, which counts as no bytes. MSG_NOSIGNAL
                // turns a closed connection into such an error instead of a signal that ends the
                // benchmark.
                written[i] +=
                    size_t(std::max(0L, send(line, rest.data(), rest.size(), MSG_DONTWAIT | MSG_NOSIGNAL)));
            }
        return (KiBOf(hall.server.Id()) - before) / duels;
    };
    for (auto _ : state) {
        state.counters["KiB/duel in 1 s"] = floodFor(1s);
        state.counters["more in 3 s"] = floodFor(3s);
    }
}
BENCHMARK(FloodsAtDeafPlayers)->Iterations(1)->Unit(benchmark::kSecond);

// The worst case: every room fails only the last test. It should take under 1 ms.
void SearchAmongWaitingRooms(benchmark::State& state) {
    // Takes the place of a socket: it drops what it is sent and reports nothing unsent, so the
    // rooms can be filled within this process.
    struct Unheard final : Connection {
        void Send(std::string) override {}
        size_t Unsent() const override { return 0; }
        void SetReading(bool) override {}
        void Admit() override {}
        void Close() override {}
    } line;
    TemporaryFolder folder;
    auto clock = [] { return 0; };
    Backend backend({.dataFolder = folder.path, .contentFolder = CONTENT_FOLDER}, clock, clock, {});
    RoomService service(backend, clock);
    rooms::Guest waiter(service, line);
    const std::string hash(64, 'A');
    for (int i = 0; i < 10'000; ++i) {
        // Against the filter below, only C2 misses: \"arena1\" isn't \"arena2\". C0 and C1 are
        // equal, C3 = 2 lies within 0 to 4, C4 = 0 is at most 2 and C5 = 4 at least 2. So no match
        // can end the search early.
        rooms::RoomOptions options{
            .properties =
                {{"C0", "default"}, {"C1", hash}, {"C2", "arena1"}, {"C3", 2}, {"C4", 0}, {"C5", 4}},
            .lobbyProperties = {"C0", "C1", "C2", "C3", "C4", "C5"}};
        service.lobby.Enter(*service.lobby.Create("", ToText(i), i, options), waiter, Operation::Create, {});
    }
    const std::string filter = "C0 = \"default\" AND C1 = \"" + hash +
                               "\" AND C2 = \"arena2\" AND C3 >= 0 AND C3 <= 4 AND C4 <= 2 AND C5 >= 2";
    // The filter is parsed anew in each iteration, so the time includes the parsing.
    for (auto _ : state)
        benchmark::DoNotOptimize(service.lobby.Search("", rooms::Filter::Parse(filter).value(), -1));
}
BENCHMARK(SearchAmongWaitingRooms)->Unit(benchmark::kMillisecond);
}  // namespace
