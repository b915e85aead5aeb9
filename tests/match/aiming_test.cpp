/*
 * Plays touches, mouse moves and network messages into a match and checks the aim and the shot
 * that come of them. A press starts a drag in the drag handler, the pull sets angle and target
 * zone, and lifting the finger inside the zone hands the angle to the shoot handler, which fires
 * the volley in physics steps. None of this works before the side's turn has started, so most
 * tests begin one first. Input switches and the recorder's post hook are static and have to be put
 * back.
 */
#include <cmath>
#include <limits>
#include <optional>
#include "match/aiming/aiming_guide.h"
#include "match/balls/ball.h"
#include "tests/match/sides_test.h"

namespace {
// The limits below (4.5 % of the height is 90, 3 % of the width is 30) make this the middle of a
// screen 1000 wide and 2000 high.
constexpr Vector2 press{500, 1000};

class Aiming : public SidesTest {
protected:
    // Up to where the player has seen it: at a turn's beginning nothing fires.
    void BeginTurn() {
        // The empty second argument leaves the angle free; a number there forces the shot to that
        // angle.
        bottom->OnTurnStart(false, {});
        Frames(3, 0.3);
    }
};
}  // namespace

TEST_F(Aiming, PullsLikeASlingshot) {
    BeginTurn();
    // The shot goes against the pull: down and to the left gives -45, which points up and to the
    // right. Screen y grows upwards. Pulling sideways may rise a little above the press: 29 is
    // still armed, 30 is not.
    struct Case {
        Vector2 pull;
        float angle;
        bool isArmed;
    } cases[] = {
        {{0, -200}, 0, true},      {{-200, 0}, -90, true},     {{200, 0}, 90, true},
        {{-200, -200}, -45, true}, {{200, -200}, 45, true},    {{0, -90}, 0, true},
        {{0, -89}, 0, false},                                   // shorter than 4.5 % of the height
        {{200, 29}, 98.25f, true}, {{200, 30}, 98.53f, false},  // 3 % of the width above the press
    };
    for (auto [pull, angle, isArmed] : cases) {
        Drag(press, press + pull);
        EXPECT_TRUE(bottom->dragHandler->IsDragging());
        EXPECT_NEAR(bottom->dragHandler->Angle(), angle, 0.01f) << pull.x << ", " << pull.y;
        EXPECT_EQ(bottom->dragHandler->IsInTargetZone(), isArmed) << pull.x << ", " << pull.y;
        EXPECT_EQ(bottom->pointer->AimingGuide()->IsHidden(), !isArmed);
        // Bringing the pull back to zero first disarms the drag, so that one turn can serve all
        // the cases.
        Touch(TouchPhase::Moved, press);  // back: letting go there does not fire
        Touch(TouchPhase::Ended, press);
        EXPECT_FALSE(bottom->dragHandler->IsDragging());
        EXPECT_EQ(bottom->shootHandler->Status(), ShootState::CanShoot);
    }
}

TEST_F(Aiming, AnglesBecomeDirectionsOfBothSides) {
    // Zero points at the enemy and positive angles turn counterclockwise; for the top side both
    // components change sign. Beyond 83 degrees either way the angle is clamped, not wrapped: -400
    // gives sin 83 = 0.9925, where wrapping to -40 would give 0.64.
    struct Case {
        float angle;
        PlayerType side;
        Vector2 direction;
    } cases[] = {{0, PlayerType::Bottom, {0, 1}},
                 {30, PlayerType::Bottom, {-0.5f, 0.8660254f}},
                 {30, PlayerType::Top, {0.5f, -0.8660254f}},
                 {90, PlayerType::Bottom, {-0.9925462f, 0.1218693f}},  // as 83
                 {-400, PlayerType::Bottom, {0.9925462f, 0.1218693f}}};
    for (auto [angle, side, direction] : cases) {
        Vector2 found = DragHandler::AngleToVector(angle, side);
        EXPECT_NEAR(found.x, direction.x, 1e-6f) << angle;
        EXPECT_NEAR(found.y, direction.y, 1e-6f) << angle;
    }
}

TEST_F(Aiming, TheLauncherTurnsSmoothlyToTheFinger) {
    BeginTurn();
    Drag(press, press + Vector2(-200, -200));
    float before = bottom->pointer->object->LocalAngle();
    EXPECT_LT(before, 0) << "it turns in the very frame of the move";
    EXPECT_GT(before, -45);
    for (int frame = 0; frame < 8; ++frame) {
        Frames(1);
        float now = bottom->pointer->object->LocalAngle();
        // It may slow down but not swing back, which also rules out overshooting the goal.
        EXPECT_LE(now, before);
        before = now;
    }
    EXPECT_NEAR(before, -45, 0.01f);
}

TEST_F(Aiming, MarksWhereTheFingerWentDown) {
    Object* mark = bottom->object->FindChild("TouchPoint");
    BeginTurn();
    EXPECT_EQ(mark->LocalScale(), Vector3());
    Drag(press, press + Vector2(0, -200));
    Frames(20);
    EXPECT_GT(mark->LocalScale().x, 0);
    // The middle of the screen is the origin of the world; z is dropped, as it does not matter
    // here.
    EXPECT_EQ(Vector2(mark->Position()), Vector2());
    Touch(TouchPhase::Ended, press);
    Frames(20);
    EXPECT_EQ(mark->LocalScale(), Vector3());
}

TEST_F(Aiming, AFingerThatCameWhileHeWaitedFiresNothingByLeaving) {
    // The slip is 100 long, more than the 90 that arm a drag. Were the old press taken up when the
    // turn starts, lifting the finger would fire.
    constexpr Vector2 slipped = press + Vector2(-60, -80);
    struct Case {
        const char* name;
        double pressFrame, wait, late;  // seconds
    } cases[] = {{"a thumb that has rested for long", 1.0 / 60, 3, 1}, {"in a long frame", 0.45, 0.1, 0.1}};
    for (auto [name, pressFrame, wait, late] : cases) {
        SCOPED_TRACE(name);
        Frames(60);
        Input::FeedTouch(7, TouchPhase::Began, press);
        Frames(1, pressFrame);
        Touch(TouchPhase::Moved, slipped);
        Frames(int(wait * 60));
        bottom->OnTurnStart(false, {});
        Frames(int(late * 60));
        Touch(TouchPhase::Ended, slipped);
        EXPECT_EQ(bottom->shootHandler->Status(), ShootState::CanShoot);
        bottom->OnTurnEnd();
        bottom->Reset();
    }
}

TEST_F(Aiming, OnlyTheSideWhoseTurnItIsAnswersAPress) {
    Drag(press, press + Vector2(0, -200));
    EXPECT_FALSE(bottom->dragHandler->IsDragging());
    Touch(TouchPhase::Ended, press + Vector2(0, -200));

    BeginTurn();
    Drag({500, 20}, {500, 250});  // below the board
    EXPECT_FALSE(bottom->dragHandler->IsDragging());
    Touch(TouchPhase::Ended, {500, 250});

    // Shared by both sides and by later tests. The check below is an EXPECT, so a failure still
    // reaches the line that switches input on again.
    DragHandler::InputEnabled = false;
    Drag(press, press + Vector2(0, -200));
    EXPECT_FALSE(bottom->dragHandler->IsDragging());
    DragHandler::InputEnabled = true;
}

TEST_F(Aiming, AnArmedDragThatIsCutOffFiresNothingLater) {
    BeginTurn();
    Drag(press, press + Vector2(0, -200));
    bottom->OnTurnEnd();
    EXPECT_FALSE(bottom->dragHandler->IsInTargetZone());
    Touch(TouchPhase::Ended, press);
    BeginTurn();
    // This press is below the board and starts no drag, so lifting it could only fire what was
    // left over from the last turn.
    Drag({500, 20}, {500, 20});
    Touch(TouchPhase::Ended, {500, 20});
    EXPECT_EQ(bottom->shootHandler->Status(), ShootState::CanShoot);
}

TEST_F(Aiming, FiresWhereTheFingerIsLiftedOnTheScreen) {
    struct Case {
        Vector2 finger;
        bool fires;
        std::optional<Vector2> thumb = {};  // it has rested there since the shot before
    } cases[] = {{{19, 600}, false},
                 {{980, 600}, false},
                 {{500, 19}, false},
                 {{20, 600}, true},
                 {{500, 600}, true, Vector2{5, 900}},
                 {{19, 600}, false, Vector2{500, 900}}};
    // The margin is 20 wide: a finger lifted at 20 fires, at 19 or 980 it does not. What counts is
    // the finger that pulled, so a thumb in the margin spoils nothing and one in the middle
    // rescues nothing.
    for (const auto& [finger, fires, thumb] : cases) {
        BeginTurn();
        if (thumb) {
            // The thumb comes down second, while another finger is pressed, and stays when that
            // one leaves.
            Touch(TouchPhase::Began, press);
            Input::FeedTouch(8, TouchPhase::Began, *thumb);
            Touch(TouchPhase::Ended, press);
        }
        Drag(press, finger);
        Touch(TouchPhase::Ended, finger);
        EXPECT_EQ(bottom->shootHandler->Status(), fires ? ShootState::Shooting : ShootState::CanShoot)
            << finger.x << ", " << finger.y << (thumb ? ", with a thumb at rest" : "");
        bottom->Reset();
        // Otherwise the thumb would still rest on the screen in the next case.
        Input::CancelTouches();
        Frames(1);
    }
}

TEST_F(Aiming, AMouseMayPullBeyondTheWindow) {
    BeginTurn();
    Input::FeedPointer(press);
    Input::FeedButton(PointerButton::Left, true);
    Frames(1);
    // Outside the window on both axes. The margin that stops a finger does not hold for the mouse.
    Input::FeedPointer({-300, -50});
    Frames(1);
    Input::FeedButton(PointerButton::Left, false);
    Frames(1);
    EXPECT_EQ(bottom->shootHandler->Status(), ShootState::Shooting);
}

TEST_F(Aiming, FiresNothingWhenTheSystemTakesTheFinger) {
    BeginTurn();
    Drag(press, press + Vector2(0, -200));
    Touch(TouchPhase::Cancelled, press + Vector2(0, -200));
    EXPECT_FALSE(bottom->dragHandler->IsDragging());
    EXPECT_EQ(bottom->shootHandler->Status(), ShootState::CanShoot);
}

TEST_F(Aiming, AVolleyLeavesInEqualSteps) {
    struct Launch {
        int step, left;
        bool operator==(const Launch&) const = default;
    };
    std::vector<Launch> launches;
    int begin = 0;
    bottom->shootHandler->onBallFired.Add(bottom, [&](int left, PlayerController*) {
        launches.push_back({clock->steps - begin, left});
    });
    BeginTurn();
    bottom->shootHandler->SetExtraAmmo(1, 1);
    // Set after BeginTurn, whose frames also run steps; the listener reads it through its
    // reference.
    begin = clock->steps;
    bottom->shootHandler->MakeLocalShoot(20);
    bottom->shootHandler->MakeLocalShoot(-20);  // one is enough
    EXPECT_TRUE(bottom->HasShotLastTurn());
    bottom->pointer->MovePointerToPosition({3, -6, 0});  // does not move the volley

    // Frames of any length: a slow one holds several steps.
    for (double seconds : {0.07, 0.013, 0.11, 0.02, 0.02, 0.16}) App::Frame(seconds);
    // Three balls and one extra make four launches, five steps apart, however the steps are spread
    // over the frames.
    EXPECT_EQ(launches, (std::vector<Launch>{{1, 3}, {6, 2}, {11, 1}, {16, 0}}));
    Vector2 direction = DragHandler::AngleToVector(20, PlayerType::Bottom);
    for (Ball* ball : bottom->ballsContainer->Balls()) {
        Vector2 way = Vector2(ball->object->Position()) - Vector2(0, -6);
        // The direction has length 1, so the cross product is the ball's distance from the line
        // through (0, -6) at 20 degrees. The second shot and the moved pointer would both show
        // here.
        EXPECT_NEAR(Cross(way, direction), 0, 0.01f);
    }
    EXPECT_EQ(bottom->shootHandler->Status(), ShootState::Shooting);
    Frames(6, 0.02);
    EXPECT_EQ(bottom->shootHandler->Status(), ShootState::Shot);
    EXPECT_EQ(bottom->TotalShots, 1);
    EXPECT_EQ(bottom->RemainingBalls(), 3) << "the extra ball was for one volley";
}

TEST_F(Aiming, ResetFoldsPendingExtraBallsIn) {
    bottom->shootHandler->SetExtraAmmo(2, 1);
    bottom->shootHandler->Reset();
    // The 2 extras join the 3 balls he has. RemainingBalls gives 2 more than that, so the two
    // counts must not be taken for the same.
    EXPECT_EQ(bottom->shootHandler->Ammos(), 5);
    EXPECT_EQ(bottom->RemainingBalls(), 7);
}

TEST_F(Aiming, AForcedAngleIsMetWithinThreeDegrees) {
    std::vector<float> shots;
    bottom->shootHandler->onMadeShoot.Add(bottom, [&](float angle, PlayerType) { shots.push_back(angle); });
    for (float tried : {13.0f, 7.0f}) {
        shots.clear();
        bottom->OnTurnStart(false, 10.0f);
        // 3.5 degrees off the forced 10, so it is refused and the angle stays forced. 13 and 7 are
        // exactly 3 off and pass, but the shot leaves at 10, not at the angle tried.
        bottom->shootHandler->MakeLocalShoot(13.5f);
        EXPECT_TRUE(bottom->shootHandler->ForcedShootAngle);
        bottom->dragHandler->SetAngle(tried);
        bottom->shootHandler->MakeLocalShoot(tried);
        Frames(14);
        EXPECT_FLOAT_EQ(bottom->dragHandler->Angle(), 10) << "the fifteenth frame is there";
        EXPECT_TRUE(shots.empty());
        Frames(1);
        EXPECT_EQ(shots, std::vector<float>{10});
        bottom->Reset();
    }
    // Two tries in each of two rounds, refused ones included; Reset does not clear the count.
    EXPECT_EQ(bottom->shootHandler->ForcedShootTries(), 4);
}

TEST_F(Aiming, IsRecordedTurnByTurn) {
    std::string sent;
    // Path and text are taken by value because a coroutine keeps copies of its parameters, but not
    // of what a reference points to.
    AimRecorder::post = [&](std::string path, std::string text) -> Routine {
        sent = path + ": " + text;
        co_return;
    };
    for (float pull : {-200.0f, 200.0f}) {
        BeginTurn();
        // In the second round this shows that a new turn drops the old recording.
        EXPECT_TRUE(bottom->dragHandler->Recorder().Recording().empty());
        Drag(press, press + Vector2(pull, -200));
        ASSERT_FALSE(bottom->dragHandler->Recorder().Recording().empty());
        const NetworkMove& aim = bottom->dragHandler->Recorder().Recording().back();
        EXPECT_NEAR(aim.angle, pull < 0 ? -45 : 45, 0.01f);
        EXPECT_NEAR(aim.distance, 282.84f, 0.01f);
        EXPECT_TRUE(aim.inZone && aim.isdraging);
        Touch(TouchPhase::Cancelled, press);
        Frames(1);
        EXPECT_EQ(bottom->dragHandler->GetDistance(), 0);
    }
    bottom->StartRoutine(AimRecorder::SendWWW("aims"));
    EXPECT_EQ(sent, "recorder.php: aims");
    AimRecorder::post = {};
}

TEST_F(Aiming, RefusesWhatIsNoAimOfAPeer) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    top->shootHandler->MakeNetworkShoot(12);
    EXPECT_EQ(top->shootHandler->Status(), ShootState::CanShoot) << "it is not its turn";
    top->OnTurnStart(false, 0.0f);  // keeps the bot still
    top->dragHandler->StopDrag();
    // One flaw per move: an angle that is no number, an endless distance, a negative one. Each is
    // dropped whole, so no drag begins.
    for (NetworkMove move :
         {NetworkMove{nan, 100, true, true}, {10, INFINITY, true, true}, {10, -1, true, true}})
        top->dragHandler->ApplyNetworkInput(move);
    top->shootHandler->MakeNetworkShoot(nan);
    EXPECT_FALSE(top->dragHandler->IsDragging());
    EXPECT_EQ(top->shootHandler->Status(), ShootState::CanShoot);

    top->dragHandler->ApplyNetworkInput({400, 100, true, true});  // any finite angle will do
    // Kept as it came; the clamp to 83 degrees happens in AngleToVector, when a direction is
    // needed.
    EXPECT_EQ(top->dragHandler->Angle(), 400);
    EXPECT_TRUE(top->dragHandler->IsInTargetZone());
    top->shootHandler->MakeNetworkShoot(400);
    EXPECT_EQ(top->shootHandler->Status(), ShootState::Shooting);
}
