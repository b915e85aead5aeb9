/*
 * Feeds raw touches, buttons and keys to Input and checks what a game sees of them frame by frame.
 * Fed events wait until the next App::Frame, so each test feeds first, then steps, then asks.
 * Presses and releases that fall into the same frame are spread over the following ones, so that
 * none is lost.
 */
#include "engine/app/input.h"
#include <gmock/gmock.h>
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
class Fingers : public EngineTest {
protected:
    // One frame later: "0 Began", "1 Moved".
    std::vector<std::string> Next() {
        // Indexed by the value of TouchPhase, so the names must stay in the order of that enum.
        constexpr const char* phases[] = {"Began", "Moved", "Stationary", "Ended", "Cancelled"};
        App::Frame(0.01);
        std::vector<std::string> seen;
        for (const Touch& touch : Input::Touches())
            seen.push_back(std::to_string(touch.id) + " " + phases[int(touch.phase)]);
        return seen;
    }
};
}  // namespace

TEST_F(Fingers, TakeTheLowestFreeNumber) {
    Input::FeedTouch(700, TouchPhase::Began, {1, 1});
    Input::FeedTouch(12, TouchPhase::Began, {2, 2});
    EXPECT_THAT(Next(), ElementsAre("0 Began", "1 Began"));
    Input::FeedTouch(700, TouchPhase::Ended, {1, 1});
    Input::FeedTouch(12, TouchPhase::Moved, {3, 2});
    EXPECT_THAT(Next(), ElementsAre("0 Ended", "1 Moved"));
    Input::FeedTouch(9, TouchPhase::Began, {4, 4});
    // The new finger reuses the 0 that was freed, but stands behind the older one: the list is in
    // the order of arrival, not of numbers.
    EXPECT_THAT(Next(), ElementsAre("1 Stationary", "0 Began"));
}

TEST_F(Fingers, ShowTapsShorterThanAFrameOneAfterTheOther) {
    const double fedAt = Time::SinceStart();
    // Both taps are fed before any frame runs. They take four frames to show: began, ended, began,
    // ended.
    for (int tap = 0; tap < 2; ++tap) {
        Input::FeedPointer({5, 5});
        Input::FeedButton(PointerButton::Left, true);
        Input::FeedPointer({50, 5});
        Input::FeedButton(PointerButton::Left, false);
    }
    for (int tap = 0; tap < 2; ++tap) {
        EXPECT_THAT(Next(), ElementsAre("0 Began"));
        EXPECT_EQ(Input::PointerPosition(), (Vector2{5, 5})) << "where it was pressed";
        // The time of feeding, even for the second tap, which is shown two frames later.
        EXPECT_EQ(Input::EarliestTime(), fedAt);
        EXPECT_TRUE(Input::IsButtonDown() && Input::IsButtonHeld() && !Input::IsButtonUp());
        EXPECT_THAT(Next(), ElementsAre("0 Ended"));
        EXPECT_EQ(Input::PointerPosition(), (Vector2{50, 5}));
        EXPECT_TRUE(!Input::IsButtonDown() && !Input::IsButtonHeld() && Input::IsButtonUp());
    }
    EXPECT_THAT(Next(), ElementsAre());
    EXPECT_FALSE(Input::IsButtonUp());
}

TEST_F(Fingers, AreCancelledWhenTheFocusIsLost) {
    Input::FeedTouch(1, TouchPhase::Began, {});
    Input::FeedButton(PointerButton::Right, true);
    Next();
    EXPECT_TRUE(Input::IsButtonHeld(PointerButton::Right));
    App::SetFocused(false);
    // The right button is lifted too, but only the touch appears in the list.
    EXPECT_THAT(Next(), ElementsAre("0 Cancelled"));
    EXPECT_TRUE(Input::IsButtonUp() && Input::IsButtonUp(PointerButton::Right));
    // The system may still report the end of a finger that was cancelled; it must not show up a
    // second time.
    Input::FeedTouch(1, TouchPhase::Ended, {});
    EXPECT_THAT(Next(), ElementsAre());
}

TEST_F(Fingers, PressKeysAndButtonsAgainWithoutLosingTheHold) {
    Input::FeedKey("Escape", true);
    Next();
    EXPECT_TRUE(Input::IsKeyDown("Escape") && !Input::IsKeyDown("A"));
    Input::FeedKey("Escape", false);
    Input::FeedKey("Escape", true);  // between two frames
    Next();
    // The release comes first and the new press waits for the next frame, so a game sees both
    // edges.
    EXPECT_TRUE(Input::IsKeyUp("Escape") && !Input::IsKeyDown("Escape"));
    Next();
    EXPECT_TRUE(Input::IsKeyDown("Escape") && !Input::IsKeyUp("Escape"));
    Next();
    EXPECT_TRUE(!Input::IsKeyDown("Escape") && !Input::IsKeyUp("Escape"));
}
