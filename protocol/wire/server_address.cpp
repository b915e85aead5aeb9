/*
 * Turns the text of an address into host, port and fingerprint, and back. Parse works from the
 * end: it cuts off the fingerprint, reads the port, and tests what remains as the host. Text puts
 * back the brackets that Parse took off.
 */
#include "protocol/wire/server_address.h"
#include <algorithm>
#include <charconv>
#include <stdexcept>
#include "base/text.h"

namespace {
constexpr size_t fingerprintDigits = 64;

bool ConsistsOf(std::string_view text, std::string_view characters) {
    return !text.empty() && text.find_first_not_of(characters) == text.npos;
}
}  // namespace

ServerAddress ServerAddress::Parse(std::string_view given) {
    auto refuse = [&](const char* why) {
        return std::invalid_argument(Concat("The address ", given, " ", why));
    };
    std::string text(given);
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });

    ServerAddress address;
    if (size_t slash = text.find('/'); slash != text.npos) {
        address.fingerprint = text.substr(slash + 1);
        text.resize(slash);
        if (address.fingerprint.size() != fingerprintDigits ||
            !ConsistsOf(address.fingerprint, "0123456789abcdef"))
            throw refuse("needs a fingerprint of 64 hexadecimal digits behind its slash");
    }

    // The last colon, because an IPv6 host has colons of its own.
    size_t colon = text.rfind(':');
    const char* end = text.data() + text.size();
    // Without a colon the range is empty and from_chars fails, as it does above 65535; below,
    // colon is therefore valid.
    auto port = std::from_chars(colon == text.npos ? end : text.data() + colon + 1, end, address.port);
    if (port.ec != std::errc() || port.ptr != end) throw refuse("needs a port: HOST:PORT");

    // "[::1]:80" has its colon at 5, so substr(1, 3) gives "::1".
    bool isIpV6 = text.starts_with('[') && text[colon - 1] == ']';
    address.host = isIpV6 ? text.substr(1, colon - 2) : text.substr(0, colon);
    if (!ConsistsOf(address.host, isIpV6 ? "0123456789abcdef:." : "abcdefghijklmnopqrstuvwxyz0123456789.-_"))
        throw refuse("needs a host: HOST:PORT");
    return address;
}

std::string ServerAddress::Text() const {
    bool isIpV6 = host.find(':') != host.npos;
    return Concat(isIpV6 ? "[" + host + "]" : host, ":", port, fingerprint.empty() ? "" : "/", fingerprint);
}
