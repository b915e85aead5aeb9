/*
 * Turns loosely written texts into numbers, dates and lists, and cuts or joins texts. The list
 * readers send each piece from Split through the single-value readers, so one bad piece is logged
 * and becomes 0 while its neighbours keep their places. Lengths and positions are counted in UTF-8
 * letters through LetterAt, but case is changed for A to Z only. Nothing is kept between calls.
 */
#include "base/string_extensions.h"
#include <algorithm>
#include <cmath>
#include "base/date_conversions.h"
#include "base/log.h"
#include "base/parse_number.h"

namespace {
// Visits one piece more than there are splitters, empty ones included: "a,,b" gives a, nothing and
// b, and an empty text gives one empty piece.
template <class Visit>
void Split(std::string_view text, char splitter, Visit visit) {
    for (size_t end = text.find(splitter); end != std::string_view::npos; end = text.find(splitter)) {
        visit(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    visit(text);
}

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c; }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return Lower(x) == Lower(y); });
}

// Where a letter begins, counted in bytes; the end for one beyond it.
size_t LetterAt(std::string_view text, int letter) {
    size_t at = 0;
    // Steps over a first byte and then the bytes of the form 10xxxxxx that continue it in UTF-8:
    // in "éa" letter 1 begins at byte 2. A letter of zero or less gives 0.
    while (letter > 0 && at < text.size()) {
        do ++at;
        while (at < text.size() && (text[at] & 0xc0) == 0x80);
        --letter;
    }
    return at;
}
}  // namespace

int32_t TryToInt(std::string_view text, int32_t defaultValue) {
    if (auto number = ParseWrittenNumber<int32_t>(text)) return *number;
    LogError("Unable parse to int: ", text);
    return defaultValue;
}

bool TryToBool(std::string_view text, bool defaultValue) {
    if (EqualsIgnoringCase(Trimmed(text), "true")) return true;
    if (EqualsIgnoringCase(Trimmed(text), "false")) return false;
    // Words come first, so only a text that is neither word nor number is logged; 2 counts as
    // true.
    if (auto number = ParseWrittenNumber<int32_t>(text)) return *number != 0;
    LogError("Unable parse to bool: ", text);
    return defaultValue;
}

std::vector<std::string> SplitToList(std::string_view text, char splitter, bool trim) {
    std::vector<std::string> pieces;
    Split(text, splitter,
          [&](std::string_view piece) { pieces.emplace_back(trim ? Trimmed(piece) : piece); });
    return pieces;
}

std::string Truncate(std::string_view text, int maxLength) {
    return std::string(text.substr(0, LetterAt(text, maxLength)));
}

std::string Join(const std::vector<std::string>& texts, std::string_view separator) {
    std::string joined = ArrayToString(texts, separator);
    // Takes off the separator behind the last text; without the check an empty list would make the
    // size wrap below zero.
    if (!texts.empty()) joined.resize(joined.size() - separator.size());
    return joined;
}

std::string ArrayToString(const std::vector<std::string>& texts, std::string_view separator) {
    std::string joined;
    for (const std::string& text : texts) joined.append(text).append(separator);
    return joined;
}

std::string RemoveWhitespace(std::string_view text) {
    std::string rest(text);
    std::erase_if(rest, [](char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; });
    return rest;
}

float TryToFloat(std::string_view text, float defaultValue) {
    if (auto number = ParseWrittenNumber<float>(text)) return *number;
    LogError("Unable parse to float: ", text);
    return defaultValue;
}

std::vector<int32_t> ToIntList(std::string_view text, char splitter) {
    std::vector<int32_t> numbers;
    Split(text, splitter, [&](std::string_view piece) { numbers.push_back(TryToInt(piece)); });
    return numbers;
}

std::vector<float> ToFloatList(std::string_view text, char splitter) {
    std::vector<float> numbers;
    Split(text, splitter, [&](std::string_view piece) { numbers.push_back(TryToFloat(piece)); });
    return numbers;
}

float TakeFloatAtIdInSeparated(std::string_view text, char separator, int id, float defaultValue) {
    if (text.empty()) return defaultValue;
    std::string taken(text);
    if (id >= 0) {
        std::vector<std::string> pieces = SplitToList(text, separator);
        // "1;2;3" has the pieces 0 to 2, so id 1 takes 2 and id 3 is logged as missing.
        if (id >= int(pieces.size())) {
            LogError("Missing split level ", id, " in ", text);
            return defaultValue;
        }
        taken = pieces[size_t(id)];
    }
    if (auto number = ParseWrittenNumber<float>(taken)) return *number;
    LogError("Unable to parse ", text, " at id ", id, " with separator ", separator);
    return defaultValue;
}

std::optional<DateTime> TryParseISOStringToDateTime(std::string_view text,
                                                    std::optional<DateTime> defaultValue,
                                                    std::string_view format) {
    constexpr std::string_view twoDecimals = "yyyy-MM-dd\\THH:mm:ss.ff\\Z";
    constexpr std::string_view wholeSeconds = "yyyy-MM-dd\\THH:mm:ss\\Z";
    if (text.empty()) return defaultValue;
    if (auto date = DateTime::ParseExact(text, format)) return date->WithKind(DateKind::Utc);
    // Each failed format hands over to one with fewer decimals: three, two, none. The last matches
    // neither line, which ends the recursion, and so a failure is logged once.
    if (format == isoDateFormat) return TryParseISOStringToDateTime(text, defaultValue, twoDecimals);
    if (format == twoDecimals) return TryParseISOStringToDateTime(text, defaultValue, wholeSeconds);
    LogError("Unable to parse date: ", text);
    return defaultValue;
}

DateTime ExcelDateToDateTime(std::string_view text, bool ifNullUseInfinityDate) {
    if (text.empty() || EqualsIgnoringCase(text, "null"))
        return ifNullUseInfinityDate ? DateTime(9999, 1, 1) : DateTime::UtcNow();
    std::vector<int32_t> parts = ToIntList(text, '.');
    parts.resize(3);  // what is missing makes no valid date
    // "24.12.2018" gives the parts 24, 12 and 2018, turned round here to year, month, day.
    return {parts[2], parts[1], parts[0]};
}

std::string ExcelDateToISODate(std::string_view text, bool ifNullUseInfinityDate) {
    return ToISOString(ExcelDateToDateTime(text, ifNullUseInfinityDate));
}

std::string TrySubstring(std::string_view text, int startId, int length) {
    text.remove_prefix(LetterAt(text, startId));
    // A length below -1 gives an empty text, as Truncate counts no letters then.
    return length == -1 ? std::string(text) : Truncate(text, length);
}

std::string GetJsonFromText(std::string_view text) {
    size_t begin = text.find('{'), end = text.rfind('}');
    // In "} {" the length would be 0 + 1 - 2, which wraps round and would return the lone brace at
    // the end.
    if (begin == std::string_view::npos || end == std::string_view::npos || end < begin) return {};
    return std::string(text.substr(begin, end + 1 - begin));
}

std::string ToUnderscoreCase(std::string_view text) {
    std::string result;
    for (char c : text) {
        // Each capital gets its own underscore: "userID" becomes user_i_d. A capital at the start
        // gets none, since the result is still empty.
        if (Lower(c) != c && !result.empty()) result += '_';
        result += Lower(c);
    }
    return result;
}
