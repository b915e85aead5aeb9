#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

namespace CurrencyCode {
inline constexpr const char* Coins = "SC";
inline constexpr const char* Bucks = "HC";
inline constexpr const char* Lives = "LC";
inline constexpr const char* NotForSale = "NA";
}  // namespace CurrencyCode

// Balances, counts and statistics stop at the ends of 32 bits, in the game as on the server.
constexpr int AddClamped(int64_t value, int64_t change) {
    using Limits = std::numeric_limits<int>;
    return int(std::clamp<int64_t>(value + change, Limits::min(), Limits::max()));
}
