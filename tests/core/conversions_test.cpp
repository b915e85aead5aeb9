/*
 * Pins down how texts, numbers, dates and enum names are turned into one another, above all for
 * input that is malformed or out of range. Some conversions log an error and return a default,
 * some return a default silently and others throw, so callers depend on which of these each one
 * does. The fixture sets a known time and a zone two hours ahead of UTC, which makes results that
 * rest on the present or on local time predictable. TakeErrors then shows exactly what was logged.
 */
#include <gmock/gmock.h>
#include "base/date_conversions.h"
#include "base/string_extensions.h"
#include "core/time/serializable_date_time.h"
#include "protocol/config/object_type.h"
#include "spare/core/extensions/enum_conversions.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
class Conversions : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        DateTime::SetClock(DateTime(2026, 3, 1, 12, 0, 0, DateKind::Utc), TimeSpan::Hours(2));
    }
};
}  // namespace

TEST_F(Conversions, ReadNumbersOrLogAndTakeTheDefault) {
    EXPECT_EQ(TryToInt(" -12\r"), -12);
    EXPECT_EQ(TryToInt("+7"), 7);
    EXPECT_EQ(DataConverters::ToInt("+5"), 5);
    // A second sign makes the text unreadable, yet ToInt gives 0 without logging: the list of
    // errors below is empty.
    EXPECT_EQ(DataConverters::ToInt("+-5"), 0);
    EXPECT_EQ(TryToFloat("1.5e1"), 15);
    EXPECT_THAT(ToIntList("1;2;3", ';'), ElementsAre(1, 2, 3));
    EXPECT_TRUE(TryToBool("True") && TryToBool("2") && !TryToBool("0"));
    EXPECT_EQ(TakeFloatAtIdInSeparated("1/2.5/3", '/', 1), 2.5f);
    // Index -1 takes the text as a whole instead of one of its parts.
    EXPECT_EQ(TakeFloatAtIdInSeparated("4.5", '/', -1), 4.5f);
    EXPECT_THAT(TakeErrors(), ElementsAre());

    // The number is above 2147483647, the largest 32-bit int, so it counts as unreadable and the
    // default is taken.
    EXPECT_EQ(TryToInt("3000000000", 5), 5);
    // A comma is no decimal point and nan is no number. Each bad part becomes 0 rather than being
    // dropped, so the others keep their positions.
    EXPECT_THAT(ToFloatList("1|1,5|nan", '|'), ElementsAre(1, 0, 0));
    EXPECT_TRUE(TryToBool("yes", true));
    EXPECT_EQ(TakeFloatAtIdInSeparated("1/2", '/', 2, 9), 9);
    EXPECT_EQ(TakeFloatAtIdInSeparated("1/x", '/', 1, 9), 9);
    EXPECT_THAT(TakeErrors(),
                ElementsAre("Unable parse to int: 3000000000", "Unable parse to float: 1,5",
                            "Unable parse to float: nan", "Unable parse to bool: yes",
                            "Missing split level 2 in 1/2", "Unable to parse 1/x at id 1 with separator /"));
}

TEST_F(Conversions, CutTextsBetweenLetters) {
    // Lengths and positions count letters, not bytes: in UTF-8 these three letters take five
    // bytes, and a cut after three bytes would split the second.
    EXPECT_EQ(Truncate("Łódź", 3), "Łód");
    EXPECT_EQ(Truncate("Łódź", 9), "Łódź");
    EXPECT_EQ(TrySubstring("żółty", 3, 10), "ty");
    EXPECT_EQ(TrySubstring("abcde", 5, 1), "");
    EXPECT_EQ(TrySubstring("abcde", 1), "bcde");
    // The last argument trims the parts. The empty part after the final comma is kept.
    EXPECT_THAT(SplitToList(" a , b,", ',', true), ElementsAre("a", "b", ""));
    EXPECT_EQ(Join({"a", "b"}, ", "), "a, b");
    // Unlike Join, this puts the separator after the last item too.
    EXPECT_EQ(ArrayToString({"a", "b"}, ";"), "a;b;");
    EXPECT_EQ(GetJsonFromText("log {\"a\":{}} end"), "{\"a\":{}}");
    EXPECT_EQ(ToUnderscoreCase("PlayerName"), "player_name");
    EXPECT_EQ(ToEnum<ObjectType>("TankBrick"), ObjectType::TankBrick);
    EXPECT_EQ(ToEnum<ObjectType>("tankbrick", true), ObjectType::TankBrick);
    EXPECT_THROW(ToEnum<ObjectType>("tankbrick"), std::invalid_argument);
}

TEST_F(Conversions, ReadDatesFromTheBackend) {
    DateTime date = DateTime(2018, 7, 30, 14, 5, 7, DateKind::Utc);
    for (const char* text : {"2018-07-30T14:05:07.000Z", "2018-07-30T14:05:07.00Z", "2018-07-30T14:05:07Z"}) {
        EXPECT_EQ(TryParseISOStringToDateTime(text), date) << text;
        EXPECT_EQ(TryParseISOStringToDateTime(text)->Kind(), DateKind::Utc);
    }
    // An empty text gives the default without an error. An offset in place of the Z, as below, is
    // logged and gives no date.
    EXPECT_EQ(TryParseISOStringToDateTime("", date), date);
    EXPECT_EQ(TryParseISOStringToDateTime("2018-07-30T14:05:07+02:00"), std::nullopt);
    EXPECT_THAT(TakeErrors(), ElementsAre("Unable to parse date: 2018-07-30T14:05:07+02:00"));

    EXPECT_EQ(ExcelDateToISODate("30.07.2018"), "2018-07-30T00:00:00.000Z");
    // NULL stands for a date that never comes, while an empty text, with false as second argument,
    // gives the present.
    EXPECT_EQ(ExcelDateToISODate("NULL"), "9999-01-01T00:00:00.000Z");
    EXPECT_EQ(ExcelDateToDateTime("", false), DateTime::UtcNow());
    EXPECT_THROW(ExcelDateToDateTime("30.13.2018"), std::out_of_range);
}

TEST_F(Conversions, CountUnixTime) {
    EXPECT_EQ(DataConverters::FromUnixTime(0), DateTime::UnixEpoch());
    EXPECT_EQ(ToISOString(DataConverters::FromUnixTime("253370764800000")), "9999-01-01T00:00:00.000Z");
    // Negative counts are valid and lead to times before 1970.
    EXPECT_EQ(ToISOString(DataConverters::FromUnixTimeMinutes(-1)), "1969-12-31T23:59:00.000Z");
    EXPECT_THROW(DataConverters::FromUnixTime(""), std::invalid_argument);
    EXPECT_THROW(DataConverters::FromUnixTime(int64_t(9e18)), std::out_of_range);

    // A millisecond has 10,000 ticks, so this adds 0.9996 ms, enough to tell rounding (1 ms) from
    // truncation (0 ms).
    DateTime date = DateTime(2018, 7, 30, 14, 0, 0, DateKind::Utc) + TimeSpan{9'996};
    EXPECT_EQ(DataConverters::ToUnixTime(date), 1532959200001.0) << "rounds";
    EXPECT_EQ(ToTimestamp(date), 1532959200000) << "truncates";
    DateTime local = date.ToLocal();
    EXPECT_EQ(ToTimestamp(local), 1532959200000);
    // The local clock is two hours ahead, so the result is 7,200,000 ms larger than for the same
    // moment in UTC. ToTimestamp goes back to UTC first.
    EXPECT_EQ(DataConverters::ToUnixTime(local), 1532966400001.0) << "keeps what the clock shows";
}

TEST(TimeString, ShowsTheLargestParts) {
    struct Case {
        double seconds;
        int parts;
        std::string text;
    } cases[] = {{-5, 2, "0s"},      {0.5, 2, "0s"},      {59.9, 2, "59s"},          {185, 2, "3m 5s"},
                 {7205, 2, "2h 0m"}, {93780, 2, "1d 2h"}, {93780, 4, "1d 2h 3m 0s"}, {93780, 1, "1d"}};
    for (const Case& c : cases) EXPECT_EQ(ToTimeString(TimeSpan::Seconds(c.seconds), c.parts), c.text);
}

TEST_F(Conversions, KeepDatesOfContentAsText) {
    SerializableDateTime date(DateTime(2018, 7, 30, 14, 5));
    EXPECT_EQ(date.days, "2018-07-30 14:05:00Z");
    EXPECT_EQ(DateTime(date), DateTime(2018, 7, 30, 14, 5));
    EXPECT_TRUE(SerializableDateTime::TryParse("2018-07-30T14:05:00Z", date));
    EXPECT_EQ(date.days, "2018-07-30 14:05:00Z");
    // A failed TryParse still overwrites the date, with the current local time. Parse falls back
    // to UTC instead, and the two failures together log only one error.
    EXPECT_FALSE(SerializableDateTime::TryParse("soon", date));
    EXPECT_EQ(DateTime(date), DateTime::Now());
    EXPECT_EQ(DateTime(SerializableDateTime::Parse("soon")), DateTime::UtcNow());
    EXPECT_THAT(TakeErrors(), ElementsAre("Can't parse DateTime soon"));
}
