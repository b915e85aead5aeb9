/*
 * Takes connections on a local socket and over TLS, and carries messages between them and the
 * server's services, on the one thread in Run. A Door accepts until it is closed; Admit counts
 * network lines and may refuse one, and a Client then goes through its handshakes, the upgrade
 * that picks its service, and its reads and writes. Then wraps the steps that follow an operation,
 * so a failure there ends one client. A Household can delay the steps of its lines. Stop closes
 * the doors and the loop, after which Run ends the clients that are left.
 */
#include "server/wire/listener.h"
#include <sys/stat.h>
#include <boost/asio/generic/stream_protocol.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/local/stream_protocol.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <list>
#include <unordered_set>
#include <utility>  // Asio forgets it
#include "base/log.h"
#include "protocol/wire/messages.h"
#include "server/guestbook.h"
#include "server/server.h"
#include "server/wire/certificate.h"
#include "server/wire/household.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using namespace std::chrono_literals;

namespace {
constexpr auto tickTime = 50ms;
constexpr auto emptyTickTime = 900ms;   // services count a second at most for a tick
constexpr auto closingTime = 2s;        // for the last messages to leave
constexpr auto acceptPause = 1s;        // after a failure: mostly there are no descriptors left
constexpr size_t keptBuffer = 8 << 10;  // bytes that a connection keeps after a long message
constexpr auto handshakeTime = 500us;   // of the relay thread, about

using Protocol = asio::generic::stream_protocol;
using Socket = asio::basic_stream_socket<Protocol, asio::io_context::executor_type>;
using Acceptor = asio::basic_socket_acceptor<Protocol, asio::io_context::executor_type>;
using TlsSocket = asio::ssl::stream<Socket>;
using Error = boost::system::error_code;

auto Lasting(double seconds) { return std::chrono::milliseconds(int64_t(seconds * 1000)); }

struct AnyClient {
    virtual ~AnyClient() = default;
    virtual void End() = 0;
};

// Where clients come in.
struct Door {
    Acceptor acceptor;
    asio::steady_timer pause;
    // None on the local socket, whose clients talk without TLS and aren't counted.
    std::optional<asio::ssl::context> tls = {};
    std::string socketPath = {};
};
}  // namespace

struct Listener::State {
    Limits limits;
    size_t networkLines = 0;
    // Declared before the timers, sockets and clients, which are destroyed first and need it till
    // then. The 1 says that one thread runs it.
    asio::io_context io{1};
    std::map<std::string, std::shared_ptr<Household>> households = {};
    asio::steady_timer ticks{io};
    std::optional<asio::signal_set> signals = {};
    // A list, because the accept handlers keep references to its doors.
    std::list<Door> doors = {};
    std::unordered_set<std::shared_ptr<AnyClient>> clients = {};
    Server* server = nullptr;

    Door& Open(const Protocol::endpoint& endpoint);
    void Accept(Door& door);
    std::shared_ptr<const Origin> Admit(const Socket& socket);  // none: he is refused
    void Tick(const std::function<void()>& onTick);
};

namespace {
// One connection, from its handshakes to its end.
template <class Stream>
class Client final : public AnyClient,
                     public Connection,
                     public std::enable_shared_from_this<Client<Stream>> {
public:
    // The household is there already: Admit has put it in the map.
    template <class... Parts>
    explicit Client(Listener::State& listener, std::shared_ptr<const Origin> origin, Parts&&... parts)
        : _listener(listener),
          _origin(std::move(origin)),
          _household(_origin->household.empty() ? nullptr : listener.households.at(_origin->household)),
          _stream(std::forward<Parts>(parts)...),
          _deadline(listener.io) {}

    void Start() {
        // With nobody here the next tick may be 900 ms away. The cancelled wait still calls its
        // handler, which ticks and starts the 50 ms beat.
        if (_listener.clients.empty()) _listener.ticks.cancel();  // the next one comes at once
        _listener.clients.insert(this->shared_from_this());
        EndAfter(Lasting(_listener.limits.loginTime));
        InTurn(&Client::ShakeHands);
    }

    void Send(std::string message) override {
        if (_isClosing) return;
        // Exactly mostUnsent bytes in all still pass. One more ends the line by way of the timer,
        // since Send may be called by the peer, which End would destroy.
        if (_unsent + message.size() > _listener.limits.mostUnsent) {
            Guestbook::Note("Dropped a line that takes nothing from " + _origin->address);
            _isClosing = true;
            return EndAfter(0s);
        }
        _unsent += message.size();
        _waiting.push_back(std::move(message));
        // With more than one waiting, a write is under way and OnWritten takes the next.
        if (_waiting.size() == 1) Write();
    }

    size_t Unsent() const override { return _unsent; }

    std::shared_ptr<const Origin> From() const override { return _origin; }

    void SetReading(bool reading) override {
        _mayRead = reading;
        Read();
    }

    void Admit() override {
        // A new expiry cancels the wait set in EndAfter. A closing line keeps its deadline, so
        // that it can't stay.
        if (!_isClosing) _deadline.expires_at(asio::steady_timer::time_point::max());
    }

    void Close() override {
        // A second call changes nothing. What waits is still written, and OnWritten then says
        // goodbye; the deadline ends a line that isn't done within 2 s.
        if (std::exchange(_isClosing, true)) return;
        EndAfter(closingTime);
        if (_waiting.empty()) SayGoodbye();
    }

    // Never from within a call of the peer's.
    void End() override {
        // The set may hold the last reference, so this one keeps the client alive to the end of
        // the call.
        auto self = this->shared_from_this();
        // Set before anything is released: a Send from the peer's destructor is ignored, and the
        // handlers that closing the socket sets off return at once.
        _isClosing = _hasEnded = true;
        _peer.reset();
        _deadline.cancel();
        Error ignored;
        beast::get_lowest_layer(_stream).close(ignored);
        _origin.reset();
        _household.reset();  // which may still hold this line's next step
        _listener.clients.erase(self);
    }

private:
    Listener::State& _listener;
    std::shared_ptr<const Origin> _origin;
    std::shared_ptr<Household> _household;  // none on the local socket
    websocket::stream<Stream, false> _stream;
    asio::steady_timer _deadline;
    beast::flat_buffer _buffer;
    std::unique_ptr<beast::http::request_parser<beast::http::empty_body>> _request;
    Service* _service = nullptr;
    std::unique_ptr<Peer> _peer;
    std::deque<std::string> _waiting;  // the first one is being written
    size_t _unsent = 0;
    bool _mayRead = true, _isReading = false, _isClosing = false, _hasEnded = false;

    // Goes on with `step` when an operation has succeeded. Whatever fails ends this client, and no other.
    auto Then(void (Client::*step)()) {
        // Holding self keeps the client and its buffers alive until the operation is over. The
        // size has a default because some operations hand over an error alone.
        return [self = this->shared_from_this(), step](Error error, size_t = 0) {
            if (self->_hasEnded) return;
            if (error) return self->End();
            try {
                (self.get()->*step)();
            } catch (const std::exception& failure) {
                LogError("A connection failed: ", failure.what());
                self->End();
            }
        };
    }

    // The same at once, unless his household has used too much of this thread.
    void InTurn(void (Client::*step)()) {
        // A step that waits goes through Then, so it does nothing if the client has ended by its
        // turn.
        !_household || _household->MayGoOn() ? (this->*step)() : _household->Await(Then(step));
    }

    void EndAfter(std::chrono::milliseconds time) {
        _deadline.expires_after(time);
        _deadline.async_wait([self = this->shared_from_this()](Error error) {
            // A handler may already be queued without an error when the deadline is moved; the
            // expiry tells that it is out of date.
            if (!error && self->_deadline.expiry() <= std::chrono::steady_clock::now()) self->End();
        });
    }

    void ShakeHands() {
        if constexpr (std::is_same_v<Stream, TlsSocket>) {
            // Its real time isn't measured, so a flat 500 us is booked. At ten times that, each
            // moves _paidAt by 5 ms, and the credit of 500 ms covers about a hundred at once.
            _household->NoteUse(handshakeTime);
            _stream.next_layer().async_handshake(TlsSocket::server, Then(&Client::ReadRequest));
        } else {
            ReadRequest();
        }
    }

    void ReadRequest() {
        _request = std::make_unique<beast::http::request_parser<beast::http::empty_body>>();
        beast::http::async_read_header(_stream.next_layer(), _buffer, *_request, Then(&Client::Upgrade));
    }

    void Upgrade() {
        std::string_view path = _request->get().target();
        _service = path.starts_with('/') ? _listener.server->Find(path.substr(1)) : nullptr;
        if (!_service || _buffer.size() > 0)
            return End();  // no message may come before the handshake's answer
        // The deadline covers the handshake. Beast pings a quiet line after half the idle time, so
        // one that still answers doesn't run into the limit.
        _stream.set_option(
            websocket::stream_base::timeout{.handshake_timeout = websocket::stream_base::none(),
                                            .idle_timeout = Lasting(_listener.limits.silenceTime),
                                            .keep_alive_pings = true});
        _stream.read_message_max(wire::longestRequest);
        _stream.auto_fragment(false);
        _stream.async_accept(_request->get(), Then(&Client::Begin));
    }

    void Begin() {
        _request.reset();
        // Accept may already call Send: its write ends in a later handler, by when _peer is set.
        _peer = _service->Accept(*this);
        Read();
    }

    void Read() {
        // The exchange comes last, so the mark is set only when a read is really to come; Beast
        // allows one at a time.
        if (_mayRead && !_isClosing && !std::exchange(_isReading, true)) InTurn(&Client::ReadMessage);
    }

    void ReadMessage() { _stream.async_read(_buffer, Then(&Client::OnRead)); }

    void OnRead() {
        const auto start = Household::Clock::now();
        std::string message(static_cast<const char*>(_buffer.data().data()), _buffer.size());
        _buffer.clear();
        // Clearing keeps the memory, so what a long message took beyond 8192 bytes is given back
        // here.
        if (_buffer.capacity() > keptBuffer) _buffer.shrink_to_fit();
        if (!_isClosing) _peer->OnMessage(std::move(message));
        // 20 ms of work move the household's _paidAt by 200 ms.
        if (_household) _household->NoteUse(Household::Clock::now() - start);
        // Cleared after OnMessage, so a SetReading call in there can't start a second read.
        _isReading = false;
        Read();
    }

    // Adding at the end of a deque moves none of its texts, so the buffer stays valid while Send
    // is called.
    void Write() { _stream.async_write(asio::buffer(_waiting.front()), Then(&Client::OnWritten)); }

    void OnWritten() {
        _unsent -= _waiting.front().size();
        _waiting.pop_front();
        if (!_waiting.empty())
            Write();
        else if (_isClosing)
            SayGoodbye();
        _peer->OnSent();
    }

    // Waits for the other side's close frame, for as long as the deadline allows.
    void SayGoodbye() { _stream.async_close(websocket::close_code::normal, Then(&Client::End)); }
};
}  // namespace

Door& Listener::State::Open(const Protocol::endpoint& endpoint) {
    Acceptor acceptor(io.get_executor(), endpoint, true);
    return doors.emplace_back(Door{std::move(acceptor), asio::steady_timer(io)});
}

void Listener::State::Accept(Door& door) {
    door.acceptor.async_accept(io.get_executor(), [this, &door](Error error, Socket socket) {
        if (!door.acceptor.is_open()) return;
        if (error) {
            LogWarning("Can't take a connection: ", error.message());
            door.pause.expires_after(acceptPause);
            return door.pause.async_wait([this, &door](Error) { Accept(door); });
        }
        // The next accept is started first, so an exception further on costs only this connection.
        Accept(door);
        if (!door.tls)
            return std::make_shared<Client<Socket>>(*this, std::make_shared<Origin>(), std::move(socket))
                ->Start();
        auto origin = Admit(socket);
        if (!origin) return;
        socket.set_option(asio::ip::tcp::no_delay(true), error);
        std::make_shared<Client<TlsSocket>>(*this, origin, std::move(socket), *door.tls)->Start();
    });
}

std::shared_ptr<const Origin> Listener::State::Admit(const Socket& socket) {
    Error error;
    Protocol::endpoint remote = socket.remote_endpoint(error);
    if (error) return nullptr;  // he has gone again
    asio::ip::tcp::endpoint endpoint;
    // The generic protocol gives raw address bytes; a TCP endpoint makes sense of them.
    std::memcpy(endpoint.data(), remote.data(), remote.size());
    Origin origin = Origin::Of(endpoint.address().to_string());

    // Before the map grows, it loses the households with no line and no time owed.
    if (!households.contains(origin.household))
        std::erase_if(households, [](const auto& entry) { return entry.second->IsSquare(); });
    std::shared_ptr<Household>& own = households[origin.household];
    if (!own) own = std::make_shared<Household>(io);
    bool hasEnough = own->lines >= limits.linesPerHousehold;
    if (hasEnough || networkLines >= limits.networkLines) {
        Guestbook::Note(Concat("Refused a line from ", origin.address,
                               hasEnough ? ", which has enough" : ": there are too many in all"));
        return nullptr;
    }
    ++own->lines;
    ++networkLines;
    // The count goes with the Origin: its deleter takes the line off when the last holder lets go,
    // and its copy of own keeps the household until then.
    return {new Origin(std::move(origin)), [this, own](const Origin* gone) {
                --own->lines;
                --networkLines;
                delete gone;
            }};
}

void Listener::State::Tick(const std::function<void()>& onTick) {
    ticks.expires_after(clients.empty() ? emptyTickTime : tickTime);
    ticks.async_wait([this, &onTick](Error) {
        // The next tick is set first, so an exception from this one doesn't stop the clock. The
        // error is ignored, for Start cancels the wait to have a tick at once.
        Tick(onTick);
        server->Tick();
        if (onTick) onTick();
    });
}

Listener::Listener(Limits limits) : _state(new State{limits}) {}

Listener::~Listener() { Stop(); }

void Listener::ListenLocally(const std::string& socketPath) {
    // A socket file left by a killed server would make the bind fail.
    unlink(socketPath.c_str());
    _state->Open(asio::local::stream_protocol::endpoint(socketPath)).socketPath = socketPath;
    chmod(socketPath.c_str(), 0600);
}

uint16_t Listener::ListenWithTls(const std::string& host, uint16_t port, const Certificate& certificate) {
    asio::ssl::context tls(asio::ssl::context::tls_server);
    SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
    tls.use_certificate_chain_file(certificate.file);
    tls.use_private_key_file(certificate.keyFile, asio::ssl::context::pem);
    if (!SSL_CTX_check_private_key(tls.native_handle()))
        throw std::runtime_error("The key is not the certificate's");

    asio::ip::tcp::resolver resolver(_state->io);
    asio::ip::tcp::endpoint endpoint = *resolver.resolve(host, std::to_string(port)).begin();
    Door& door = _state->Open(endpoint);
    // No door accepts before Run, so this is set in time.
    door.tls = std::move(tls);
    // Port 0 lets the system choose; the caller learns which.
    std::memcpy(endpoint.data(), door.acceptor.local_endpoint().data(), endpoint.size());
    return endpoint.port();
}

void Listener::StopOnSignals() {
    asio::signal_set& signals = _state->signals.emplace(_state->io, SIGINT, SIGTERM);
    struct sigaction hangUp {};
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler != SIG_IGN) signals.add(SIGHUP);  // nohup lets it outlive its terminal
    signals.async_wait([this](Error, int) { Stop(); });
}

void Listener::Run(Server& server, std::function<void()> onTick) {
    _state->server = &server;
    for (Door& door : _state->doors) _state->Accept(door);
    _state->Tick(onTick);
    // An exception from a handler leaves run but doesn't stop io, so it is called again. After
    // Stop the clients are ended below, while server is still there; each End takes its client out
    // of the set.
    while (!_state->io.stopped()) {
        try {
            _state->io.run();
        } catch (const std::exception& error) {
            LogError("The relay thread goes on after: ", error.what());
        }
    }
    while (!_state->clients.empty()) (*_state->clients.begin())->End();
}

void Listener::Stop() {
    for (Door& door : _state->doors) {
        // A second Stop, as from the destructor, finds the acceptor closed and leaves alone a file
        // that another server may have made there since.
        if (door.acceptor.is_open() && !door.socketPath.empty()) unlink(door.socketPath.c_str());
        Error ignored;
        door.acceptor.close(ignored);
    }
    _state->io.stop();
}

// Other threads may call it; the work runs on the thread in Run, and not once io has stopped.
void Listener::Post(std::function<void()> work) { asio::post(_state->io, std::move(work)); }

size_t Listener::ConnectionCount() const { return _state->clients.size(); }
