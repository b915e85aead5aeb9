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
        for (int second = 0; second < 5; ++second)
            for (int picture = 0; picture < real / pace.Refreshes(); ++picture)
                pace.MustSpeedUp(1000ms * pace.Refreshes() / real);
        EXPECT_EQ(real / pace.Refreshes(), pictures) << told << " told, " << real << " real";
        EXPECT_LE(pace.FrameTime() * pictures, 1000ms) << "the timer holds no picture back";
    }
}

TEST(DisplayPace, ForgivesAFewLatePictures) {
    DisplayPace pace(2, 120);
    for (int i = 0; i < 200; ++i) EXPECT_FALSE(pace.MustSpeedUp(i % 20 == 0 ? 16ms : 50ms));
    EXPECT_EQ(pace.Refreshes(), 2);
}
