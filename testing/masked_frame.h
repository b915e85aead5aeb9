#pragma once
#include <string>
#include <string_view>
#include "base/text.h"

// A WebSocket text frame as a client sends it, for those that write to a socket themselves. It is cut at 64
// KiB.
inline std::string MaskedFrame(std::string_view text) {
    text = text.substr(0, 0xffff);
    std::string head = text.size() < 126
                           ? std::string{'\x81', char(0x80 | text.size())}
                           : std::string{'\x81', '\xfe', char(text.size() >> 8), char(text.size())};
    return Concat(head, std::string(4, 0), text);  // masked with zeros
}
