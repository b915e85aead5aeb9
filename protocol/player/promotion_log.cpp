/*
 * Turns the texts of a promotion log into dates, with the start of 1970 for whatever is missing or
 * out of range.
 */
#include "protocol/player/promotion_log.h"
#include "base/parse_number.h"

namespace {
constexpr int64_t endOfDates = 253'402'300'800'000;  // Unix milliseconds of the year 10000

DateTime DateOf(const std::optional<std::string>& text) {
    auto milliseconds = text ? ParseNumber<int64_t>(*text) : std::nullopt;
    // The upper bound also keeps the multiplication below within 64 bits.
    if (!milliseconds || *milliseconds < 0 || *milliseconds >= endOfDates) return DateTime::UnixEpoch();
    // TimeSpan counts in steps of 100 nanoseconds, 10,000 to the millisecond.
    return DateTime::UnixEpoch() + TimeSpan{*milliseconds * 10'000};
}
}  // namespace

DateTime PromotionLog::LastStartedAtUTC() const { return DateOf(LastStartedAt); }
DateTime PromotionLog::LastBoughtAtUTC() const { return DateOf(LastBoughtAt); }
