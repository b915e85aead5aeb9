#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>

// A random number of 122 bits that nobody has had before, from the system's secure source. Ids, keys and
// tokens are made of it, never of Random.
class Guid {
public:
    Guid() = default;  // all zeros
    static Guid New();

    int32_t Hash() const;
    const std::array<uint8_t, 16>& Bytes() const { return _bytes; }
    bool operator==(const Guid&) const = default;

    // From here on the same seed gives the same ones. Only for tests: they can then be guessed.
    static void SeedForTests(uint64_t seed);

private:
    std::array<uint8_t, 16> _bytes{};
};

std::string ToText(const Guid& guid);  // 8-4-4-4-12 digits: 3f2504e0-4f89-41d3-9a0c-0305e82c3301

// Keys and salts: as many bytes as wanted from the same source.
void FillSecurely(std::span<uint8_t> bytes);
