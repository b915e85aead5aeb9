#pragma once
#include <openssl/ssl.h>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include "base/json.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"

// Where a bare line goes: to a Unix socket, or with TLS to a port of this machine, which has all addresses of
// 127.0.0.0/8 to come from.
struct Door {
    std::string socketPath = {};
    uint16_t tlsPort = 0;
    std::string from = "127.0.0.1";
};

// A WebSocket line without threads or manners, for benchmarks that measure the server alone, and for trials
// that attack it. Everything blocks, and throws when the line is closed.
class BareLine {
public:
    BareLine(const Door& door, std::string_view service);  // doesn't wait for the handshake's answer
    BareLine(BareLine&& other) noexcept;
    ~BareLine();

    void AwaitHandshake();
    void Write(std::string_view bytes);
    void Say(std::string_view message);  // below 64 KiB
    void Read();                         // some bytes, of any number of messages
    std::optional<std::string> Take();   // a message that was read
    std::string Hear();

    template <class Call>
    void Send(const Call& call) {
        Say(wire::WriteRequest(RandomHex(16), Call::name, ToJson(call)));
    }
    template <class Call>
    typename Call::Response Answer() {
        std::string text = Hear();
        auto answer = wire::ReadFromServer(text);
        typename Call::Response response;
        if (!answer || !answer->result.value || !FromJson(*answer->result.value, response))
            throw std::runtime_error(text);
        return response;
    }
    template <class Call>
    typename Call::Response Ask(const Call& call) {
        Send(call);
        return Answer<Call>();
    }

    int Socket() const { return _socket; }

private:
    int _socket;
    std::unique_ptr<SSL, void (*)(SSL*)> _tls{nullptr, SSL_free};  // none on a Unix socket
    std::string _arrived;
};

int Connect(const Door& door);  // a socket, before anything is said
