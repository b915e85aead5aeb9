#include "base/date_conversions.h"
#include <charconv>
#include <cmath>
#include <stdexcept>
#include "base/string_extensions.h"

namespace {
template <class Number>
bool Read(std::string_view text, Number& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}
}  // namespace

DateTime DataConverters::FromUnixTime(int64_t milliseconds) {
    return DateTime::UnixEpoch().AddMilliseconds(double(milliseconds));
}

DateTime DataConverters::FromUnixTime(std::string_view text) {
    int64_t milliseconds;
    if (!Read(text, milliseconds)) throw std::invalid_argument(Concat("no Unix time: ", text));
    return FromUnixTime(milliseconds);
}

DateTime DataConverters::FromUnixTimeMinutes(int32_t minutes) {
    return DateTime::UnixEpoch().AddMinutes(minutes);
}

double DataConverters::ToUnixTime(DateTime date) {
    return std::nearbyint((date - DateTime::UnixEpoch()).TotalMilliseconds());
}

int32_t DataConverters::ToInt(std::string_view text) {
    int32_t number;
    return Read(text, number) ? number : 0;
}

std::string ToISOString(DateTime date) { return date.Format(isoDateFormat); }
int64_t ToTimestamp(DateTime dateTime) { return (dateTime.ToUtc() - DateTime::UnixEpoch()).ticks / 10'000; }

std::string ToTimeString(TimeSpan timeSpan, int partsToDisplay) {
    int64_t seconds = timeSpan.ticks / 10'000'000;
    if (seconds < 1) return "0s";
    struct {
        char letter;
        int64_t amount;
    } parts[] = {
        {'d', seconds / 86400}, {'h', seconds / 3600 % 24}, {'m', seconds / 60 % 60}, {'s', seconds % 60}};
    std::string text;
    for (auto [letter, amount] : parts) {
        if (partsToDisplay == 0) break;
        if (amount == 0 && text.empty()) continue;
        text += Concat(text.empty() ? "" : " ", amount, letter);
        --partsToDisplay;
    }
    return text;
}
