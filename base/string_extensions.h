#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "base/date_time.h"
#include "base/format.h"

// Lenient readings of texts that come from content and the backend: what can't be read is logged, and the
// default taken. Numbers are read the same way on every device. Characters are letters, not bytes.

int32_t TryToInt(std::string_view text, int32_t defaultValue = 0);
bool TryToBool(std::string_view text, bool defaultValue = false);  // true, false or a number
std::vector<std::string> SplitToList(std::string_view text, char splitter, bool trim = false);

// The form in which dates travel to and from the backend; fewer or no decimals of a second are read too.
constexpr std::string_view isoDateFormat = "yyyy-MM-dd\\THH:mm:ss.fff\\Z";

std::string Truncate(std::string_view text, int maxLength);
std::string Join(const std::vector<std::string>& texts, std::string_view separator);
// Here the separator stands behind the last text, too.
std::string ArrayToString(const std::vector<std::string>& texts, std::string_view separator);
std::string RemoveWhitespace(std::string_view text);
// Spare from here on: no caller in the game yet.
float TryToFloat(std::string_view text, float defaultValue = 0);
std::vector<int32_t> ToIntList(std::string_view text, char splitter);
std::vector<float> ToFloatList(std::string_view text, char splitter);
// The number in one of the pieces between separators; a negative id takes the whole text.
float TakeFloatAtIdInSeparated(std::string_view text, char separator, int id, float defaultValue = 0);
std::optional<DateTime> TryParseISOStringToDateTime(std::string_view text,
                                                    std::optional<DateTime> defaultValue = {},
                                                    std::string_view format = isoDateFormat);
// "24.12.2018". No date ("" or "null") means the year 9999, or else now. Throws when it is no valid date.
DateTime ExcelDateToDateTime(std::string_view text, bool ifNullUseInfinityDate = true);
std::string ExcelDateToISODate(std::string_view text, bool ifNullUseInfinityDate = true);
template <class... Values>
std::string SetArgs(std::string_view pattern, const Values&... values) {
    return Format(pattern, values...);
}
std::string TrySubstring(std::string_view text, int startId, int length = -1);  // -1: to the end
std::string GetJsonFromText(std::string_view text);   // from the first { to the last }
std::string ToUnderscoreCase(std::string_view text);  // PlayerName: player_name
