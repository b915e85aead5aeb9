/*
 * Checks eases, curves and gradients as plain functions, then the tweens that use them to change
 * objects over time. A tween is started by a call such as MoveTo, refined by chained calls, and
 * moved on by App::Frame. The tests step frames of chosen lengths and compare the object with
 * values worked out by hand. Callbacks add to a shared list, which shows what was completed and in
 * which order.
 */
#include <gmock/gmock.h>
#include <cmath>
#include "engine/draw/drawable.h"
#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "engine/objects/routine.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::FloatEq;
using testing::FloatNear;
using testing::HasSubstr;

TEST(Eases, FollowTheirFormulas) {
    // InBack goes below 0 and OutBack and OutElastic above 1, so results must not be clamped.
    struct Case {
        Ease ease;
        float atQuarter, atHalf;
    } cases[] = {
        {Ease::Linear, 0.25f, 0.5f},
        {Ease::InQuad, 0.0625f, 0.25f},
        {Ease::InCubic, 0.015625f, 0.125f},
        {Ease::InQuart, 0.00390625f, 0.0625f},
        {Ease::InBack, -0.0641365f, -0.0876975f},
        {Ease::OutQuad, 0.4375f, 0.75f},
        {Ease::OutCubic, 0.578125f, 0.875f},
        {Ease::OutSine, 0.3826834f, 0.7071068f},
        {Ease::OutBack, 0.8174096f, 1.0876975f},
        {Ease::OutElastic, 0.9116117f, 1.015625f},
        {Ease::OutBounce, 0.4726563f, 0.765625f},
        {Ease::InOutQuad, 0.125f, 0.5f},
        {Ease::InOutCubic, 0.0625f, 0.5f},
        {Ease::InOutBack, -0.0996818f, 0.5f},
        {Ease::InOutBounce, 0.1171875f, 0.5f},
    };
    for (auto [ease, atQuarter, atHalf] : cases) {
        EXPECT_NEAR(Eased(ease, 0.25f), atQuarter, 1e-6) << int(ease);
        EXPECT_NEAR(Eased(ease, 0.5f), atHalf, 1e-6) << int(ease);
        EXPECT_EQ(Eased(ease, 0), 0) << int(ease);
        EXPECT_EQ(Eased(ease, 1), 1) << int(ease);
        // The ends are checked exactly above, which a special case for 1 could satisfy; this shows
        // that the formula itself arrives there.
        EXPECT_NEAR(Eased(ease, 0.9999f), 1, 2e-3) << int(ease) << " ends without a jump";
    }
}

TEST(Curves, PassThroughTheirKeysWithTheirSlopes) {
    // On [0, 2] this is x^2, whose slopes are 0 and 4; then a step to 1 that holds.
    Curve curve{{{0, 0, 0, 0}, {2, 4, 4, 0}, {2, 1, 0, 0}, {4, 1, 0, 0}}};
    struct Case {
        float time, value;
    } cases[] = {{-1, 0}, {0.5f, 0.25f}, {1.5f, 2.25f}, {2, 1}, {3, 1}, {9, 1}};
    for (auto [time, value] : cases) EXPECT_FLOAT_EQ(curve.At(time), value) << "at " << time;

    // Leaves only the x^2 part, with a period of 2: 5 becomes 1, and -0.5 becomes 1.5, whose
    // square is 2.25.
    curve.keys.resize(2);
    curve.repeats = true;
    EXPECT_FLOAT_EQ(curve.At(5), 1);
    EXPECT_FLOAT_EQ(curve.At(-0.5f), 2.25f);
    EXPECT_EQ(Curve{}.At(1), 0);
}

TEST(Gradients, BlendTheColorsOfTheirKeys) {
    Gradient gradient{{{0.2f, {1, 0, 0, 1}}, {0.6f, {0, 0, 1, 0}}}};
    EXPECT_EQ(gradient.At(0), (Color{1, 0, 0, 1}));
    // 0.3 is a quarter of the way from 0.2 to 0.6. Outside the keys the color of the nearest one
    // holds.
    EXPECT_NEAR(gradient.At(0.3f).b, 0.25f, 1e-6);
    EXPECT_NEAR(gradient.At(0.3f).a, 0.75f, 1e-6);
    EXPECT_EQ(gradient.At(1), (Color{0, 0, 1, 0}));
}

namespace {
class Tweening : public EngineTest {
protected:
    Object* ball = nullptr;
    std::vector<std::string> done;

    void SetUp() override {
        EngineTest::SetUp();
        ball = Object::Create("Ball");
    }
    // Takes the text by value, as the callback outlives the call that made it.
    auto Note(std::string what) {
        return [this, what] { done.push_back(what); };
    }
};
}  // namespace

TEST_F(Tweening, MovesThingsInTheGivenTime) {
    ball->SetPosition({1, 0});
    MoveTo(ball, {3, 4}, 0.2f).OnDone(Note("there"));
    Frames(5, 0.02);
    EXPECT_THAT(ball->Position().x, FloatNear(2, 1e-4));
    EXPECT_THAT(done, ElementsAre());
    Frames(5, 0.02);  // ten frames of 0.02 make 0.2, whatever their float sum is
    EXPECT_EQ(ball->Position(), Vector3(3, 4));
    EXPECT_THAT(done, ElementsAre("there"));
}

TEST_F(Tweening, ReadsTheStartWhenTheDelayIsOver) {
    MoveTo(ball, {4, 0}, 1).After(0.5f);
    // Takes no time but has a delay, so its end value must not show before the delay is over.
    ValueTo(ball, 0, 1, 0, [this](float x) { ball->SetLocalScale({x, x, x}); }).After(0.5f);
    EXPECT_EQ(ball->LocalScale().x, 0) << "put back from the end to the start";
    Frames(1, 0.4);
    ball->SetPosition({2, 0});
    Frames(1, 0.1);
    EXPECT_EQ(ball->Position().x, 2);
    EXPECT_EQ(ball->LocalScale().x, 1);
    Frames(1, 0.5);
    // Halfway from 2, where the ball was put during the delay, to 4. A start read at the call
    // would have given 2.
    EXPECT_THAT(ball->Position().x, FloatEq(3));
}

TEST_F(Tweening, SetsTheValueAtOnceWhenItTakesNoTime) {
    Tween tween = ScaleTo(ball, {2, 2, 1}, 0).OnDone(Note("grown"));
    EXPECT_EQ(ball->LocalScale(), Vector3(2, 2, 1));
    // The callback is attached to a tween that has already set its value, so completion has to
    // wait for the next frame.
    EXPECT_THAT(done, ElementsAre()) << "never inside the call";
    EXPECT_FALSE(tween.IsDone());
    Frames(1);
    EXPECT_THAT(done, ElementsAre("grown"));
    EXPECT_TRUE(tween.IsDone());
}

TEST_F(Tweening, LetsTheLaterOneOfTwoWin) {
    MoveLocalTo(ball, {10, 0}, 1).OnDone(Note("first"));
    MoveLocalTo(ball, {0, 10}, 0.5f).OnDone(Note("second"));
    Frames(1, 0.25);
    // Both tweens run, and the later one writes last: halfway to (0, 10).
    EXPECT_EQ(ball->LocalPosition(), Vector3(0, 5));
    Frames(1, 0.25);
    EXPECT_EQ(ball->LocalPosition(), Vector3(0, 10));
    Frames(1, 0.5);
    // The first isn't cancelled by the second and still completes, after its full second.
    EXPECT_THAT(done, ElementsAre("second", "first"));
}

TEST_F(Tweening, CompletesOnInactiveObjectsButNotOnDestroyedOnes) {
    // Three cases in one: the ball goes inactive but its move completes, the callback of the
    // destroyed object is dropped, and so is the cancelled one.
    Object* gone = Object::Create("Gone");
    MoveTo(ball, {1, 0}, 0.1f).OnDone(Note("ball"));
    CallAfter(gone, 0.1f, Note("gone"));
    Tween cancelled = CallAfter(ball, 0.1f, Note("cancelled"));
    ball->SetActive(false);
    gone->DestroyNow();
    cancelled.Cancel();
    Frames(3, 0.1);
    EXPECT_THAT(done, ElementsAre("ball"));
}

TEST_F(Tweening, RepeatsAndReturns) {
    // A count of -1 goes on without end. One ping-pong adds the way back, so after 5 quarters it
    // is at 0.75 again; an endless repeat starts over and is at 0.25. A repeat of 1 plays once.
    struct Case {
        int pingPong, repeat;
        float after3, after5;  // quarters of the way
    } cases[] = {{0, 0, 0.75f, 1},
                 {-1, 0, 0.75f, 0.75f},
                 {1, 0, 0.75f, 0.75f},
                 {0, -1, 0.75f, 0.25f},
                 {0, 1, 0.75f, 1}};
    for (auto [pingPong, repeat, after3, after5] : cases) {
        ball->SetLocalAngle(0);
        Tween tween = TurnTo(ball, 90, 1).OnDone(Note("done"));
        // Zero stands for not calling it at all, which is the plain tween.
        if (pingPong) tween.PingPong(pingPong);
        if (repeat) tween.Repeat(repeat);
        Frames(3, 0.25);
        EXPECT_FLOAT_EQ(ball->LocalAngle(), 90 * after3) << pingPong << repeat;
        Frames(2, 0.25);
        EXPECT_FLOAT_EQ(ball->LocalAngle(), 90 * after5) << pingPong << repeat;
        Frames(3, 0.25);
        bool endless = pingPong < 0 || repeat < 0;
        EXPECT_EQ(tween.IsDone(), !endless) << pingPong << repeat;
        EXPECT_EQ(std::exchange(done, {}).size(), endless ? 0u : 1u);
        if (pingPong) {
            EXPECT_EQ(ball->LocalAngle(), 0) << "back again";
        }
        // An endless tween would otherwise go on turning the ball in the next case.
        tween.Cancel();
    }
}

TEST_F(Tweening, FollowsCurvesAndTurnsAboutAnyAxis) {
    // About its own vertical axis, on an object that is already turned.
    ball->SetLocalAngles({0, 0, 30});
    // The axis need not have a length of 1.
    TurnAbout(ball, {0, 2, 0}, 180, 1);
    Curve pulse{{{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0, 0, 0}}};
    ScaleTo(ball, {3, 3, 3}, 1).WithCurve(pulse);
    Frames(1, 0.5);
    // The pulse is 1 at half time, which means the target value, and returns to 0, which means the
    // start.
    EXPECT_FLOAT_EQ(ball->LocalScale().x, 3);
    ball->SetLocalScale({1, 1, 1});
    EXPECT_THAT(ball->Right().z, FloatNear(-1, 1e-5));
    Frames(1, 0.5);
    EXPECT_FLOAT_EQ(ball->LocalScale().x, 1);
    // Half a turn about its own vertical axis reverses the right direction and leaves the up
    // direction as it was.
    EXPECT_THAT(ball->Right().x, FloatNear(-std::cos(Radians(30)), 1e-5));
    EXPECT_THAT(ball->Right().y, FloatNear(-std::sin(Radians(30)), 1e-5));
    EXPECT_THAT(ball->Up().x, FloatNear(-std::sin(Radians(30)), 1e-5));
}

TEST_F(Tweening, FliesInABendAndToWhatMoves) {
    Object* dove = Object::Create("Dove");
    Object* goal = Object::Create("Goal");
    goal->SetPosition({1, 0});
    FlyTo(ball, goal, 1);
    // Two control points and the end. The start is read after the delay, when the dove is at (0,
    // 8). Halfway along the cubic that gives x = (0 + 3 * 0 + 3 * 8 + 8) / 8 = 4 and y = (8 + 3 *
    // 4 + 3 * 4 + 0) / 8 = 4.
    FlyAlong(dove, {0, 4}, {8, 4}, {8, 0}, 1).After(0.5f);
    dove->SetPosition({0, 8});
    Frames(1, 0.5);
    EXPECT_EQ(ball->Position(), Vector3(0.5f, 0));
    goal->SetPosition({1, 6});
    Frames(1, 0.25);
    // Three quarters of the straight way from the start to where the goal is now, so the ball
    // jumps when the goal does.
    EXPECT_EQ(ball->Position(), Vector3(0.75f, 4.5f));
    goal->DestroyNow();
    Frames(1, 0.25);
    EXPECT_EQ(ball->Position(), Vector3(1, 6)) << "where the goal was last";
    EXPECT_EQ(dove->Position(), Vector3(4, 4)) << "half of the way";
    Frames(1, 0.5);
    EXPECT_EQ(dove->Position(), Vector3(8, 0));
}

TEST_F(Tweening, ChangesColorsWithAnEase) {
    struct Picture : Drawable {
        void Draw(Batch&) override {}
    };
    auto* picture = ball->Add<Picture>();
    ColorTo(picture, {0, 0, 0, 0}, 1).WithEase(Ease::InQuad);
    AlphaTo(picture, 0.5f, 1);
    Frames(1, 0.5);
    // InQuad is 0.25 at half time, so the color has gone a quarter of the way from white to 0. The
    // alpha tween is linear and halfway from 1 to 0.5, which is 0.75 as well.
    EXPECT_EQ(picture->GetColor(), (Color{0.75f, 0.75f, 0.75f, 0.75f}));
}

TEST_F(Tweening, SurvivesWhatItsCallbacksDo) {
    Tween self;
    // Cancels itself from within its own setter, so its completion never comes.
    self = ValueTo(ball, 0, 1, 1, [&](float value) {
               if (value > 0) self.Cancel();
           }).OnDone(Note("self"));
    MoveTo(ball, {1, 0}, 0.1f).OnDone([&] {
        done.push_back("first");
        MoveTo(ball, {2, 0}, 0.1f).OnDone(Note("second"));
        // Using an empty Ref throws. The error is logged with the object's name, and the tween
        // started just before it still runs.
        Ref<Object>()->Path();
    });
    Frames(1, 0.1);
    EXPECT_THAT(done, ElementsAre("first"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("completion of a tween failed on Ball")));
    Frames(1, 0.1);
    EXPECT_THAT(done, ElementsAre("first", "second"));

    // Clears the list of tweens while it is being worked through; the callback behind it must no
    // longer run.
    CallAfter(ball, 0, [&] { Tweens::Clear(); });
    CallAfter(ball, 0, Note("cleared"));
    Frames(2);
    EXPECT_EQ(done.size(), 2u);
    EXPECT_THROW(MoveTo(nullptr, {}, 1), DeadReference);
}

TEST_F(Tweening, CanBeAwaited) {
    struct Walker : Behaviour {
        std::vector<float> at;
        Routine Walk() {
            co_await MoveTo(object, {1, 0}, 0.1f);
            at.push_back(object->Position().x);
        }
    };
    auto* walker = ball->Add<Walker>();
    walker->StartRoutine(walker->Walk());
    Frames(1, 0.1);
    // The move has ended in this frame, but the routine goes on only in the next one.
    EXPECT_THAT(walker->at, ElementsAre());
    Frames(1, 0.1);
    EXPECT_THAT(walker->at, ElementsAre(1));
}

TEST_F(Tweening, KnowsWhoOwesACompletion) {
    struct Part : Behaviour {};
    Object* child = Object::Create("Child", ball);
    auto* part = child->Add<Part>();
    Object* other = Object::Create("Other");
    ScaleTo(ball, {2, 2, 2}, 1);
    // It has a callback but goes back and forth without end, so nothing can wait for it. The tween
    // before it ends but has no callback.
    ScaleTo(ball, {2, 2, 2}, 1).PingPong().OnDone(Note("never comes"));
    EXPECT_FALSE(Tweens::OwesCompletion(ball));
    ValueTo(part, 1, 0, 0.1f, nullptr).OnDone(Note("faded"));
    // A tween on a component of a child counts for the parent too.
    EXPECT_TRUE(Tweens::OwesCompletion(ball));
    EXPECT_FALSE(Tweens::OwesCompletion(other));
    Tweens::CancelAll(ball);
    // Cancelling covers only the object itself, not its children, although the question above
    // includes them.
    EXPECT_TRUE(Tweens::OwesCompletion(ball));
    Tweens::CancelAll(child);
    EXPECT_FALSE(Tweens::OwesCompletion(ball));
}
