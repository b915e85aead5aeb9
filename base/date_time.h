#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A length of time in ticks of 100 ns.
struct TimeSpan {
    int64_t ticks = 0;

    // Rounded to the nearest tick. Throw std::out_of_range beyond about 29,000 years.
    static TimeSpan Days(double days);
    static TimeSpan Hours(double hours);
    static TimeSpan Minutes(double minutes);
    static TimeSpan Seconds(double seconds);
    static TimeSpan Milliseconds(double milliseconds);

    constexpr double TotalDays() const { return double(ticks) / 864e9; }
    constexpr double TotalMinutes() const { return double(ticks) / 6e8; }
    constexpr double TotalSeconds() const { return double(ticks) / 1e7; }
    constexpr double TotalMilliseconds() const { return double(ticks) / 1e4; }

    constexpr TimeSpan operator+(TimeSpan o) const { return {ticks + o.ticks}; }
    constexpr TimeSpan operator-(TimeSpan o) const { return {ticks - o.ticks}; }
    constexpr TimeSpan operator-() const { return {-ticks}; }
    constexpr auto operator<=>(const TimeSpan&) const = default;
};

enum class DateKind { Unspecified, Utc, Local };

// A date and time of the years 1 to 9999. Two are compared by what they show, whatever their kinds.
// What would leave these years, or is no date, throws std::out_of_range.
class DateTime {
public:
    constexpr DateTime() = default;  // the first moment of the year 1
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             DateKind kind = DateKind::Unspecified);
    static DateTime FromTicks(int64_t ticks, DateKind kind);  // since the first moment of the year 1
    static DateTime UnixEpoch() { return {1970, 1, 1, 0, 0, 0, DateKind::Utc}; }

    static DateTime UtcNow();  // the device's clock
    static DateTime Now();     // the same in its time zone
    // For tests: sets the device's clock and by how much its time zone is ahead. The clock then goes on with
    // Time::SinceStart, as it always does without a window.
    static void SetClock(DateTime utcNow, TimeSpan localAhead);
    // The engine tells the seconds of its run. With `follow`, the device's clock moves only with them.
    static void SetRunClock(double (*seconds)(), bool follow);

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return int(_ticks / 36'000'000'000 % 24); }
    int Minute() const { return int(_ticks / 600'000'000 % 60); }
    int Second() const { return int(_ticks / 10'000'000 % 60); }
    int64_t Ticks() const { return _ticks; }
    DateTime Date() const;  // its midnight
    DateKind Kind() const { return _kind; }
    DateTime WithKind(DateKind kind) const { return FromTicks(_ticks, kind); }  // shows the same

    DateTime ToUtc() const;    // an unspecified date counts as local
    DateTime ToLocal() const;  // an unspecified date counts as UTC

    DateTime AddDays(double days) const { return *this + TimeSpan::Days(days); }
    DateTime AddYears(int years) const;  // the 29th of February becomes the 28th where there is none
    DateTime AddHours(double hours) const { return *this + TimeSpan::Hours(hours); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::Minutes(minutes); }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::Seconds(seconds); }
    DateTime AddMilliseconds(double milliseconds) const {
        return *this + TimeSpan::Milliseconds(milliseconds);
    }
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    constexpr TimeSpan operator-(DateTime o) const { return {_ticks - o._ticks}; }
    constexpr auto operator<=>(DateTime o) const { return _ticks <=> o._ticks; }
    constexpr bool operator==(DateTime o) const { return _ticks == o._ticks; }

    // Patterns know yyyy, MM, dd, HH, mm, ss and f to fffffff; a character after \ stands for itself.
    std::string Format(std::string_view pattern) const;
    // The whole text must fit exactly, or there is none. The kind is unspecified.
    static std::optional<DateTime> ParseExact(std::string_view text, std::string_view pattern);

    // Reads ISO-8601 texts, from the date alone to 2018-07-30T14:05:00.1234567Z, with a blank for the T as
    // well. A text with Z or an offset gives a date in UTC.
    static std::optional<DateTime> Parse(std::string_view text);

private:
    int64_t _ticks = 0;
    DateKind _kind = DateKind::Unspecified;
};

// ISO-8601 with every tick and the kind: 2018-07-30T14:05:00Z; a local date ends in +02:00. Parse reads it.
std::string ToText(DateTime date);
bool FromText(std::string_view text, DateTime& date);

std::string ToText(TimeSpan span);  // 14:05:00, 3.14:05:00 with days, -00:00:00.5000000 with a fraction
