/*
 * Does the calendar, clock and text work of DateTime and TimeSpan, both of which are counts of
 * ticks. New counts from sums and zone conversions pass through FromTicks, which checks the range;
 * year, month and day are worked out from the ticks when asked for. The current time is the
 * system's, or a start plus the seconds of the run; that start, the source of the seconds and a
 * fixed zone offset are globals shared by all dates. Parse and ParseExact eat the text from its
 * front, gather Fields and let the constructor judge them.
 */
#include "base/date_time.h"
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <stdexcept>

namespace {
constexpr int64_t second = 10'000'000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;
constexpr int64_t epochDays = 719'162;  // from the year 1 to 1970
// The first moment of the year 10000, itself no longer allowed.
constexpr int64_t endTicks = 3'652'059 * day;

// A clock that was set, or stands still between the frames: what it showed when the run's time was 0.
std::optional<int64_t> clockStart;
double (*runSeconds)() = [] { return 0.0; };
bool followsRun = false;
// When set, it replaces the system's time zone in both directions of conversion.
std::optional<TimeSpan> localAhead;

// Whole units and the rest apart: a date in milliseconds has more digits than a double holds ticks.
TimeSpan Span(double count, int64_t unit) {
    double whole = std::trunc(count);
    // The negated test also catches NaN, for which every comparison is false. The bound lies a
    // little under the largest int64_t, 9.22e18, which leaves room for the rounded rest.
    if (!(std::abs(whole) < 9.2e18 / double(unit))) throw std::out_of_range("A time span is too long");
    // 1.5 seconds become 1 * 10'000'000 + 5'000'000 ticks.
    return {int64_t(whole) * unit + std::llround((count - whole) * double(unit))};
}

std::chrono::year_month_day Civil(int64_t ticks) {
    // The division drops the time of day. Tick 0 is day -719'162 for chrono, which counts from
    // 1970, and so the 1st of January of the year 1.
    return std::chrono::sys_days(std::chrono::days(ticks / day - epochDays));
}

int64_t SystemTicks() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, second>>;
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<Ticks>(sinceEpoch).count() + epochDays * day;
}

// Reads exactly this many digits.
bool ReadDigits(std::string_view& text, size_t count, int& value) {
    // The fixed count lets fields stand without separators: "20180730" reads as 4, 2 and 2 digits.
    // On failure the text stays as it was, but the value may already be changed.
    if (text.size() < count) return false;
    value = 0;
    for (char c : text.substr(0, count)) {
        if (c < '0' || c > '9') return false;
        value = value * 10 + (c - '0');
    }
    text.remove_prefix(count);
    return true;
}

// Takes one character if it is among those given. An empty set fits nothing.
bool Skip(std::string_view& text, std::string_view oneOf) {
    if (text.empty() || oneOf.find(text[0]) == std::string_view::npos) return false;
    text.remove_prefix(1);
    return true;
}

template <class... Args>
std::string Print(const char* format, Args... args) {
    char text[64];
    return {text, size_t(std::snprintf(text, sizeof text, format, args...))};
}

// The fields of a date as texts give them.
struct Fields {
    // What a text leaves out keeps these values: a date alone means midnight, a time alone falls
    // on the first day of the year 1.
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, fraction = 0;

    // Turns the constructor's exception into none, so a text with the 31st of February counts as
    // unreadable instead of throwing.
    std::optional<DateTime> ToDate() const {
        try {
            return DateTime(year, month, day, hour, minute, second) + TimeSpan{fraction};
        } catch (const std::out_of_range&) {
            return {};
        }
    }
};

// A fraction of a second in ticks, whatever its number of digits.
bool ReadFraction(std::string_view& text, size_t digits, int& ticks) {
    if (digits > 7 || !ReadDigits(text, digits, ticks)) return false;
    // Fills up to seven places: "5" becomes 5'000'000 ticks, half a second, and "05" becomes
    // 500'000.
    for (size_t i = digits; i < 7; ++i) ticks *= 10;
    return true;
}

// How often the first character repeats at the start: 4 for "yyyy-MM". The text must not be empty,
// as its first character is read.
size_t RunLength(std::string_view text) {
    size_t end = text.find_first_not_of(text[0]);
    return end == std::string_view::npos ? text.size() : end;
}
}  // namespace

TimeSpan TimeSpan::Days(double days) { return Span(days, day); }
TimeSpan TimeSpan::Hours(double hours) { return Span(hours, hour); }
TimeSpan TimeSpan::Minutes(double minutes) { return Span(minutes, minute); }
TimeSpan TimeSpan::Seconds(double seconds) { return Span(seconds, second); }
TimeSpan TimeSpan::Milliseconds(double milliseconds) { return Span(milliseconds, second / 1000); }

DateTime::DateTime(int year, int month, int dayOfMonth, int hours, int minutes, int seconds, DateKind kind)
    : _kind(kind) {
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                     std::chrono::day(unsigned(dayOfMonth))};
    // The plain numbers are checked before date.ok(), since chrono's month and day needn't keep
    // values above 255 intact. What is left for ok() is the length of the month, leap years
    // included.
    bool valid = year >= 1 && year <= 9999 && month >= 1 && month <= 12 && dayOfMonth >= 1 &&
                 dayOfMonth <= 31 && date.ok() && hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60 &&
                 seconds >= 0 && seconds < 60;
    if (!valid)
        throw std::out_of_range(
            Print("There is no date %d-%d-%d %d:%d:%d", year, month, dayOfMonth, hours, minutes, seconds));
    int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + epochDays;
    _ticks = days * day + hours * hour + minutes * minute + seconds * second;
}

DateTime DateTime::FromTicks(int64_t ticks, DateKind kind) {
    if (ticks < 0 || ticks >= endTicks) throw std::out_of_range("A date leaves the years 1 to 9999");
    DateTime date;
    date._ticks = ticks;
    date._kind = kind;
    return date;
}

DateTime DateTime::AddYears(int years) const {
    std::chrono::year_month_day date = Civil(_ticks), then = date + std::chrono::years(years);
    // Reached from the 29th of February when the target year is no leap year: 2020-02-29 plus one
    // year becomes 2021-02-28.
    if (!then.ok()) then = then.year() / then.month() / std::chrono::last;
    // Adding whole days keeps the time of day and the kind, and lets operator+ check the range.
    return *this + TimeSpan{(std::chrono::sys_days(then) - std::chrono::sys_days(date)).count() * day};
}

DateTime DateTime::operator+(TimeSpan span) const {
    int64_t ticks;
    // An overflowing sum would be undefined for signed numbers; -1 makes FromTicks throw as for
    // other dates out of range.
    if (__builtin_add_overflow(_ticks, span.ticks, &ticks)) ticks = -1;
    return FromTicks(ticks, _kind);
}

DateTime DateTime::UtcNow() {
    // With neither a set start nor a clock bound to the run, the system is asked anew at each
    // call.
    if (!clockStart && !followsRun) return FromTicks(SystemTicks(), DateKind::Utc);
    int64_t sinceStart = TimeSpan::Seconds(runSeconds()).ticks;
    // The first call while following the run fixes the start. Asked at second 5, it stores the
    // system's time less 5 seconds, so the result is the present; at second 7 the clock shows 2
    // seconds more, however long that really took.
    if (!clockStart) clockStart = SystemTicks() - sinceStart;
    return FromTicks(*clockStart + sinceStart, DateKind::Utc);
}

DateTime DateTime::Now() { return UtcNow().ToLocal(); }

void DateTime::SetRunClock(double (*seconds)(), bool follow) {
    // A start that is already fixed stays, so changing the source of the seconds shifts the clock
    // by the difference between the two sources.
    runSeconds = seconds;
    followsRun = follow;
}

void DateTime::SetClock(DateTime utcNow, TimeSpan ahead) {
    // Takes off the seconds already run, so that UtcNow gives exactly this date now and moves on
    // from there.
    clockStart = utcNow._ticks - TimeSpan::Seconds(runSeconds()).ticks;
    localAhead = ahead;
}

int DateTime::Year() const { return int(Civil(_ticks).year()); }
int DateTime::Month() const { return int(unsigned(Civil(_ticks).month())); }
int DateTime::Day() const { return int(unsigned(Civil(_ticks).day())); }
DateTime DateTime::Date() const { return FromTicks(_ticks / day * day, _kind); }

DateTime DateTime::ToLocal() const {
    if (_kind == DateKind::Local) return *this;
    if (localAhead) return (*this + *localAhead).WithKind(DateKind::Local);
    std::time_t seconds = _ticks / second - epochDays * (day / second);
    std::tm local{};
    localtime_r(&seconds, &local);
    // The offset, in seconds east of UTC, is added to the ticks rather than to the time_t, which
    // has lost the fraction of the second.
    return FromTicks(_ticks + local.tm_gmtoff * second, DateKind::Local);
}

DateTime DateTime::ToUtc() const {
    if (_kind == DateKind::Utc) return *this;
    if (localAhead) return (*this - *localAhead).WithKind(DateKind::Utc);
    std::tm local{};
    // The C library counts years from 1900 and months from 0.
    local.tm_year = Year() - 1900;
    local.tm_mon = Month() - 1;
    local.tm_mday = Day();
    local.tm_hour = Hour();
    local.tm_min = Minute();
    local.tm_sec = Second();
    // A negative value makes mktime find out itself whether summer time holds on that date.
    local.tm_isdst = -1;
    // mktime knows whole seconds from 1970 on; the days since the year 1 and the fraction are
    // added back.
    return FromTicks((std::mktime(&local) + epochDays * (day / second)) * second + _ticks % second,
                     DateKind::Utc);
}

std::string DateTime::Format(std::string_view pattern) const {
    std::string text;
    while (!pattern.empty()) {
        char c = pattern[0];
        // A run of one letter is one field, its length the least number of digits: for the 5th,
        // "d" gives 5 and "dd" gives 05.
        size_t length = RunLength(pattern);
        switch (c) {
            case 'y': text += Print("%0*d", int(length), Year()); break;
            case 'M': text += Print("%0*d", int(length), Month()); break;
            case 'd': text += Print("%0*d", int(length), Day()); break;
            case 'H': text += Print("%0*d", int(length), Hour()); break;
            case 'm': text += Print("%0*d", int(length), Minute()); break;
            case 's': text += Print("%0*d", int(length), Second()); break;
            // Cuts and doesn't round: 1'234'567 ticks give 123 for "fff". The leading zeros keep
            // the places right.
            case 'f': text += Print("%07d", int(_ticks % second)).substr(0, length); break;
            case '\\':
                text += pattern.substr(1, 1);
                // Replaces the run's length, since of two backslashes the second is the text. At
                // the pattern's very end there is just one character left to remove.
                length = std::min<size_t>(2, pattern.size());
                break;
            default: text.append(length, c);
        }
        pattern.remove_prefix(length);
    }
    return text;
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view pattern) {
    Fields fields;
    while (!pattern.empty()) {
        size_t length = RunLength(pattern);
        bool fits;
        switch (pattern[0]) {
            case 'y': fits = ReadDigits(text, length, fields.year); break;
            case 'M': fits = ReadDigits(text, length, fields.month); break;
            case 'd': fits = ReadDigits(text, length, fields.day); break;
            case 'H': fits = ReadDigits(text, length, fields.hour); break;
            case 'm': fits = ReadDigits(text, length, fields.minute); break;
            case 's': fits = ReadDigits(text, length, fields.second); break;
            case 'f': fits = ReadFraction(text, length, fields.fraction); break;
            case '\\':
                // A backslash at the end of the pattern leaves nothing to compare with, so no text
                // fits.
                fits = Skip(text, pattern.substr(1, 1));
                length = std::min<size_t>(2, pattern.size());
                break;
            // Goes on by one character, not by the run, because Skip has taken just one from the
            // text: "--" takes two rounds.
            default: fits = Skip(text, pattern.substr(0, 1)); length = 1;
        }
        if (!fits) return {};
        pattern.remove_prefix(length);
    }
    if (!text.empty()) return {};
    return fields.ToDate();
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Fields fields;
    bool isDate = ReadDigits(text, 4, fields.year) && Skip(text, "-") && ReadDigits(text, 2, fields.month) &&
                  Skip(text, "-") && ReadDigits(text, 2, fields.day);
    if (!isDate) return {};
    // After a date alone the time is midnight; once more text follows, hours and minutes are
    // required, seconds and fraction are not.
    if (!text.empty()) {
        bool isTime = Skip(text, "T ") && ReadDigits(text, 2, fields.hour) && Skip(text, ":") &&
                      ReadDigits(text, 2, fields.minute);
        if (!isTime) return {};
        if (Skip(text, ":") && !ReadDigits(text, 2, fields.second)) return {};
        if (Skip(text, ".")) {
            // If digits reach the end of the text the search gives npos, which min turns into the
            // number of characters left.
            size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
            if (digits == 0 || !ReadFraction(text, digits, fields.fraction)) return {};
        }
    }
    std::optional<DateTime> date = fields.ToDate();
    // Without a zone the date stays unspecified.
    if (!date || text.empty()) return date;
    if (text == "Z") return date->WithKind(DateKind::Utc);

    // Must be read before Skip removes the sign.
    bool behind = text[0] == '-';
    int hours, minutes;
    bool isOffset = Skip(text, "+-") && ReadDigits(text, 2, hours) && Skip(text, ":") &&
                    ReadDigits(text, 2, minutes) && text.empty();
    // The numbers are set only if all the reading succeeded, so isOffset has to be tested first.
    if (!isOffset || hours > 14 || minutes > 59) return {};
    // A zone ahead of UTC shows a later time, so its offset is taken off: 14:05+02:00 is 12:05 in
    // UTC.
    int64_t ticks = date->_ticks + (behind ? 1 : -1) * (hours * hour + minutes * minute);
    // Near the first and last year the offset can push a valid date out of range; this gives none
    // where FromTicks would throw.
    if (ticks < 0 || ticks >= endTicks) return {};
    return FromTicks(ticks, DateKind::Utc);
}

std::string ToText(DateTime date) {
    std::string text = date.Format("yyyy-MM-ddTHH:mm:ss.fffffff");
    // The point stops the trimming, so zeros of the seconds survive: "05:00.5000000" becomes
    // "05:00.5", and "05:00.0000000" becomes "05:00.", which then loses its point.
    text.resize(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    if (date.Kind() == DateKind::Utc) text += 'Z';
    if (date.Kind() == DateKind::Local) {
        // Subtraction compares what the two dates show, which is just the offset in force on that
        // date.
        int ahead = int((date - date.ToUtc()).ticks / minute);
        // The sign is written apart from the amounts, so -90 minutes give "-01:30".
        text += Print("%c%02d:%02d", ahead < 0 ? '-' : '+', std::abs(ahead) / 60, std::abs(ahead) % 60);
    }
    return text;
}

bool FromText(std::string_view text, DateTime& date) {
    std::optional<DateTime> read = DateTime::Parse(text);
    // On failure the caller's date keeps its old value.
    if (read) date = *read;
    return read.has_value();
}

std::string ToText(TimeSpan span) {
    std::string text = span.ticks < 0 ? "-" : "";
    // Negated as an unsigned number, because the lowest int64_t has no positive counterpart.
    uint64_t ticks = span.ticks < 0 ? -uint64_t(span.ticks) : uint64_t(span.ticks);
    // Days appear from the first full one on, and the hours wrap at 24: 36 hours give
    // "1.12:00:00".
    if (ticks >= uint64_t(day)) text += std::to_string(ticks / day) + ".";
    text +=
        Print("%02d:%02d:%02d", int(ticks / hour % 24), int(ticks / minute % 60), int(ticks / second % 60));
    if (ticks % second) text += Print(".%07d", int(ticks % second));
    return text;
}
