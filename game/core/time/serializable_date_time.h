#pragma once
#include <string>
#include <string_view>
#include "base/date_time.h"

// A date in content files, kept as its text: 2018-07-30 14:05:00Z.
struct SerializableDateTime {
    std::string days;

    SerializableDateTime() = default;
    SerializableDateTime(DateTime date);
    operator DateTime() const;  // now, when the text is no date
    // Spare from here on: no caller in the game yet.
    static bool TryParse(std::string_view text, SerializableDateTime& result);
    static SerializableDateTime Parse(std::string_view text);  // now, and an error, when it is no date
    std::string ToString() const;
};

// How scenes and JSON hold it.
inline std::string ToText(const SerializableDateTime& date) { return date.days; }
inline bool FromText(std::string_view text, SerializableDateTime& date) {
    return SerializableDateTime::TryParse(text, date);
}
