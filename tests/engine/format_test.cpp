/*
 * Checks the text that Format makes from a pattern and its values: number and date patterns, word
 * forms chosen by a number, and patterns that are malformed. The first two tests are pure calls.
 * The last runs in the engine's fixture, because it reads the logged errors.
 */
#include "base/format.h"
#include <gmock/gmock.h>
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

TEST(Format, WritesNumbersAsThePatternSays) {
    // Halves round away from zero, judging by the number as it is written: 2.675 gives 2.68
    // although its double lies slightly below. A negative number that rounds to zero loses its
    // minus.
    struct Case {
        std::string pattern;
        FormatValue value;
        std::string text;
    } cases[] = {
        {"{0}", 5, "5"},
        {"{0}", 0.5f, "0.5"},
        {"{0}", true, "True"},
        {"{{{0}}} {0}", "x", "{x} x"},
        {"{0:n0}", 1234567, "1,234,567"},
        {"{0:n0}", 999.5, "1,000"},
        {"{0:N1}", -1234.56, "-1,234.6"},
        {"{0:n}", 12, "12.00"},
        {"{0:f1}", 0.25f, "0.3"},
        {"{0:0.##}", 0.1f + 0.2f, "0.3"},
        {"{0:0.##}", 2.675, "2.68"},
        {"{0:0.##}", 12.0, "12"},
        {"{0:0.##}", -0.001, "0"},
        {"{0:0.##}", 1e-9, "0"},
        {"{0:0.##}", 99.999, "100"},
        {"{0:0.00}", 12, "12.00"},
        {"+{0:0.0#}%", 7.5, "+7.5%"},
        {"{0:#}", 0, ""},
        {"{0:#}", 4096, "4096"},
        {"{0:000}", 7, "007"},
        {"{0:#,0}", 1e15, "1,000,000,000,000,000"},
        {"{0:x0.#!}", 0.05, "x0.1!"},
        {"{0:dd.MM.yyyy}", DateTime(2018, 7, 30), "30.07.2018"},
    };
    for (const Case& c : cases) EXPECT_EQ(Format(c.pattern, c.value), c.text) << c.pattern;
    EXPECT_EQ(Format("{1} of {0}, {1}", 3, "two"), "two of 3, two");
}

// One who reads "2 rzędów" knows that no Pole has written it.
TEST(Format, GivesAWordTheFormThatGoesWithItsNumber) {
    // The number of forms picks the rule. With three, 1 takes the first; a last digit of 2 to 4
    // takes the second, except after 12 to 14; the rest take the third. So 22 takes the second,
    // but 21 and 112 the third.
    struct Case {
        int number;
        const char *english, *polish;
    } cases[] = {
        {0, "rows", "rzędów"},  {1, "row", "rząd"},     {2, "rows", "rzędy"},    {4, "rows", "rzędy"},
        {5, "rows", "rzędów"},  {11, "rows", "rzędów"}, {12, "rows", "rzędów"},  {14, "rows", "rzędów"},
        {21, "rows", "rzędów"}, {22, "rows", "rzędy"},  {112, "rows", "rzędów"}, {8888, "rows", "rzędów"},
    };
    for (auto [number, english, polish] : cases) {
        EXPECT_EQ(Format("{0|row|rows}", number), english) << number;
        EXPECT_EQ(Format("{0|rząd|rzędy|rzędów}", number), polish) << number;
    }
}

using FormatErrors = EngineTest;
TEST_F(FormatErrors, AreLoggedAndShowThePattern) {
    for (const char* pattern :
         {"{0", "{1}", "}", "{}", "{x}", "{0:q}", "{0:n1x}", "{0:0.0.0}", "{0 }", "{0|x}"}) {
        // The pattern comes back unchanged instead of a half-filled text.
        EXPECT_EQ(Format(pattern, 5), pattern);
        // Also empties the list, as errors left over would fail the test in TearDown.
        EXPECT_EQ(TakeErrors().size(), 1u) << pattern;
    }
}
