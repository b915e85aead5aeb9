/*
 * Pins the seeded generator to known numbers, then checks its ranges, its spread and how much
 * neighbouring seeds differ. The last two tests turn to the shared generator and to Guids, whose
 * state outlives a call, and seed them twice to get the same results again.
 */
#include "base/random.h"
#include <gtest/gtest.h>
#include <climits>
#include <set>
#include "base/guid.h"

// Two sides of a duel may run different versions: these numbers must never change.
TEST(Random, GivesTheSameNumbersForASeedForEver) {
    Random random(42);
    // Braces evaluate the three calls from left to right; as arguments of a function they could
    // run in any order.
    int32_t first[] = {random.Next(), random.Next(100), random.Next(-5, 5)};
    EXPECT_EQ(first[0], 737213788);
    EXPECT_EQ(first[1], 95);
    EXPECT_EQ(first[2], -1);
    // The hexadecimal form names the double exactly, to its last bit.
    EXPECT_EQ(random.NextDouble(), 0x1.13e5dec6f8fd8p-4);
}

TEST(Random, UsesOneDrawACallWhateverTheRange) {
    Random one(7), other(7);
    // A range with one possible result still costs a draw. Two calls on each side therefore leave
    // both generators at the same point, and their third numbers agree.
    EXPECT_EQ(one.Next(3, 3), 3);
    EXPECT_EQ(one.Next(0), 0);
    other.NextDouble();
    other.Next();
    EXPECT_EQ(one.Next(), other.Next());
    EXPECT_THROW(one.Next(4, 3), std::out_of_range);
}

TEST(Random, FillsEveryRangeEvenly) {
    Random random(0);
    int counts[6] = {};
    // The upper end is excluded: the results -2 to 3 go to the counts 0 to 5.
    for (int i = 0; i < 60000; ++i) ++counts[random.Next(-2, 4) + 2];
    for (int count : counts) EXPECT_NEAR(count, 10000, 400);  // more than 4 standard deviations
    bool negative = false, positive = false;
    // The width of this range doesn't fit an int, so a plain signed subtraction would overflow.
    for (int i = 0; i < 100; ++i) (random.Next(INT_MIN, INT_MAX) < 0 ? negative : positive) = true;
    EXPECT_TRUE(negative && positive);
}

TEST(Random, TellsNeighbouringSeedsApartAtOnce) {
    std::set<int32_t> firsts;
    int high = 0;
    for (int seed = -500; seed < 500; ++seed) {
        int32_t first = Random(seed).Next();
        firsts.insert(first);
        high += first > INT_MAX / 2;
    }
    EXPECT_EQ(firsts.size(), 1000u);
    // For 1000 fair halves the standard deviation is about 16, so 70 is more than 4 of them.
    EXPECT_NEAR(high, 500, 70);
}

TEST(Random, SharesOneForLooks) {
    SharedRandom::Seed(3);
    float first = SharedRandom::Value();
    for (int i = 0; i < 1000; ++i) {
        float value = SharedRandom::Range(-0.1f, 0.7f);
        EXPECT_TRUE(value >= -0.1f && value <= 0.7f);
        EXPECT_LE(SharedRandom::InsideCircle().Length(), 1.000001f);
        EXPECT_LE(SharedRandom::InsideSphere().Length(), 1.000001f);
    }
    SharedRandom::Seed(3);
    EXPECT_EQ(SharedRandom::Value(), first);
}

TEST(Guids, AreFreshUnlessATestSeedsThem) {
    EXPECT_NE(Guid::New(), Guid::New());
    Guid::SeedForTests(1);
    Guid guid = Guid::New();
    std::string text = ToText(guid);
    ASSERT_EQ(text.size(), 36u);
    for (size_t dash : {8, 13, 18, 23}) EXPECT_EQ(text[dash], '-') << text;
    // This is the version digit of a UUID, and 4 means a random one.
    EXPECT_EQ(text[14], '4') << text;
    Guid::SeedForTests(1);
    EXPECT_EQ(Guid::New().Hash(), guid.Hash());
    // The seed starts a sequence, so the next Guid differs from the first.
    EXPECT_NE(Guid::New().Hash(), guid.Hash());
}
