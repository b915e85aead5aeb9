/*
 * Makes random ids and fills buffers for keys, both through FillSecurely, which asks the system,
 * or a seeded generator once SeedForTests has been called.
 */
#include "base/guid.h"
#include <unistd.h>
#include <algorithm>
#include <cstring>
#include <optional>
#include <system_error>
#include "base/random.h"

namespace {
// Shared by the whole program; once filled, nothing here empties it again.
std::optional<Random> testSource;
}

void FillSecurely(std::span<uint8_t> bytes) {
    if (testSource) {
        for (uint8_t& byte : bytes) byte = uint8_t(testSource->Next(256));
        return;
    }
    // getentropy refuses more than 256 bytes in one call, so longer spans are filled in parts.
    constexpr size_t longestRead = 256;
    while (!bytes.empty()) {
        auto part = bytes.first(std::min(bytes.size(), longestRead));
        if (getentropy(part.data(), part.size()) != 0)
            throw std::system_error(errno, std::generic_category(), "The system gives no random numbers");
        bytes = bytes.subspan(part.size());
    }
}

Guid Guid::New() {
    Guid guid;
    FillSecurely(guid._bytes);
    guid._bytes[6] = uint8_t((guid._bytes[6] & 0x0f) | 0x40);  // RFC 4122: version 4, random
    // The top two bits become 10, the variant of the RFC, so the fourth group of the text starts
    // with 8, 9, a or b.
    guid._bytes[8] = uint8_t((guid._bytes[8] & 0x3f) | 0x80);
    return guid;
}

// Folds the upper half of the seed into the lower, so that it counts too.
void Guid::SeedForTests(uint64_t seed) { testSource.emplace(int32_t(seed ^ (seed >> 32))); }

int32_t Guid::Hash() const {
    uint32_t parts[4];
    std::memcpy(parts, _bytes.data(), sizeof parts);
    return int32_t(parts[0] ^ parts[1] ^ parts[2] ^ parts[3]);
}

std::string ToText(const Guid& guid) {
    std::string text;
    for (size_t i = 0; i < 16; ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += "0123456789abcdef"[guid.Bytes()[i] >> 4];
        text += "0123456789abcdef"[guid.Bytes()[i] & 15];
    }
    return text;
}
