/*
 * Checks the small helpers for lists, hashes, shuffles, number and colour texts, clocks, logging
 * and access to members by name. Plain TESTs cover the pure functions; those that log, report
 * errors or need frames run on a fixture that gathers the log lines. Expected values are mostly
 * literal, since hashes and shuffles have to come out alike wherever they run.
 */
#include <gmock/gmock.h>
#include <map>
#include <numeric>
#include "base/register.h"
#include "core/extensions/utils.h"
#include "engine/draw/texture.h"
#include "spare/core/collections/collections.h"
#include "spare/core/extensions/object_extensions.h"
#include "spare/core/extensions/reflection_extensions.h"
#include "spare/core/extensions/text_format.h"
#include "spare/core/time/performance_timer.h"
#include "spare/core/time/time_providers.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
class Utilities : public EngineTest {
protected:
    std::vector<std::string> lines;
    void SetUp() override {
        EngineTest::SetUp();
        // The handler writes into lines through this and is added under _reader, which lives as
        // long as the fixture.
        onLogLine.Add(&_reader, [this](const LogLine& line) { lines.push_back(line.text); });
    }

private:
    Referable _reader;
};

// It sits in an unnamed namespace, yet the log tag is expected to hold the bare class name.
struct ArenaBoard {
    virtual ~ArenaBoard() = default;
};

class Lamp : public Referable {
public:
    int brightness = 0;
    int switches = 0;
    void Switch() { ++switches; }

private:
    std::string _maker = "Ann";
    int Watts() const { return 40; }
    // The lists are bases, public, protected and private members. The split matters: a private
    // lookup finds _maker and Watts but not brightness. The field switches is left out, so it
    // can't be reached by name.
    BOOST_DESCRIBE_CLASS(Lamp, (), (brightness, Switch), (), (_maker, Watts))
};
// Its own lists are empty, so whatever is found by name on a DeskLamp was found by way of its
// base.
class DeskLamp : public Lamp {
    BOOST_DESCRIBE_CLASS(DeskLamp, (Lamp), (), (), ())
};
}  // namespace

TEST(Lists, FindNeighbours) {
    const char *a = "a", *b = "b", *c = "c", *other = "x";
    std::vector<const char*> list{a, b, c}, empty;
    // A null current gives the first element in both directions. An unknown one also leads to the
    // first going forward, but going back to null, or to the last element in a loop.
    struct Case {
        const char *current, *next, *nextInLoop, *previous, *previousInLoop;
    } cases[] = {{a, b, b, nullptr, c},
                 {b, c, c, a, a},
                 {c, nullptr, a, b, b},
                 {nullptr, a, a, a, a},
                 {other, a, a, nullptr, c}};
    for (auto [current, next, nextInLoop, previous, previousInLoop] : cases) {
        EXPECT_EQ(GetNext(list, current), next);
        EXPECT_EQ(GetNext(list, current, true), nextInLoop);
        EXPECT_EQ(GetPrev(list, current), previous);
        EXPECT_EQ(GetPrev(list, current, true), previousInLoop);
        // An empty list hands back the current value itself, even one that was never in it.
        EXPECT_EQ(GetNext(empty, current), current);
    }
    // For numbers, 0 takes the place of null as the answer "none before".
    EXPECT_EQ(GetPrev(std::vector<int>{1, 2, 3}, 1), 0);
    // Here 0 is an element as well as the empty value; the one before it and the first of the list
    // are both 1.
    EXPECT_EQ(GetPrev(std::vector<int>{1, 0, 3}, 0), 1);
}

TEST(Lists, MoveRemoveAndSort) {
    // The target is a gap counted before the element is taken out: 0 to 2 puts a in front of c,
    // and 4 is the end. So 1 to 2 changes nothing, and a source of 4 or a target of 5 is out of
    // range and leaves the list alone.
    struct Case {
        int from, to;
        std::string result;
    } cases[] = {{0, 2, "bacd"}, {3, 1, "adbc"}, {0, 4, "bcda"}, {1, 1, "abcd"},
                 {1, 2, "abcd"}, {4, 0, "abcd"}, {0, 5, "abcd"}};
    for (const Case& c : cases) {
        std::vector<char> list{'a', 'b', 'c', 'd'};
        MoveIndex(list, c.from, c.to);
        EXPECT_EQ(std::string(list.begin(), list.end()), c.result) << c.from << " to " << c.to;
    }

    std::vector<int> list{1, 1, 2, 1};
    // By default the first match alone goes; the false further down removes the rest as well.
    RemoveIf(list, [](int i) { return i == 1; });
    EXPECT_THAT(list, ElementsAre(1, 2, 1));
    RemoveIf(
        list, [](int i) { return i == 1; }, false);
    EXPECT_THAT(list, ElementsAre(2));
    EXPECT_EQ(PopLast(list), 2);
    // The list is empty by now, so the given fallback comes back.
    EXPECT_EQ(PopLast(list, 7), 7);

    std::vector<std::string> names{"Cy", "ann", "Bo", "Al"};
    // The predicate says when x has to go behind y. It must be strict: with >= equal lengths would
    // count as out of order too.
    BubbleSort(names, [](auto& x, auto& y) { return x.size() > y.size(); });
    EXPECT_THAT(names, ElementsAre("Cy", "Bo", "Al", "ann")) << "equal ones keep their order";
    // The separator follows the last element too.
    EXPECT_EQ(ToStringWithSeparators(names, ", "), "Cy, Bo, Al, ann, ");
}

TEST(Lists, CompareAndCollect) {
    using Numbers = std::vector<int>;
    EXPECT_FALSE(CompareLists(Numbers{1, 2}, Numbers{2, 1}, true));
    EXPECT_TRUE(CompareLists(Numbers{1, 2}, Numbers{2, 1}, false));
    EXPECT_THAT(To1D(std::vector<Numbers>{{1, 2}, {3, 4}}), ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(Range(Numbers{1, 2, 3, 4}, 1, 2), ElementsAre(2, 3));
    EXPECT_THAT(Randomize(Numbers{1, 2, 3, 4}), testing::UnorderedElementsAre(1, 2, 3, 4));

    std::map<std::string, const char*> map{{"gone", nullptr}, {"here", "x"}};
    ClearNullValues(map);
    // The null for "not" is skipped and "new" is added. The calls chain on the same map; had the
    // inner one returned a copy, "new" would be lost and the size would be 1.
    SetIfNotNull(SetIfNotNull(map, "not", nullptr), "new", "y");
    EXPECT_EQ(map.size(), 2u);
}

TEST(Utils, FoldTextsIntoTheSameSeedEverywhere) {
    EXPECT_EQ(Utils::GetHashInt(""), 0);
    // The byte counts as 255 and not as -1, whether or not char is signed on the platform.
    EXPECT_EQ(Utils::GetHashInt("\xff"), 255);
    EXPECT_EQ(Utils::GetHashInt("\x01\x02"), 10);
    std::string hash = Utils::ComputeHash("abc");
    // This is the well-known SHA-256 digest of "abc", in capital hex digits.
    EXPECT_EQ(Utils::GetHashString(hash), "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
    EXPECT_EQ(Utils::GetHashInt(hash), -46) << "the sign is kept by the shift to the right";
}

TEST(Utils, ShuffleTheSameWayFromTheSameSeed) {
    std::vector<int> first(30), second(30);
    std::iota(first.begin(), first.end(), 0);
    second = first;
    Random one(5), two(5);
    Utils::Shuffle(one, first);
    // second is still sorted at this point, so the check has to stand before its shuffle.
    EXPECT_NE(first, second);
    Utils::Shuffle(two, second);
    EXPECT_EQ(first, second);
    // Equal next numbers show that both shuffles drew equally often, so code that goes on with the
    // generator stays in step.
    EXPECT_EQ(one.Next(), two.Next());
}

TEST(Utils, FindTheClosestByWholeDistances) {
    auto closest = [](std::vector<float> values) {
        // ClosestTo returns a pointer, null for an empty list; it is read here while values is
        // still alive.
        return *Utils::ClosestTo(
            values, [](float value) { return value; }, 10);
    };
    // Distances lose their fraction: 10.9 and 10.2 are both 0 away from 10, and the earlier one
    // wins. Likewise 13.7 and 13.5 are both 3 away, while 12.9 is 2 away.
    EXPECT_EQ(closest({20, 10.9f, 10.2f}), 10.9f);
    EXPECT_EQ(closest({13.7f, 13.5f, 12.9f}), 12.9f);
    EXPECT_EQ(closest({13.7f, 13.5f}), 13.7f);
    EXPECT_EQ(Utils::ClosestTo(
                  std::vector<float>(), [](float value) { return value; }, 1),
              nullptr);
}

TEST_F(Utilities, WriteNumbersAndColours) {
    // Thousands are parted by spaces and no exponent appears, however large or small the number.
    // The lowest int64_t is a case of its own because its positive counterpart doesn't fit the
    // type.
    struct Case {
        std::string text, expected;
    } cases[] = {
        {TextFormat::Number(0), "0"},
        {TextFormat::Number(999), "999"},
        {TextFormat::Number(1234567), "1 234 567"},
        {TextFormat::Number(-1000), "-1 000"},
        {TextFormat::Number(std::numeric_limits<int64_t>::min()), "-9 223 372 036 854 775 808"},
        {TextFormat::Number(1234.5f), "1 234.5"},
        {TextFormat::Number(-0.5), "-0.5"},
        {TextFormat::Number(0.00015), "0.00015"},
        {TextFormat::Number(1e16), "10 000 000 000 000 000"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.text, c.expected);

    EXPECT_EQ(FromHexToColor("FF8000"), (Color{1, 128 / 255.0f, 0, 1}));
    // 0.502 * 255 is about 128, which is 80 in hex; alpha isn't written.
    EXPECT_EQ(ToHexColor({1, 0.502f, 0, 0.3f}), "FF8000");
    // Small letters are no digits here: each f reports an error and adds nothing, so red is 0
    // while the 80 after it is still read.
    EXPECT_EQ(FromHexToColor("ff8000"), (Color{0, 128 / 255.0f, 0, 1}));
    EXPECT_THAT(TakeErrors(), ElementsAre("Unable to parse hex: f", "Unable to parse hex: f"));
    EXPECT_EQ(ToTex2D({1, 0, 0, 0.5f})->Pixels()[0], (Pixel{255, 0, 0, 128}));
}

TEST_F(Utilities, TellTheTime) {
    RealTimeProvider byDate;
    RealTimeProvider2 steady;
    EngineTimeProvider game;
    game.SetError(2);
    Time::SetScale(0.5f);
    // Two frames make 0.5006 real seconds. The game clock runs at half speed from its offset of 2:
    // 2 + 0.5006 / 2 = 2.2503.
    Frames(2, 0.2503);
    EXPECT_NEAR(byDate.CurrentTime(), 0.5006, 1e-5);
    EXPECT_FLOAT_EQ(steady.CurrentTime(), 0.5f);
    EXPECT_NEAR(game.CurrentTime(), 2.2503, 1e-5);
    // Setting the clock back an hour drags the date-based time to about -3600, while the steady
    // one must not notice.
    DateTime::SetClock(DateTime::UtcNow().AddHours(-1), {});
    EXPECT_LT(byDate.CurrentTime(), -3000);
    EXPECT_FLOAT_EQ(steady.CurrentTime(), 0.5f);
}

TEST_F(Utilities, LogWithTheClassInFront) {
    ArenaBoard board;
    // Without arguments the text isn't formatted, so the braces stay.
    ObjectExtensions::Log(board, "plain {0}");
    ObjectExtensions::LogWarn(board, "{0} of {1}", 2, "three");
    Frames(5);
    ObjectExtensions::DLogError(board, "late");
    {
        // The inner block ends the timer's life before the lines are compared. The frame lasts
        // 12.5 ms, which is reported as 12.
        PerformanceTimer timer("loading");
        Frames(1, 0.0125);
    }
    EXPECT_THAT(lines, ElementsAre("[ArenaBoard] plain {0}", "[ArenaBoard] 2 of three",
                                   "[ArenaBoard_105] late", "Profiled loading: 12.00ms"));
    TakeErrors();
}

TEST_F(Utilities, ReachMembersByName) {
    DeskLamp lamp;
    ReflectionExtensions::SetMemberValue("brightness", lamp, 7);
    // Switch is a method, so setting it calls it once and the 7 is ignored.
    ReflectionExtensions::SetMemberValue("Switch", lamp, 7);
    EXPECT_EQ(lamp.brightness, 7);
    EXPECT_EQ(lamp.switches, 1);
    EXPECT_EQ(ReflectionExtensions::GetPrivateFieldValue("_maker", lamp).As<std::string>(), "Ann");
    // brightness is found when set by name but is public, so this lookup gives None and an error.
    EXPECT_TRUE(ReflectionExtensions::GetPrivateFieldValue("brightness", lamp).IsNone());
    EXPECT_THAT(TakeErrors(), ElementsAre("Field not found! Name: brightness, searched in class: DeskLamp."));
    EXPECT_EQ(ReflectionExtensions::GetPrivatePropertyValue<int>("Watts", lamp).As<int>(), 40);
    EXPECT_TRUE(ReflectionExtensions::GetPrivatePropertyValue<int>("Volts", lamp).IsNone());
    EXPECT_THAT(TakeErrors(), ElementsAre("Property not found! Name: Volts, return value type: int, "
                                          "searched in class: DeskLamp."));
    // The base itself isn't among its derived types.
    EXPECT_THAT(Utils::FindAllDerivedTypes<Lamp>(), ElementsAre(&TypeOf<DeskLamp>()));
}

REGISTER(Lamp);
REGISTER(DeskLamp);

// Both sides of a duel shuffle with a number that they drew, and that number may be 0.
TEST(Shuffling, IsAlikeForEqualSeeds) {
    for (int seed : {0, 1, -7}) {
        std::vector<int> sorted(50);
        std::iota(sorted.begin(), sorted.end(), 0);
        std::vector<int> a = sorted, b = sorted;
        Utils::Shuffle(a, seed);
        Utils::Shuffle(b, seed);
        EXPECT_EQ(a, b) << seed;
        EXPECT_NE(a, sorted) << seed;
        EXPECT_THAT(a, testing::UnorderedElementsAreArray(sorted));
    }
}

TEST(Signatures, AreWrittenInCapitals) {
    // The key comes first; with the two swapped the digest would differ.
    EXPECT_EQ(Utils::HMACMD5("key", "The quick brown fox jumps over the lazy dog"),
              "80070713463E7749B90C2DC24911E275");
}
