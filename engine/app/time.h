#pragma once
#include <cstdint>

// The clocks of the running frame. Everything the game shows or waits for uses them, so a test can set them.
struct Time {
    static double Now();           // game time in seconds: scaled, stands still at scale 0
    static float Delta();          // game time of this frame; inside a fixed step that step's length
    static float UnscaledDelta();  // real time of this frame
    static float FixedStep();      // length of a fixed step, 0.02 unless set
    static void SetFixedStep(float seconds);
    static float Scale();
    static void SetScale(float scale);
    static int64_t Frame();
    static double SinceStart();  // real seconds since the start, read at the call; headless, the frames' sum
    static constexpr double rounding = 1e-5;  // seconds by which a sum of frames may miss a time
};
