/*
 * Converts between DateTime and Unix time and writes time spans as short countdowns. Unix times
 * become UTC dates. On the way back ToUnixTime counts from the ticks as they stand, while
 * ToTimestamp goes through ToUtc, so for a local date the two differ by the zone's offset.
 */
#include "base/date_conversions.h"
#include <cmath>
#include <stdexcept>
#include "base/parse_number.h"
#include "base/string_extensions.h"

DateTime DataConverters::FromUnixTime(int64_t milliseconds) {
    return DateTime::UnixEpoch().AddMilliseconds(double(milliseconds));
}

DateTime DataConverters::FromUnixTime(std::string_view text) {
    if (auto milliseconds = ParseWrittenNumber<int64_t>(text)) return FromUnixTime(*milliseconds);
    throw std::invalid_argument(Concat("no Unix time: ", text));
}

DateTime DataConverters::FromUnixTimeMinutes(int32_t minutes) {
    return DateTime::UnixEpoch().AddMinutes(minutes);
}

double DataConverters::ToUnixTime(DateTime date) {
    return std::nearbyint((date - DateTime::UnixEpoch()).TotalMilliseconds());
}

int32_t DataConverters::ToInt(std::string_view text) { return ParseWrittenNumber<int32_t>(text).value_or(0); }

std::string ToISOString(DateTime date) { return date.Format(isoDateFormat); }
int64_t ToTimestamp(DateTime dateTime) { return (dateTime.ToUtc() - DateTime::UnixEpoch()).ticks / 10'000; }

std::string ToTimeString(TimeSpan timeSpan, int partsToDisplay) {
    int64_t seconds = timeSpan.ticks / 10'000'000;
    if (seconds < 1) return "0s";
    // Days have no upper bound, the other parts wrap: 93784 seconds are 1, 2, 3 and 4, shown as
    // "1d 2h" with two parts.
    struct {
        char letter;
        int64_t amount;
    } parts[] = {
        {'d', seconds / 86400}, {'h', seconds / 3600 % 24}, {'m', seconds / 60 % 60}, {'s', seconds % 60}};
    std::string text;
    for (auto [letter, amount] : parts) {
        if (partsToDisplay == 0) break;
        // Zeros are dropped only before the first part shown; later ones use up a place, so 3605
        // seconds give "1h 0m".
        if (amount == 0 && text.empty()) continue;
        text += Concat(text.empty() ? "" : " ", amount, letter);
        --partsToDisplay;
    }
    return text;
}
