/*
 * Runs websocket connections, through TLS or over a local socket, on one network thread, so that
 * the game's main thread never waits for them. A SocketLine posts Connect, Send and Close to its
 * far end, which tries the addresses in turn, makes the TLS handshake where there is one, upgrades
 * to a websocket, and then reads and writes side by side. Messages, state and failure come back
 * through the Mailbox under its lock; the far end's other fields belong to the network's thread
 * and need no lock. Failures, time-outs and finished goodbyes all lead to End, which acts once and
 * keeps the first reason.
 */
#include "backend/line/network.h"
#include <boost/asio/generic/stream_protocol.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/local/stream_protocol.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>  // Asio forgets it
#include "backend/line/server_route.h"
#include "base/codec/digest.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/server_address.h"
#include "protocol/wire/server_folder.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using namespace std::chrono_literals;

namespace {
// One limit for everything up to the open websocket: resolving, all addresses, TLS and the
// upgrade.
constexpr auto connectingTime = 10s;
constexpr auto addressTime = 3s;   // for one of a host's addresses, while there are more to try
constexpr auto closingTime = 2s;   // for the last messages to leave
constexpr auto silenceTime = 30s;  // the server is pinged after half of it
constexpr size_t mostUnsent = 4 << 20, mostUnread = 32 << 20;  // bytes

using Protocol = asio::generic::stream_protocol;
using Socket = asio::basic_stream_socket<Protocol, asio::io_context::executor_type>;
using TlsSocket = asio::ssl::stream<Socket>;
using Error = boost::system::error_code;

// What the network's thread leaves for the main thread.
struct Mailbox {
    // Held for each access to the fields below once the line works, since both threads use them.
    std::mutex lock;
    Line::State state = Line::State::Connecting;
    std::string failure;
    bool isWrongServer = false;
    std::deque<std::string> unread;
    size_t unreadBytes = 0;
};

// The side of a line that lives on the network's thread.
struct FarEnd {
    Mailbox mailbox;

    virtual ~FarEnd() = default;
    virtual void Send(std::string message) = 0;
    virtual void Close() = 0;
};

// Gives the SHA-256 in hex, or an empty string without a certificate or when the digest fails. The
// empty one can't pass as a match, since DemandProof compares only with a fingerprint that isn't
// empty.
std::string FingerprintOf(X509* certificate) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!certificate || !X509_digest(certificate, EVP_sha256(), digest, &size)) return {};
    return ToHex({reinterpret_cast<const char*>(digest), size});
}

// Each pending operation and timer wait holds a shared pointer to its end, so the end outlives its
// line until the last handler has run. It must therefore be made with make_shared, and Connect
// can't be called from the constructor.
template <class Stream>
class WebSocketEnd final : public FarEnd, public std::enable_shared_from_this<WebSocketEnd<Stream>> {
public:
    // The pack is empty for a plain socket and holds the TLS context for a TlsSocket. The service
    // "backend" gives the path "/backend".
    template <class... Tls>
    WebSocketEnd(asio::io_context& io, const std::string& service, Tls&... tls)
        : _stream(io.get_executor(), tls...),
          _resolver(io),
          _deadline(io),
          _addressDeadline(io),
          _path("/" + service) {}

    void Connect(std::shared_ptr<const ServerFolder> folder) {
        _folder = std::move(folder);
        EndAfter(connectingTime);
        _endpoints.push_back(asio::local::stream_protocol::endpoint(_folder->SocketPath()));
        TryNextAddress();
    }

    void Connect(const ServerAddress& address) {
        EndAfter(connectingTime);
        // Built anew from host and port, to leave the fingerprint out of the Host header.
        _host = ServerAddress{address.host, address.port}.Text();
        // Must come before the handshake, which reads these settings.
        DemandProof(address);
        auto onResolved = [self = this->shared_from_this()](Error error, const auto& found) {
            if (error || self->_hasEnded) return self->End(error.message());
            for (const auto& entry : found) self->_endpoints.push_back(entry.endpoint());
            self->TryNextAddress();
        };
        _resolver.async_resolve(address.host, std::to_string(address.port), onResolved);
    }

    void Send(std::string message) override {
        if (_hasEnded) return;
        // The sum covers the message being written too. One that would pass the limit ends the
        // line and isn't queued.
        if ((_unsent += message.size()) > mostUnsent) return End("the server takes nothing");
        _waiting.push_back(std::move(message));
        // A websocket stream takes one write at a time. A size of 1 means that none is under way;
        // with 2 or more, OnWritten goes on to the next.
        if (_isOpen && _waiting.size() == 1) WriteNext();
    }

    void Close() override {
        if (_hasEnded) return;
        _isClosing = true;
        EndAfter(closingTime);
        // With messages still waiting, nothing is started here: OnWritten, or OnOpen if the line
        // is still connecting, sends them first, and WriteNext says goodbye once the queue is
        // empty. All of that must fit into closingTime.
        if (_waiting.empty()) _isOpen ? WriteNext() : End("closed");
    }

private:
    static constexpr bool hasTls = std::is_same_v<Stream, TlsSocket>;

    // The false leaves out support for compressed messages.
    websocket::stream<Stream, false> _stream;
    asio::ip::tcp::resolver _resolver;
    asio::steady_timer _deadline, _addressDeadline;
    std::shared_ptr<const ServerFolder> _folder;  // keeps the path of its socket good
    std::deque<Protocol::endpoint> _endpoints;
    std::string _host = "localhost", _path;
    beast::flat_buffer _buffer;
    std::deque<std::string> _waiting;  // once open, the first one is being written
    size_t _unsent = 0;
    bool _isOpen = false, _isClosing = false, _hasEnded = false;

    Socket& Plain() { return beast::get_lowest_layer(_stream); }

    // Wraps a step as the handler of an asynchronous operation: the step runs only after a success
    // and while the line hasn't ended. Otherwise it goes to End, which does nothing the second
    // time.
    auto Then(void (WebSocketEnd::*step)()) {
        return [self = this->shared_from_this(), step](Error error, size_t = 0) {
            if (error || self->_hasEnded) return self->End(error.message());
            (self.get()->*step)();
        };
    }

    void DemandProof(const ServerAddress& address) {
        TlsSocket& tls = _stream.next_layer();
        Error isName;
        asio::ip::make_address(address.host, isName);
        // The name sent in the handshake (SNI) may not be an IP address, so it is set only if the
        // host doesn't parse as one.
        if (isName) SSL_set_tlsext_host_name(tls.native_handle(), address.host.c_str());
        tls.set_verify_mode(asio::ssl::verify_peer);
        if (address.fingerprint.empty())
            return tls.set_verify_callback(asio::ssl::host_name_verification(address.host));
        // The result of the usual chain check is ignored, so a self-signed certificate will do if
        // its fingerprint is right. The callback may run for several certificates of a chain, but
        // get0_cert gives the server's own each time.
        tls.set_verify_callback([wanted = address.fingerprint](bool, asio::ssl::verify_context& chain) {
            return FingerprintOf(X509_STORE_CTX_get0_cert(chain.native_handle())) == wanted;
        });
    }

    static bool IsRefusedProof(Error error) {
        return error.category() == asio::error::get_ssl_category() &&
               ERR_GET_REASON(unsigned(error.value())) == SSL_R_CERTIFICATE_VERIFY_FAILED;
    }

    void NoteWrongServer() {
        std::lock_guard lock(mailbox.lock);
        mailbox.isWrongServer = true;
    }

    // Takes one address off the list and tries it; a failure comes back here while others are
    // left. With three silent addresses that resolve at once, the first two get 3 s each and the
    // last one the 4 s that remain of connectingTime.
    void TryNextAddress() {
        if (_endpoints.empty()) return End("the host has no address");
        Error ignored;
        // async_connect opens a closed socket for the protocol of its endpoint, so the next
        // address may be IPv6 after IPv4.
        Plain().close(ignored);
        Plain().async_connect(_endpoints.front(), [self = this->shared_from_this()](Error error) {
            // Keeps a wait that is already due from cancelling what follows this attempt: After's
            // handler checks the expiry again.
            self->_addressDeadline.expires_at(asio::steady_timer::time_point::max());
            if (error && !self->_hasEnded && !self->_endpoints.empty()) return self->TryNextAddress();
            self->Then (&WebSocketEnd::OnConnected)(error);
        });
        _endpoints.pop_front();
        if (!_endpoints.empty()) After(_addressDeadline, addressTime, &WebSocketEnd::GiveUpAddress);
    }

    // The cancelled connect reports an error to its handler, and that moves on to the next
    // address.
    void GiveUpAddress() {
        Error ignored;
        Plain().cancel(ignored);
    }

    void OnConnected() {
        if constexpr (hasTls) {
            Error ignored;
            Plain().set_option(asio::ip::tcp::no_delay(true), ignored);
            auto next = Then(&WebSocketEnd::Upgrade);
            _stream.next_layer().async_handshake(TlsSocket::client, [this, next](Error error) mutable {
                // Noted before End sets Closed, so that whoever sees the line closed can already
                // see why.
                if (IsRefusedProof(error)) NoteWrongServer();
                next(error);
            });
        } else {
            Upgrade();
        }
    }

    void Upgrade() {
        // The handshake needs no limit here, as _deadline covers it. The last value turns on the
        // pings for a silent connection.
        _stream.set_option(
            websocket::stream_base::timeout{websocket::stream_base::none(), silenceTime, true});
        _stream.read_message_max(wire::longestAnswer);
        _stream.async_handshake(_host, _path, Then(&WebSocketEnd::OnOpen));
    }

    void OnOpen() {
        _isOpen = true;
        // A Close that came while connecting has set the deadline to closingTime, and that one
        // must stay.
        if (!_isClosing) _deadline.expires_at(asio::steady_timer::time_point::max());
        {
            std::lock_guard lock(mailbox.lock);
            mailbox.state = Line::State::Open;
        }
        Read();
        WriteNext();
    }

    void Read() { _stream.async_read(_buffer, Then(&WebSocketEnd::OnRead)); }

    void OnRead() {
        std::string message(static_cast<const char*>(_buffer.data().data()), _buffer.size());
        _buffer.clear();
        std::unique_lock lock(mailbox.lock);
        // The size of the string object is counted too, so that even a flood of empty messages
        // reaches the limit. Receive subtracts the same sum.
        bool isFull = (mailbox.unreadBytes += message.size() + sizeof message) > mostUnread;
        mailbox.unread.push_back(std::move(message));
        // End takes this lock too, and a std::mutex can't be locked twice by one thread.
        lock.unlock();
        isFull ? End("the server sends too much") : Read();
    }

    // The server answers the goodbye only when it has read all before it.
    void WriteNext() {
        if (!_waiting.empty())
            _stream.async_write(asio::buffer(_waiting.front()), Then(&WebSocketEnd::OnWritten));
        else if (_isClosing)
            _stream.async_close(websocket::close_code::normal, Then(&WebSocketEnd::OnClosed));
    }

    void OnWritten() {
        _unsent -= _waiting.front().size();
        // Only now may the message go, as the write used its memory. Adding to the end of a deque
        // leaves its first element in place.
        _waiting.pop_front();
        WriteNext();
    }

    void OnClosed() { End("closed"); }
    void OnTimeOut() { End("timed out"); }
    void EndAfter(std::chrono::seconds time) { After(_deadline, time, &WebSocketEnd::OnTimeOut); }

    // Setting a new expiry cancels the earlier wait, but a handler that is already queued still
    // comes without an error. The look at the expiry stops it if the timer has been moved on.
    void After(asio::steady_timer& timer, std::chrono::seconds time, void (WebSocketEnd::*step)()) {
        timer.expires_after(time);
        timer.async_wait([self = this->shared_from_this(), &timer, step](Error error) {
            if (!error && timer.expiry() <= std::chrono::steady_clock::now()) (self.get()->*step)();
        });
    }

    void End(std::string why) {
        if (std::exchange(_hasEnded, true)) return;
        _resolver.cancel();
        _deadline.cancel();
        _addressDeadline.cancel();
        Error ignored;
        // Closing makes the pending operations finish with an error. Their handlers then let go of
        // the end, which frees it.
        Plain().close(ignored);
        std::lock_guard lock(mailbox.lock);
        mailbox.state = Line::State::Closed;
        mailbox.failure = std::move(why);
    }
};
}  // namespace

struct Network::Thread {
    std::optional<asio::ssl::context> tls;
    asio::io_context io{1};
    // Keeps run() from returning while there is no line.
    asio::executor_work_guard<asio::io_context::executor_type> stays{io.get_executor()};
    // Must stay the last member: the thread uses io as soon as it starts.
    std::thread thread{[this] { io.run(); }};

    ~Thread() {
        // Now run() returns when the last operation is done. The handlers hold their ends but not
        // this Thread, so the join never happens on the network's own thread.
        stays.reset();
        thread.join();  // every line is closing, and has a time limit for that
    }
};

namespace {
class SocketLine : public Line {
public:
    // Place is a ServerFolder pointer or a ServerAddress and picks the matching Connect. It is
    // copied into the handler, so the caller's own may go. One thread runs what is posted, so
    // Connect comes before any Send, and Close last.
    template <class End, class Place>
    SocketLine(std::shared_ptr<Network::Thread> thread, std::shared_ptr<End> end, Place place)
        : _thread(std::move(thread)), _end(end) {
        asio::post(_thread->io, [end, place] { end->Connect(place); });
    }
    ~SocketLine() override {
        asio::post(_thread->io, [end = std::move(_end)] { end->Close(); });
    }

    void Send(std::string message) override {
        asio::post(_thread->io,
                   [end = _end, message = std::move(message)]() mutable { end->Send(std::move(message)); });
    }

    std::optional<std::string> Receive() override {
        Mailbox& mailbox = _end->mailbox;
        std::lock_guard lock(mailbox.lock);
        if (mailbox.unread.empty()) return {};
        std::string message = std::move(mailbox.unread.front());
        mailbox.unread.pop_front();
        mailbox.unreadBytes -= message.size() + sizeof message;
        return message;
    }

    State GetState() const override {
        std::lock_guard lock(_end->mailbox.lock);
        return _end->mailbox.state;
    }

    std::string Failure() const override {
        std::lock_guard lock(_end->mailbox.lock);
        return _end->mailbox.failure;
    }

    bool IsWrongServer() const override {
        std::lock_guard lock(_end->mailbox.lock);
        return _end->mailbox.isWrongServer;
    }

private:
    std::shared_ptr<Network::Thread> _thread;
    std::shared_ptr<FarEnd> _end;
};
}  // namespace

Network::Network() : _thread(std::make_shared<Thread>()) {}

std::unique_ptr<Line> Network::OpenLocal(std::shared_ptr<const ServerFolder> folder,
                                         const std::string& service) {
    auto end = std::make_shared<WebSocketEnd<Socket>>(_thread->io, service);
    return std::make_unique<SocketLine>(_thread, end, folder);
}

std::unique_ptr<Line> Network::OpenRemote(const ServerAddress& address, const std::string& service) {
    auto& tls = _thread->tls;
    // Made for the first line and shared by the later ones. RemoteRoute gives its Network the same
    // address each time, so the choice by fingerprint fits them all.
    if (!tls) {
        tls.emplace(asio::ssl::context::tls_client);
        SSL_CTX_set_min_proto_version(tls->native_handle(), TLS1_2_VERSION);
        if (address.fingerprint.empty()) tls->set_default_verify_paths();
    }
    auto end = std::make_shared<WebSocketEnd<TlsSocket>>(_thread->io, service, *tls);
    return std::make_unique<SocketLine>(_thread, end, address);
}
