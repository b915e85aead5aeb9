/*
 * Checks that PerRun values and the input start afresh when the app is stopped and started again
 * in one process.
 */
#include "engine/app/per_run.h"
#include <gmock/gmock.h>
#include "engine/app/input.h"
#include "tests/engine/engine_test.h"

namespace {
PerRun<int> level = -1;
PerRun<std::vector<int>> scores{{1, 2}};
}  // namespace

using Runs = EngineTest;

TEST_F(Runs, LeaveNothingToTheNextOne) {
    ++level;
    // Raised from -1 to 0, then left at 7 for the restart to undo.
    EXPECT_EQ(std::exchange(level, 7), 0);
    scores.push_back(3);
    Input::FeedTouch(1, TouchPhase::Began, {10, 10});
    Input::FeedKey("Escape", true);
    Frames(1);
    App::Stop();
    App::Start({.headless = true});
    EXPECT_EQ(level, -1);
    EXPECT_THAT(scores, testing::ElementsAre(1, 2));
    Frames(1);
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_FALSE(Input::IsKeyHeld("Escape"));
}
