/*
 * Checks a date type that counts ticks of 100 ns from the first moment of year 1, together with
 * its time spans, its text forms and its clock. Dates go from civil fields to ticks and back,
 * through arithmetic, and through ISO text, patterns and JSON. The last test needs the running
 * engine, because there the clock moves with the frames. The time zone set for the ISO text is not
 * put back afterwards.
 */
#include "base/date_time.h"
#include <cmath>
#include <cstdlib>
#include <ctime>
#include "base/json.h"
#include "tests/engine/engine_test.h"

TEST(Dates, GoFromCivilTimeToTicksAndBack) {
    struct Case {
        int year, month, day, hour, minute, second;
        int64_t ticks;
    } cases[] = {
        {1, 1, 1, 0, 0, 0, 0},
        {1970, 1, 1, 0, 0, 0, 621'355'968'000'000'000},
        {2018, 7, 30, 14, 5, 0, 636'685'563'000'000'000},
        {2024, 2, 29, 23, 59, 59, 638'448'479'990'000'000},
        {9999, 12, 31, 23, 59, 59, 3'155'378'975'990'000'000},
    };
    for (auto [year, month, day, hour, minute, second, ticks] : cases) {
        DateTime date(year, month, day, hour, minute, second);
        EXPECT_EQ(date.Ticks(), ticks) << year;
        EXPECT_EQ(date.Year() * 10000 + date.Month() * 100 + date.Day(), year * 10000 + month * 100 + day);
        EXPECT_EQ(date.Hour() * 10000 + date.Minute() * 100 + date.Second(),
                  hour * 10000 + minute * 100 + second);
    }
    // The first entry names the array type for the braced ones after it. The last value of each is
    // the hour, so 24 must be refused even on a valid day.
    for (auto [year, month, day, hour] :
         {std::array{2023, 2, 29, 0}, {0, 1, 1, 0}, {10000, 1, 1, 0}, {2023, 13, 1, 0}, {2023, 1, 1, 24}})
        EXPECT_THROW(DateTime(year, month, day, hour), std::out_of_range) << year << " " << month;
}

TEST(Dates, AddExactlyAndStayInTheirYears) {
    DateTime epoch = DateTime::UnixEpoch();
    // The last millisecond of year 9999. Its offset of 2'534'023'007'999'990'000 ticks lies beyond
    // 2^53, where doubles are 512 apart, so scaling to ticks in a double would miss this result.
    EXPECT_EQ(epoch.AddMilliseconds(253'402'300'799'999.0).Ticks(), 3'155'378'975'999'990'000);
    EXPECT_EQ((epoch.AddSeconds(0.5) - epoch).ticks, 5'000'000);
    EXPECT_EQ(epoch.AddDays(-1).AddHours(24).AddMinutes(1), DateTime(1970, 1, 1, 0, 1));
    // 29 February has no counterpart in 2023 and falls back to the 28th.
    EXPECT_EQ(DateTime(2024, 2, 29, 5).AddYears(-1), DateTime(2023, 2, 28, 5));
    // 2024 has 366 days, so going back 365 days would end on 2 January instead.
    EXPECT_EQ(DateTime(2025, 1, 1, 5).AddYears(-1), DateTime(2024, 1, 1, 5));
    EXPECT_THROW(DateTime().AddMilliseconds(-1), std::out_of_range);
    EXPECT_THROW(epoch.AddDays(1e7), std::out_of_range);
    // Far beyond any 64-bit integer, so the range has to be checked before the double is
    // converted.
    EXPECT_THROW(epoch.AddDays(1e300), std::out_of_range);
    // NaN compares false with both limits; a check that only asks whether the value is too small
    // or too large would let it through.
    EXPECT_THROW(epoch.AddDays(NAN), std::out_of_range);
}

TEST(Dates, KeepEveryTickAndTheirMomentInIsoText) {
    setenv("TZ", "Europe/Warsaw", 1);
    tzset();
    DateTime utc = DateTime(2018, 7, 30, 14, 5, 0, DateKind::Utc) + TimeSpan{1234567};
    EXPECT_EQ(ToText(utc), "2018-07-30T14:05:00.1234567Z");
    EXPECT_EQ(ToText(utc.ToLocal()), "2018-07-30T16:05:00.1234567+02:00");
    // 180 days earlier is 31 January, when Warsaw is one hour ahead of UTC instead of two: 14:05
    // becomes 15:05.
    EXPECT_EQ(utc.AddDays(-180).ToLocal().Hour(), 15) << "winter time";
    for (DateTime date : {utc, utc.ToLocal()}) {
        auto read = DateTime::Parse(ToText(date));
        ASSERT_TRUE(read);
        EXPECT_EQ(*read, utc);
        EXPECT_EQ(read->Kind(), DateKind::Utc);
        EXPECT_EQ(date.ToUtc(), utc);
    }
    // A date without a kind is written without a zone, and a fraction of zero is left out.
    EXPECT_EQ(ToText(DateTime(2018, 7, 30, 10)), "2018-07-30T10:00:00");
    EXPECT_EQ(DateTime::Parse("2018-07-30"), DateTime(2018, 7, 30));
    // Equal although one side was read with a Z and the other names no kind.
    EXPECT_EQ(DateTime::Parse("2018-07-30 14:05:00Z"), DateTime(2018, 7, 30, 14, 5));
    // The offset in "0001-01-01T00:00+01:00" would put the moment an hour before year 1, so a
    // well-formed text can fail too.
    for (const char* broken :
         {"", "2018-7-30", "2018-02-30", "2018-07-30T", "2018-07-30T25:00", "2018-07-30 14:05:00z",
          "2018-07-30T14:05:00.", "2018-07-30T14:05:00+2", "0001-01-01T00:00+01:00", "2018-07-30x"})
        EXPECT_FALSE(DateTime::Parse(broken)) << broken;
}

TEST(Dates, FollowPatterns) {
    // A backslash makes the next character literal; the T and the Z are plain text here, not a
    // zone.
    constexpr const char* pattern = "yyyy-MM-dd\\THH:mm:ss.fff\\Z";
    DateTime date = DateTime(987, 7, 3, 4, 5, 6).AddMilliseconds(78);
    EXPECT_EQ(date.Format(pattern), "0987-07-03T04:05:06.078Z");
    EXPECT_EQ(DateTime::ParseExact("0987-07-03T04:05:06.078Z", pattern), date);
    for (const char* other : {"0987-07-03T04:05:06.07Z", "0987-07-03T04:05:06Z",
                              "0987-07-03T04:05:06.078+00:00", "0987-07-03T04:05:06.078Z "})
        EXPECT_FALSE(DateTime::ParseExact(other, pattern)) << other;
    // The sign stands for the whole span: 25.5 hours are 1 day and 1:30, and the minus goes in
    // front.
    EXPECT_EQ(ToText(TimeSpan::Hours(-25.5)), "-1.01:30:00");
    EXPECT_EQ(ToText(TimeSpan::Seconds(0.5)), "00:00:00.5000000");
}

namespace {
struct Offer {
    DateTime until;
    BOOST_DESCRIBE_CLASS(Offer, (), (until), (), ())
};
}  // namespace

TEST(Dates, TravelAsTextInJson) {
    Offer offer{DateTime(2018, 7, 30, 14, 5, 0, DateKind::Utc)}, read;
    EXPECT_EQ(ToJson(offer), R"({"until":"2018-07-30T14:05:00Z"})");
    EXPECT_TRUE(FromJson(ToJson(offer), read));
    EXPECT_EQ(read.until, offer.until);
    // A text that is no date fails the whole read and leaves the earlier value in place.
    EXPECT_FALSE(FromJson(R"({"until":"soon"})", read));
    EXPECT_EQ(read.until, offer.until);
}

using Clocks = EngineTest;

TEST_F(Clocks, FollowTheFramesAndCanBeSetBackwards) {
    DateTime start = DateTime::UtcNow();
    Frames(2, 0.25);
    EXPECT_EQ(DateTime::UtcNow() - start, TimeSpan::Seconds(0.5));
    DateTime past(2001, 2, 3, 23, 0, 0, DateKind::Utc);
    DateTime::SetClock(past, TimeSpan::Hours(2));
    Frames(1, 1);
    EXPECT_EQ(DateTime::UtcNow(), past.AddSeconds(1));
    // 23:00:00 plus the frame of one second plus the offset of two hours passes midnight into 4
    // February.
    EXPECT_EQ(DateTime::Now(), DateTime(2001, 2, 4, 1, 0, 1));
    EXPECT_EQ(DateTime::Now().ToUtc(), DateTime::UtcNow());
}
