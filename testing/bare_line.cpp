/*
 * Speaks just enough of a WebSocket client to load or try a server, on blocking sockets. The
 * constructor connects, does the TLS handshake if there is a port, and sends the upgrade request;
 * AwaitHandshake must then strip the HTTP answer before Take can read frames. Read appends raw
 * bytes to _arrived, and Take cuts whole frames from its front, so messages may arrive split or
 * several at once.
 */
#include "testing/bare_line.h"
#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <utility>
#include "base/text.h"
#include "testing/masked_frame.h"

namespace {
void Check(bool succeeds) {
    if (!succeeds) throw std::runtime_error("The line is closed");
}

template <class Address>
const sockaddr* Plain(const Address& address) {
    return reinterpret_cast<const sockaddr*>(&address);
}

SSL_CTX* Context() {
    static SSL_CTX* context = SSL_CTX_new(TLS_client_method());
    return context;
}
}  // namespace

int Connect(const Door& door) {
    // A call that blocks for 30 seconds fails, and Check then throws as for a closed line.
    const timeval patience{30, 0};
    int line = socket(door.tlsPort ? AF_INET : AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    for (int direction : {SO_RCVTIMEO, SO_SNDTIMEO})
        setsockopt(line, SOL_SOCKET, direction, &patience, sizeof patience);
    bool isConnected = false;
    if (door.tlsPort) {
        const int on = 1;
        setsockopt(line, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        // Leaves the choice of the local port to connect, so that bind alone doesn't use one up
        // when many lines come from one address.
        setsockopt(line, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &on, sizeof on);
        sockaddr_in from{AF_INET, 0, {inet_addr(door.from.c_str())}, {}},
            to{AF_INET, htons(door.tlsPort), {htonl(INADDR_LOOPBACK)}, {}};
        isConnected = !bind(line, Plain(from), sizeof from) && !connect(line, Plain(to), sizeof to);
    } else {
        sockaddr_un to{AF_UNIX, {}};
        // One byte less than there is room for: the zero behind it ends the path.
        door.socketPath.copy(to.sun_path, sizeof to.sun_path - 1);
        isConnected = !connect(line, Plain(to), sizeof to);
    }
    if (isConnected) return line;
    close(line);
    throw std::runtime_error("Nobody opens");
}

BareLine::BareLine(const Door& door, std::string_view service) : _socket(Connect(door)) {
    try {
        if (door.tlsPort) {
            _tls.reset(SSL_new(Context()));
            SSL_set_fd(_tls.get(), _socket);
            Check(SSL_connect(_tls.get()) == 1);
        }
        Write(Concat("GET /", service,
                     " HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                     "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Version: 13\r\n\r\n"));
    } catch (...) {
        // The destructor doesn't run when a constructor throws, and SSL_set_fd leaves the socket
        // to its caller.
        close(_socket);
        throw;
    }
}

// The -1 keeps the destructor of the emptied line from closing the socket that has moved.
BareLine::BareLine(BareLine&& other) noexcept
    : _socket(std::exchange(other._socket, -1)),
      _tls(std::move(other._tls)),
      _arrived(std::move(other._arrived)) {}

BareLine::~BareLine() {
    if (_socket >= 0) close(_socket);
}

void BareLine::AwaitHandshake() {
    while (_arrived.find("\r\n\r\n") == _arrived.npos) Read();
    // What follows the blank line stays, for the first frames may have come along with it.
    _arrived.erase(0, _arrived.find("\r\n\r\n") + 4);
}

void BareLine::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        // Either call may take a part only, so the loop goes on with the rest. MSG_NOSIGNAL turns
        // a broken line into an error instead of a signal that ends the process.
        ssize_t written = _tls ? SSL_write(_tls.get(), bytes.data(), int(bytes.size()))
                               : send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        Check(written > 0);
        bytes.remove_prefix(size_t(written));
    }
}

void BareLine::Say(std::string_view message) { Write(MaskedFrame(message)); }

void BareLine::Read() {
    static thread_local char bytes[64 << 10];
    ssize_t count = _tls ? SSL_read(_tls.get(), bytes, sizeof bytes) : read(_socket, bytes, sizeof bytes);
    Check(count > 0);
    _arrived.append(bytes, size_t(count));
}

std::optional<std::string> BareLine::Take() {
    const auto byte = [this](size_t at) { return size_t(uint8_t(_arrived[at])); };
    while (_arrived.size() >= 2) {
        // The server's frames are unmasked, so the second byte is the length itself, or 126 or 127
        // when 2 or 8 bytes of length follow, highest first. With 126, 1, 44 the head is 4 bytes
        // and the length 1 << 8 | 44 = 300. Nothing is removed until all 304 bytes are here.
        size_t length = byte(1), head = length == 127 ? 10 : length == 126 ? 4 : 2;
        if (_arrived.size() < head) break;
        if (head > 2) length = 0;
        for (size_t i = 2; i < head; ++i) length = length << 8 | byte(i);
        if (_arrived.size() < head + length) break;
        const bool isText = (_arrived[0] & 15) == 1;  // else a ping, or a goodbye
        std::string text = _arrived.substr(head, length);
        _arrived.erase(0, head + length);
        if (isText) return text;
    }
    return {};
}

std::string BareLine::Hear() {
    // Looks at what has arrived before it reads, or it could block with a message already in hand.
    for (;; Read())
        if (auto text = Take()) return std::move(*text);
}
