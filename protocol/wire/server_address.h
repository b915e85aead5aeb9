#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// A server on the network, as players pass it on: HOST:PORT/FINGERPRINT, or [IPv6]:PORT/FINGERPRINT.
struct ServerAddress {
    std::string host;
    uint16_t port = 0;
    std::string fingerprint = {};  // SHA-256 of its certificate, in hexadecimal; none: an authority vouches

    static ServerAddress Parse(std::string_view text);  // throws std::invalid_argument
    std::string Text() const;
};
