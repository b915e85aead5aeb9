#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include "base/date_time.h"

namespace DataConverters {
DateTime FromUnixTime(int64_t milliseconds);
DateTime FromUnixTime(std::string_view milliseconds);  // throws when it is no number
DateTime FromUnixTimeMinutes(int32_t minutes);
double ToUnixTime(DateTime date);      // in milliseconds, of the date as it shows, whatever its kind
int32_t ToInt(std::string_view text);  // 0 when it is no number
}  // namespace DataConverters

std::string ToISOString(DateTime date);  // as the date shows, whatever its kind
int64_t ToTimestamp(DateTime dateTime);  // whole Unix milliseconds of that moment: converts to UTC

// For countdowns: "1d 2h", "3m 5s". The largest parts first, and no more of them than asked for.
std::string ToTimeString(TimeSpan timeSpan, int partsToDisplay = 2);
