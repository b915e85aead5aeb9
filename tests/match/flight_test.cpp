/*
 * Drives balls over a framed board and checks where they go, what they hit and when a volley ends.
 * BallPhysics is tested alone, asked for one hit after another, and so are whole balls that Launch
 * puts into a shared container and Steps moves frame by frame. The tests then read positions,
 * brick lives and the count of ended volleys. Expected places follow from a ball radius of 0.2,
 * walls at x ±5.4 and edges at y ±6.2, so a ball's middle turns at ±5.2 and ±6.
 */
#include <set>
#include "base/math/trigonometry.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/physics/collider.h"
#include "engine/scenes/resources.h"
#include "match/balls/ball.h"
#include "match/balls/balls_container.h"
#include "match/board/bounds.h"
#include "tests/match/match_test.h"

namespace {
// One frame of this length moves a ball by one step; at 30 units a second that is 0.6 units.
constexpr double step = 0.02;

// Something that balls touch without bouncing, as often as they come by.
class Bell : public Behaviour, public IHitable {
public:
    int rings = 0;
    void OnHitByBall(Ball*) override { ++rings; }
    BOOST_DESCRIBE_CLASS(Bell, (Behaviour), (), (), ())
};

// An empty board in its frame, with a bottom side that shoots.
class Flight : public MatchTest {
protected:
    BallsContainer* balls = nullptr;
    int volleysEnded = 0;
    Referable listener;

    void SetUp() override {
        MatchTest::SetUp();
        Resources::Template("Match/Bounds")->Copy();
        match->bottom->returnBound = dynamic_cast<ReturnBound*>(GameBounds::instance->bottomBound.Get());
        match->bottom->returnBound->firstBallReturnedToPointer = true;  // there is no launcher to move
        balls = Object::Create("Balls")->Add<BallsContainer>();
        balls->SetPlayer(match->bottom);
        balls->onAllBallsDestroyed.Add(&listener, [this](PlayerController*) { ++volleysEnded; });
    }

    Ball* Launch(Vector2 from, Vector2 direction, int life = 100) {
        // The object stays asleep until its place, its look and the Ball are there, so waking
        // finds them complete.
        Object* object = Object::CreateAsleep("Ball", balls->object);
        object->SetPosition(from);
        Object::Create("Look", object)->Add<SpriteRenderer>();
        Ball* ball = object->Add<Ball>();
        object->Wake();
        ball->player = match->bottom;
        ball->Life = life;
        balls->AddBall(ball);
        ball->Shoot(direction, balls->childCount() - 1);
        return ball;
    }
    void Steps(int count) { Frames(count, step); }
};

std::string At(const BallHitInfo& hit) { return Concat(float(hit.position.x), ", ", float(hit.position.y)); }

TEST_F(Flight, FollowsItsPathFromHitToHitInRoundedPlaces) {
    AddBrick(4, 3, 10, PlayerType::Top);  // its middle is at (0, 2.4)
    // The brick's lower side is at 1.8, so a ball going straight up stops at 1.8 - 0.2 = 1.6. In
    // the last case the ball passes 0.1 right of the corner (0.6, 1.8) and touches it sqrt(0.04 -
    // 0.01) = 0.173 lower, at 1.627. It leaves along (0.866, -0.5) and meets the wall at 1.627 -
    // 2.598 = -0.971.
    struct Case {
        Vector2 from, direction;
        std::vector<std::string> hits;
    } cases[] = {
        {{0, -6}, {0, 1}, {"0, 1.6", "0, -6"}},
        // Wall, far edge, wall, and home.
        {{0, -6}, {1, 1}, {"5.2, -0.8", "-1.6, 6", "-5.2, 2.4", "3.2, -6"}},
        // A direction that isn't of length 1, and a brick's corner.
        {{0.7f, -6}, {0, 3}, {"0.7, 1.627", "5.2, -0.971"}},
    };
    for (const Case& path : cases) {
        BallPhysics ball(path.from, path.direction, 0.2f);
        for (const std::string& hit : path.hits) EXPECT_EQ(At(ball.GetNextHitInfo()), hit) << path.from.x;
    }
}

TEST_F(Flight, RoundsMidpointsOfPlacesAwayFromZeroAndOfStepsToEven) {
    EXPECT_EQ(BallPhysics::Truncated({0.0005, -0.0005}), Vector2d(0.001, -0.001));
    EXPECT_EQ(BallPhysics::Truncated({1.23449, -1.2346}), Vector2d(1.234, -1.235));
    struct Case {
        double steps;
        int whole;
    } cases[] = {{0.5, 0}, {2.5, 2}, {3.5, 4}, {2.51, 3}};
    for (auto [steps, whole] : cases) EXPECT_EQ(BallPhysics::TruncateToInt(steps), whole) << steps;
}

TEST_F(Flight, TakesEqualStepsAndBouncesWithoutLosingOne) {
    Brick* brick = AddBrick(4, 5, 10, PlayerType::Top);
    Ball* ball = Launch({0, -6}, {0, 1});
    // 5.2 units at 0.6 a step make 9 equal steps up to the brick and 9 back.
    double places[] = {-5.422, -4.844, -4.267, -3.689, -3.111, -2.533, -1.956, -1.378, -0.8, -1.378};
    for (double place : places) {
        Steps(1);
        EXPECT_EQ(ball->object->Position().y, float(place));
    }
    EXPECT_EQ(brick->Life(), 9);
    Ref<Ball> home = ball;
    // Ten steps are done, the last of them on the way back, so the ball is home on the eighteenth.
    Steps(7);
    EXPECT_TRUE(home);
    Steps(1);
    EXPECT_FALSE(home);  // at its own edge
}

TEST_F(Flight, IsRedirectedWhenItsTargetVanishes) {
    Brick* near = AddBrick(4, 5, 10, PlayerType::Top);
    Brick* far = AddBrick(4, 3, 10, PlayerType::Top);
    Ball* ball = Launch({0, -6}, {0, 1});
    Steps(4);
    near->DestroySelf();
    EXPECT_EQ(ball->object->Position().y, -3.689f);
    // The way is divided anew from where the ball is: 5.289 / 0.6 is 8.8, so 9 steps lead to the
    // far brick.
    Steps(9);  // 5.289 units to go
    EXPECT_EQ(ball->object->Position().y, 1.6f);
    EXPECT_EQ(far->Life(), 9);
}

// The first ball takes away what the second one is heading for, and that one rests for the step.
TEST_F(Flight, ABallThatIsRedirectedBeforeItsTurnRests) {
    AddBrick(4, 5, 1, PlayerType::Top);
    // This ball is 0.6 below its contact place at -0.8, one step away, and the brick has a single
    // life.
    Launch({0.1f, -1.4f}, {0, 1});
    Ball* second = Launch({0, -6}, {0, 1});
    Steps(1);
    EXPECT_EQ(second->object->Position().y, -6);
    Steps(1);
    EXPECT_EQ(second->object->Position().y, -5.4f);
}

TEST_F(Flight, HitsWhatItTouchesAtOnePlaceOnceEach) {
    Bell* bells[2];
    for (int i = 0; i < 2; ++i) {
        Object* object = Object::Create("Bell");
        // Both bells are 0.5 from the ball's path and are touched when the middles are 0.4 + 0.2 =
        // 0.6 apart, so the ball meets them at the same place, y -0.33 on the way up.
        object->SetPosition({i == 0 ? -0.5f : 0.5f, 0, 0});
        object->Add<CircleCollider>()->SetRadius(0.4f);
        bells[i] = object->Add<Bell>();
    }
    Launch({0, -6}, {0, 1}, 2);  // up to the far edge and back
    Steps(60);
    // Two rings on each bell from a ball with a life of 2 are possible only if ringing costs no
    // life.
    for (Bell* bell : bells) EXPECT_EQ(bell->rings, 2);
    EXPECT_EQ(balls->childCount(), 0);
}

TEST_F(Flight, TheLastHitOfItsLifeCountsAndNoOtherFollowsInASlowFrame) {
    Brick* brick = AddBrick(4, 5, 50, PlayerType::Top);
    Brick* neighbour = AddBrick(4, 6, 50, PlayerType::Bottom);
    Ref<Ball> ball = Launch({0, -0.85f + 6}, {0, -1}, 3);  // between the brick and the far edge
    auto* look = ball->FindInChildren<SpriteRenderer>();
    Steps(8);
    EXPECT_FLOAT_EQ(look->Alpha(), 0.7f);
    // The first hit took 7 steps, and the third comes 9 steps up and 9 down after it. A frame of a
    // whole second reaches past that, so the ball has to stop taking hits in the middle of the
    // frame.
    Frames(1, 0.25 * 4);
    EXPECT_FALSE(ball);
    EXPECT_EQ(brick->Life(), 48);  // first and third hit
    EXPECT_EQ(neighbour->Life(), 50);
}

TEST_F(Flight, AVolleyEndsOnceAfterItsLastBall) {
    Launch({0, -6}, {0, 1});
    Steps(60);
    EXPECT_EQ(balls->childCount(), 0);
    EXPECT_EQ(volleysEnded, 0);  // more are to be launched
    Launch({0, -6}, {0, 1});
    balls->SetAllBallsShooted(true);
    Steps(60);
    EXPECT_EQ(volleysEnded, 1);
    EXPECT_FALSE(match->bottom->returnBound->firstBallReturnedToPointer);

    for (bool forgets : {false, true}) {
        volleysEnded = 0;
        Launch({0, -6}, {0, 1});
        balls->SetAllBallsShooted(true);
        Steps(2);
        // Reset removes balls in flight. With false that still counts as the end of the volley;
        // with true the listener isn't told.
        balls->Reset(forgets);
        Steps(3);
        EXPECT_EQ(volleysEnded, forgets ? 0 : 1);
    }
}

TEST_F(Flight, ABallWithNothingAheadIsTakenOffTheBoard) {
    // Without the frame there is nothing to hit, so the ball is removed, its volley ends and three
    // errors are reported.
    GameBounds::instance->object->SetActive(false);
    Launch({0, -6}, {0, 1});
    balls->SetAllBallsShooted(true);
    Steps(2);
    EXPECT_EQ(volleysEnded, 1);
    EXPECT_EQ(TakeErrors().size(), 3u);
}

TEST_F(Flight, RestsForSixtyFramesAfterAPause) {
    Ball* ball = Launch({0, -6}, {0, 1});
    Steps(1);
    App::SetPaused(true);
    App::SetPaused(false);
    float place = ball->object->Position().y;
    // The rest is counted in frames: the sixtieth still leaves the ball in place and the next one
    // moves it.
    Steps(60);
    EXPECT_EQ(ball->object->Position().y, place);
    Steps(1);
    EXPECT_GT(ball->object->Position().y, place);
}

// Between two steps, a ball is seen where the clock has it.
TEST_F(Flight, LooksAsSmoothAfterADayInAnOpenWindow) {
    // A fixed step of an hour makes the day pass in 24 steps instead of 4.3 million. After 86400
    // s, neighbouring float values are 0.0078 s apart, more than a frame of 1/144 s, so a clock
    // kept in float would make the ball jerk.
    const float usual = Time::FixedStep();
    Time::SetFixedStep(3600);
    Frames(24, 3600);
    Time::SetFixedStep(usual);

    auto* look = Launch({0, -6}, {0, 1})->FindInChildren<SpriteRenderer>();
    const double frame = 1 / 144.0, speed = 30;  // board units a second
    Frames(6, frame);
    for (int i = 0; i < 40; ++i) {
        float before = look->object->Position().y;
        Frames(1, frame);
        EXPECT_NEAR(look->object->Position().y - before, speed * frame, 0.002) << "frame " << i;
    }
}

// Between walls, bricks of all shapes and their corners, from every angle and with every size of ball.
TEST_F(Flight, NeverGetsIntoAnythingNorOffTheBoard) {
    const ObjectType kinds[] = {ObjectType::Brick, ObjectType::HalfBrick, ObjectType::DiamondBrick};
    for (int seed = 1; seed <= 40; ++seed) {
        Random random(seed);
        grid->Clear();
        for (int x = 0; x < 9; ++x)
            for (int y = 1; y < 10; ++y)
                if (random.Next(3) == 0)
                    AddBrick(x, y, 9, PlayerType::Top, kinds[random.Next(3)])
                        ->object->SetLocalAngle(90.0f * float(random.Next(4)));
        for (int angle = -83; angle <= 83; ++angle) {
            // Radii run from 0.16 to 0.26. Even the largest ball starts clear of the lower edge,
            // at -5.9 against -5.94, and of the lowest bricks, which end at -5.4.
            float radius = 0.2f * (0.8f + 0.1f * float(random.Next(6)));
            Vector2 direction{float(-SinDegrees(angle)), float(CosDegrees(angle))};
            BallPhysics ball({float(random.Next(-50, 51)) / 10, -5.9f}, direction, radius);
            for (int i = 0; i < 100; ++i) {
                Vector2 at(ball.GetNextHitInfo().position);
                Collider* inside[4];
                // The tested circle is 0.002 smaller than the ball, because hit places are rounded
                // to a thousandth and may lie up to 0.0007 too deep.
                ASSERT_EQ(Physics::OverlapCircle(at, radius - 0.002f, MaskOf({"Default"}), inside), 0)
                    << "board " << seed << ", angle " << angle << ", hit " << i << " at " << at.x << ", "
                    << at.y;
                ASSERT_LT(std::abs(at.x), 5.4f);
                ASSERT_LT(std::abs(at.y), 6.2f);
            }
        }
    }
}

// What both sides of a duel rely on.
TEST_F(Flight, IsTheSameInEveryRunAndAtAnyFrameRate) {
    auto play = [&](double frame) {
        grid->Clear();
        Frames(1, step);
        Random random(7);
        for (int x = 0; x < 9; ++x)
            for (int y = 2; y < 9; ++y)
                if (random.Next(3) == 0) AddBrick(x, y, 3 + random.Next(9), PlayerType::Top);
        match->bottom->returnBound->firstBallReturnedToPointer = true;
        std::vector<std::string> hits;
        Referable onHit;
        ArenaObject::onHitAnyByBall.Add(&onHit, [&](ArenaObject* object, Ball* ball) {
            Vector3 at = ball->object->Position();
            hits.push_back(Concat(object->Cell()->X(), ",", object->Cell()->Y(), " from ", at.x, ", ", at.y));
        });
        // The launches use the same steps in each run; only the flight after them is played at the
        // given frame length.
        for (int i = 0; i < 20; ++i) {
            Launch({0, -6}, {0.3f, 1}, 30);
            Steps(5);
        }
        balls->SetAllBallsShooted(true);
        volleysEnded = 0;
        // The limit turns a volley that doesn't end into a failed check instead of a hang.
        for (int i = 0; i < 5000 && volleysEnded == 0; ++i) Frames(1, frame);
        EXPECT_EQ(volleysEnded, 1);
        return hits;
    };
    auto hits = play(1 / 60.0);
    EXPECT_GT(hits.size(), 100u);
    for (double frame : {1 / 60.0, 1 / 144.0, 0.2}) EXPECT_EQ(play(frame), hits) << frame;
}
}  // namespace

REGISTER(Bell);
