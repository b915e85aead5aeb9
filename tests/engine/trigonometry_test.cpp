/*
 * Checks sine, cosine and angle functions in degrees, first where the result must be exact, then
 * over a sweep against long double references.
 */
#include "base/math/trigonometry.h"
#include <gtest/gtest.h>
#include <cmath>

TEST(Trigonometry, IsExactWhereItCanBe) {
    // 3.6e15 is 1e13 whole turns, and with 90 added it still fits a double exactly, so the last
    // case must equal that of 90.
    struct Case {
        double degrees, sin, cos;
    } cases[] = {
        {0, 0, 1},
        {90, 1, 0},
        {180, 0, -1},
        {270, -1, 0},
        {-90, -1, 0},
        {360, 0, 1},
        {30, 0.5, CosDegrees(-30)},
        {150, 0.5, -CosDegrees(30)},
        {60, CosDegrees(30), 0.5},
        {45, std::sqrt(0.5), std::sqrt(0.5)},
        {3.6e15 + 90, 1, 0},
    };
    for (auto [degrees, sin, cos] : cases) {
        EXPECT_EQ(SinDegrees(degrees), sin) << degrees;
        EXPECT_EQ(CosDegrees(degrees), cos) << degrees;
        // EXPECT_EQ takes -0 for 0, so the sign of a zero is checked apart.
        EXPECT_FALSE(sin == 0 && std::signbit(SinDegrees(degrees))) << degrees;
    }
    EXPECT_TRUE(std::isnan(SinDegrees(INFINITY)));
    for (double angle = -135; angle <= 180; angle += 45)
        EXPECT_EQ(AngleOf(CosDegrees(angle), SinDegrees(angle)), angle);
    EXPECT_EQ(AngleOf(0, 0), 0);
}

TEST(Trigonometry, IsAsGoodAsADouble) {
    double worst = 0, worstAngle = 0;
    for (double degrees = -400; degrees < 400; degrees += 0.0137) {
        long double x = std::remainder(degrees, 360.0) * 3.14159265358979323846264338L / 180;
        worst = std::max({worst, double(std::abs(SinDegrees(degrees) - std::sin(x))),
                          double(std::abs(CosDegrees(degrees) - std::cos(x)))});
        double angle = AngleOf(3 * std::cos(x), 3 * std::sin(x));
        // Angles may differ by whole turns: for 320 AngleOf gives about -40, and the remainder of
        // -360 is 0.
        worstAngle = std::max(worstAngle, std::abs(std::remainder(angle - degrees, 360)));
    }
    EXPECT_LT(worst, 2.5e-16);
    EXPECT_LT(worstAngle, 1e-13);
}
