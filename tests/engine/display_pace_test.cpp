/*
 * Simulates displays whose real refresh rate may be below the one they report, and checks that the
 * pace settles on as many pictures as they can show.
 */
#include "engine/app/display_pace.h"
#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(DisplayPace, FindsTheRateOfADisplayThatIsSlowerThanTold) {
    struct Case {
        int told, real, pictures;  // a second
    } cases[] = {{60, 60, 60},  {144, 144, 72}, {120, 60, 60}, {144, 60, 60},
                 {240, 60, 60}, {240, 120, 60}, {120, 48, 48}, {60, 30, 30}};
    for (auto [told, real, pictures] : cases) {
        DisplayPace pace(told / DisplayPace::leastRate, told);
        // MustSpeedUp may change Refreshes(), so count and interval are taken anew for each
        // picture.
        for (int second = 0; second < 5; ++second)
            for (int picture = 0; picture < real / pace.Refreshes(); ++picture)
                pace.MustSpeedUp(4ms, 1000ms * pace.Refreshes() / real);
        EXPECT_EQ(real / pace.Refreshes(), pictures) << told << " told, " << real << " real";
        EXPECT_LE(pace.FrameTime() * pictures, 1000ms) << "the timer holds no picture back";
    }
}

// At 144 refreshes a second, pictures that came when they like would stand for two or three of them in turn.
TEST(DisplayPace, ForgivesAFewLatePicturesAndAGameThatIsSlowItself) {
    DisplayPace pace(2, 144);
    for (int i = 0; i < 200; ++i) EXPECT_FALSE(pace.MustSpeedUp(4ms, i % 20 == 0 ? 14ms : 50ms));
    // The 25 ms exceed the 13.9 ms that two refreshes take, so the long interval doesn't speak
    // against the display.
    for (int i = 0; i < 200; ++i) EXPECT_FALSE(pace.MustSpeedUp(25ms, 28ms));
}
