/*
 * Feeds touches and mouse input to a pointer controller and compares the events it sends, in their
 * order. The fixture writes each event down as a short text, and a test takes the list after every
 * step, so an extra event fails as surely as a lacking one. Steps last 0.06 s, which matters
 * because drags, holds and swipes depend on time as well as distance. Screen size and density are
 * fixed, so distances in pixels have a known physical length.
 */
#include <gmock/gmock.h>
#include "core/pointer_controller.h"
#include "engine/app/input.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Pointer = PointerController::Pointer;

namespace {
// An interface that is one button on the left half of the screen.
struct TestController : PointerController {
    Ref<Object> button;
    std::vector<Ref<Object>> ElementsUnder(Vector2 point) const override {
        // Hits the button left of x = 600, half the screen's width, at any height.
        return point.x < 600 ? std::vector{button} : std::vector<Ref<Object>>{};
    }
};

class Pointers : public EngineTest {
protected:
    TestController* controller = nullptr;
    std::vector<std::string> told;

    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(1200, 1600, 200);  // a diagonal of 10 inches
        controller = Object::Create("Pointers")->Add<TestController>();
        controller->button = Object::Create("Button");
        Frames(2);
        Listen("down", controller->onPointerDown);
        Listen("main down", controller->onMainPointerDown);
        Listen("hold", controller->onPointerHold);
        Listen("drag start", controller->onPointerDragStart);
        Listen("main drag start", controller->onMainPointerDragStart);
        Listen("drag", controller->onPointerDragMove);
        Listen("drag stop", controller->onPointerDragStop);
        Listen("up", controller->onPointerUp);
        Listen("swipe", controller->onPointerSwipeGesture);
        Listen("horizontal", controller->onPointerSwipeHorizontalGesture);
        auto pinch = [this](std::string name) {
            return [this, name](int, Vector2 a, int, Vector2 b) {
                // Notes the distance between the two fingers in whole pixels, so 300 means 300
                // pixels apart.
                told.push_back(name + " " + std::to_string(int((a - b).Length())));
            };
        };
        controller->onPointerPinchStart.Add(&_ear, pinch("pinch start"));
        controller->onPointerPinchMove.Add(&_ear, pinch("pinch"));
    }
    void Listen(std::string name, PointerController::PointerEvent& event) {
        event.Add(&_ear, [this, name](Pointer* pointer) {
            // The main pointer is noted without a number and others with their ID, as in "down 1".
            told.push_back(name + (pointer->IsMain() ? "" : " " + std::to_string(pointer->ID())));
        });
    }
    void Touch(TouchPhase phase, Vector2 position, long finger = 100) {
        Input::FeedTouch(finger, phase, position);
        // One frame for each touch, so every phase is handled by itself and time moves on by 0.06
        // s.
        Frames(1, 0.06);
    }
    // Empties the list as well, so the next check sees only what came after this one.
    std::vector<std::string> TakeTold() { return std::exchange(told, {}); }

private:
    Referable _ear;
};
}  // namespace

TEST_F(Pointers, DragOnceTheyAreFarAndLongEnough) {
    Touch(TouchPhase::Began, {500, 500});
    EXPECT_THAT(TakeTold(), ElementsAre("main down", "down"));
    // 20 pixels are far enough, but only one step has passed since the touch began.
    Touch(TouchPhase::Moved, {520, 500});
    EXPECT_THAT(TakeTold(), IsEmpty()) << "too early";
    // The distance counts from where the touch began, not along its path: 10 pixels are too few,
    // 10.5 enough.
    Touch(TouchPhase::Moved, {510, 500});
    EXPECT_THAT(TakeTold(), IsEmpty()) << "too near";
    Touch(TouchPhase::Moved, {510.5f, 500});
    EXPECT_THAT(TakeTold(), ElementsAre("main drag start", "drag start"));

    Ref<Pointer> dragged;
    controller->onPointerDragMove.Add(controller, [&](Pointer* pointer) {
        // The delta is the way since the last frame, from 500 to 530, not since the touch began.
        EXPECT_EQ(pointer->MoveDelta(), (Vector2{0, 30}));
        // The controller looks at this flag again within the same frame, so the pointer starts a
        // second drag at once.
        pointer->isDragging = false;
        dragged = pointer;
    });
    Touch(TouchPhase::Moved, {510.5f, 530});
    EXPECT_THAT(TakeTold(), ElementsAre("drag", "main drag start", "drag start"))
        << "a listener has cleared it";
    EXPECT_EQ(controller->ActivePointersNumber(), 1);
    // The touch is 0.24 s old here. The seven frames bring it to 0.30, 0.36 and so on up to 0.66
    // s, and only the last three, from 0.54 s, are past half a second. The resting finger sends no
    // drag.
    Frames(7, 0.06);
    EXPECT_THAT(TakeTold(), ElementsAre("hold", "hold", "hold")) << "after half a second";
    EXPECT_TRUE(dragged);
    Touch(TouchPhase::Ended, {700, 530});
    EXPECT_THAT(TakeTold(), ElementsAre("drag stop", "up")) << "too slow for a swipe";
    // The pointer is gone once its finger is lifted, so a listener that keeps one needs a Ref,
    // which then turns empty.
    EXPECT_FALSE(dragged);
}

TEST_F(Pointers, SwipeWhenTheyAreFast) {
    struct Case {
        Vector2 way;
        // A swipe is also horizontal if it goes further sideways than up or down, to either side.
        // Nine pixels are too short for a swipe.
        std::vector<std::string> gestures;
    } cases[] = {{{200, 100}, {"horizontal", "swipe"}},
                 {{-200, -100}, {"horizontal", "swipe"}},
                 {{100, 200}, {"swipe"}},
                 {{0, -50}, {"swipe"}},
                 {{9, 0}, {}}};
    for (const Case& c : cases) {
        Touch(TouchPhase::Began, {700, 700});
        TakeTold();
        Touch(TouchPhase::Ended, Vector2{700, 700} + c.way);
        std::vector<std::string> expected = c.gestures;
        // A drag stop comes with every release, even if no drag has started.
        expected.insert(expected.end(), {"drag stop", "up"});
        EXPECT_EQ(TakeTold(), expected) << c.way.x << ", " << c.way.y;
    }
}

TEST_F(Pointers, PinchWithTwoFingers) {
    Touch(TouchPhase::Began, {300, 500}, 1);
    Touch(TouchPhase::Began, {500, 500}, 2);
    EXPECT_THAT(TakeTold(), ElementsAre("main down", "down", "down 1"));
    Touch(TouchPhase::Moved, {280, 500}, 1);
    Touch(TouchPhase::Moved, {580, 500}, 2);
    // A pinch starts only when the second finger drags too, and is told before that finger's own
    // drag start. The distance is 580 - 280 = 300.
    EXPECT_THAT(TakeTold(), ElementsAre("main drag start", "drag start", "pinch start 300", "drag start 1"));
    Touch(TouchPhase::Moved, {680, 500}, 2);
    // Only the finger that moved sends a drag, but the pinch is measured between both: 680 - 280 =
    // 400.
    EXPECT_THAT(TakeTold(), ElementsAre("pinch 400", "drag 1"));
    // Losing the focus lifts all fingers, though no end of a touch was fed. The order and any
    // further events are left open.
    App::SetFocused(false);
    Frames(1);
    EXPECT_EQ(controller->ActivePointersNumber(), 0);
    EXPECT_THAT(TakeTold(), testing::IsSupersetOf({"up", "up 1"}));
}

TEST_F(Pointers, KnowWhatInterfaceTheyHit) {
    controller->onPointerUp.Add(controller, [&](Pointer* pointer) {
        EXPECT_TRUE(pointer->wasOverUIOnPhaseBegin);
        EXPECT_FALSE(pointer->wasOverUIOnPhaseEnd);
        // The button is still listed after the finger has left it.
        EXPECT_THAT(pointer->uiObjectsHit, ElementsAre(controller->button));
    });
    Touch(TouchPhase::Began, {10, 10});
    Touch(TouchPhase::Ended, {900, 10});
    // The checks above run only inside the listener, so this makes sure that it was called.
    EXPECT_THAT(TakeTold(), testing::Contains("up"));
}

TEST_F(Pointers, ComeFromTheMouseToo) {
    float scrolled = 0;
    controller->onPointerScrollEvent.Add(controller, [&](float steps) { scrolled += steps; });
    Input::FeedPointer({50, 60});
    Input::FeedWheel(-2);
    Frames(1);
    // A mouse that moves or scrolls without a pressed button is no pointer and sends only the
    // scroll event.
    EXPECT_THAT(TakeTold(), IsEmpty());
    EXPECT_EQ(scrolled, -2);
    Input::FeedButton(PointerButton::Left, true);
    Input::FeedWheel(3);
    Frames(1);
    // The steps add up over both frames: -2 + 3 = 1.
    EXPECT_EQ(scrolled, 1) << "also while the button is held";
    Input::FeedButton(PointerButton::Left, false);
    Frames(1);
    EXPECT_THAT(TakeTold(), ElementsAre("main down", "down", "drag stop", "up"));
}

TEST_F(Pointers, AreActiveAsLongAsAFingerIsDownButAMouseOnlyWhenItIsPressed) {
    for (bool isMouse : {false, true}) {
        double before = controller->LastActivityTime();
        isMouse ? Input::FeedButton(PointerButton::Left, true)
                : Input::FeedTouch(100, TouchPhase::Began, {500, 500});
        Frames(1, 0.06);
        double pressed = controller->LastActivityTime();
        EXPECT_GT(pressed, before);
        Frames(2, 0.06);
        // After two frames at rest a mouse still shows the time of its press, while a finger has
        // moved it on.
        EXPECT_EQ(controller->LastActivityTime() == pressed, isMouse);
        isMouse ? Input::FeedButton(PointerButton::Left, false)
                : Input::FeedTouch(100, TouchPhase::Ended, {500, 500});
        // Lets the release pass, so that the next round starts without a pointer.
        Frames(2);
    }
}

TEST_F(Pointers, DragOnWhileAMouseIsHeldStillButNotAFinger) {
    auto dragsAtRest = [&] {
        // The first two frames let the movement take effect and the drag start. Only drags from
        // the two frames after that are counted.
        Frames(2, 0.06);
        TakeTold();
        Frames(2, 0.06);
        return std::ranges::count(told, "drag");
    };
    Touch(TouchPhase::Began, {500, 500});
    Touch(TouchPhase::Moved, {600, 500});
    EXPECT_EQ(dragsAtRest(), 0);
    Touch(TouchPhase::Ended, {600, 500});

    Input::FeedPointer({500, 500});
    Input::FeedButton(PointerButton::Left, true);
    Frames(1, 0.06);
    Input::FeedPointer({600, 500});
    // One drag for each of the two counted frames, though the mouse no longer moves.
    EXPECT_EQ(dragsAtRest(), 2);
    Input::FeedButton(PointerButton::Left, false);
    Frames(2);
}
