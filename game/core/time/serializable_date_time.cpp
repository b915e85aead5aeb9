/*
 * Turns dates into one sortable text and back, with a freer parse for text in other forms.
 */
#include "core/time/serializable_date_time.h"
#include "base/log.h"

namespace {
constexpr std::string_view sortable = "yyyy-MM-dd HH:mm:ss\\Z";

std::optional<DateTime> Read(std::string_view text) {
    // The closing Z is a plain letter to the pattern, so the kind has to be set by hand.
    if (auto date = DateTime::ParseExact(text, sortable)) return date->WithKind(DateKind::Utc);
    return DateTime::Parse(text);
}
}  // namespace

SerializableDateTime::SerializableDateTime(DateTime date) : days(date.Format(sortable)) {}
SerializableDateTime::operator DateTime() const { return Read(days).value_or(DateTime::Now()); }

bool SerializableDateTime::TryParse(std::string_view text, SerializableDateTime& result) {
    auto date = Read(text);
    // Text in another form is rewritten in the sortable one, and a failure clears the old result.
    result = date ? SerializableDateTime(*date) : SerializableDateTime();
    return date.has_value();
}

SerializableDateTime SerializableDateTime::Parse(std::string_view text) {
    SerializableDateTime result;
    if (TryParse(text, result)) return result;
    LogError("Can't parse DateTime ", text);
    return DateTime::UtcNow();
}

std::string SerializableDateTime::ToString() const { return ToText(DateTime(*this)); }
