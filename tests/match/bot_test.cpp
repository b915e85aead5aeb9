/*
 * Puts the computer player through a match step by step: the angles it probes, the value it gives
 * a volley, and the drag that ends in a shot. A listener on the top side's shoot handler adds each
 * fired angle to a list that the tests share with the fixture. Setup seeds the shared random
 * source, so a test starts from the same draws each time. The drag tests start a turn, let frames
 * pass and compare the list with the angle that was meant.
 */
#include <cmath>
#include "base/random.h"
#include "match/aiming/recorded_drags.h"
#include "match/balls/ball.h"
#include "tests/match/sides_test.h"

namespace {
class Bot : public SidesTest {
protected:
    std::vector<float> shots;

    void SetUp() override {
        SidesTest::SetUp();
        SharedRandom::Seed(5);
        top->shootHandler->onMadeShoot.Add(top, [this](float angle, PlayerType) { shots.push_back(angle); });
    }
    // Counts the frames until a shot is recorded. It returns 0 at once if shots already holds one,
    // and the limit of 1200 if nobody shoots, so callers look at shots as well.
    int FramesToShot(int most = 60 * 20) {
        int frames = 0;
        while (shots.empty() && frames < most) {
            Frames(1);
            ++frames;
        }
        return frames;
    }
};
}  // namespace

TEST_F(Bot, TriesAsManyAnglesAsItsArenaSays) {
    EXPECT_TRUE(AI::GeneareteProbes(-83, 83, 0).empty());
    for (float angle : AI::GeneareteProbes(-83, 83, 49)) EXPECT_LE(std::fabs(angle), 83);
    std::vector<float> even = AI::GeneareteProbes(-83, 83, 50);
    ASSERT_EQ(even.size(), 50u);
    EXPECT_EQ(even.front(), -83);
    // Both ends are probed, so 50 angles leave 49 gaps: 166 / 49 is about 3.39, which puts the
    // second angle near -79.61.
    EXPECT_NEAR(even[1], -83 + 166.0f / 49, 1e-4f);
    EXPECT_NEAR(even.back(), 83, 1e-4f);
}

// The bot sits at the top: row 0 is its own edge, and angles are positive to the right of the screen.
TEST_F(Bot, ValuesWhatAVolleyHits) {
    EXPECT_EQ(top->autoShooter->Evaluate(0).Value(), 0) << "an empty board";

    AddBrick(4, 6, 2, PlayerType::Bottom);  // straight ahead
    EXPECT_EQ(top->autoShooter->Evaluate(0).Value(), 6 * 1)
        << "broken with two of three balls, so one counts";
    EXPECT_EQ(top->autoShooter->Evaluate(40).Value(), 0);

    AddBrick(4, 8, 5, PlayerType::Bottom);  // behind it
    EXPECT_EQ(top->autoShooter->Evaluate(0).Value(), 6 * 1 + 8 * 1) << "the rest flies on";

    AddBrick(0, 0, 2, PlayerType::Bottom);  // on the bot's edge
    AddBrick(8, 1, 3, PlayerType::Bottom);  // and before it
    // The new bricks stand beside the straight path and stay whole, so their lives count against
    // the shot: 6 + 8 - 800 - 30 = -816. A life in row 0 weighs 40 times one in row 1.
    EXPECT_EQ(top->autoShooter->Evaluate(0).Value(), 14 - 400 * 2 - 10 * 3);
    float atEdge = -83;
    EXPECT_GT(top->autoShooter->Evaluate(atEdge).Value(), top->autoShooter->Evaluate(0).Value())
        << "it saves itself first";
}

// Behind a wall with one gap stands a brick. Few angles lead there, so whoever tries more hits it more often.
TEST_F(Bot, PlaysBetterInEachHigherArena) {
    for (int x = 0; x < 9; ++x)
        if (x != 6) AddBrick(x, 4, 9, PlayerType::Top);
    AddBrick(6, 9, 2, PlayerType::Bottom);
    int last = 0;
    for (const char* arena : {"arena_1", "arena_2", "arena_3", "arena_4", "arena_5"}) {
        match->ArenaSet()->SelectArena(arena);
        int worth = 0;
        for (int bots = 0; bots < 200; ++bots) {
            // A new bot for each try, because one that is asked again stays near its first answer.
            // The sum of 200 tries evens out lucky probes.
            AI bot(top);
            worth += bot.Evaluate(bot.ComputeShootAngle()).Value();
        }
        EXPECT_GT(worth, last) << arena;
        last = worth;
    }
}

TEST_F(Bot, FirstAnswersWithoutError) {
    AI aimless(top);
    float first = aimless.ComputeShootAngle(), second = aimless.ComputeShootAngle();
    EXPECT_NE(first, second);
    EXPECT_LT(std::fabs(first - second), 15)
        << "on an empty board every angle is as good: it keeps its first";
    for (int i = 0; i < 200; ++i) EXPECT_LE(std::fabs(aimless.ComputeShootAngle()), 83);
}

TEST_F(Bot, DragsLikeAPersonAndShootsWhereItMeant) {
    int aims = 0;
    float last = 0, longestTurn = 0;
    top->dragHandler->onAngleChange.Add(top, [&](float angle) {
        ++aims;
        longestTurn = std::max(longestTurn, std::fabs(angle - last));
        last = angle;
    });
    top->OnTurnStart(false, {});
    Frames(40);
    EXPECT_FALSE(top->dragHandler->IsDragging()) << "it thinks first";
    int frames = FramesToShot();
    ASSERT_EQ(shots.size(), 1u);
    // The 40 frames before are not in this count, so the shot falls more than 80 frames after the
    // turn began.
    EXPECT_GT(frames, 40);
    EXPECT_GT(aims, 20);
    EXPECT_EQ(top->dragHandler->Angle(), shots[0]);
    EXPECT_FALSE(top->dragHandler->IsDragging());
    EXPECT_FALSE(top->dragHandler->IsInTargetZone());
    Frames(60 * 5);
    EXPECT_EQ(shots.size(), 1u) << "one volley a turn";
}

// A turn's time is real time, so a bot that counted frames would lose its turns on a slow machine.
TEST_F(Bot, DragsAsFastWithLongFrames) {
    auto secondsToShot = [this](int seed, double frame) {
        // The same seed gives the same draws for each frame length, and the fixed angle of 25
        // leaves the time as the thing to compare.
        SharedRandom::Seed(seed);
        shots.clear();
        top->OnTurnStart(false, {});
        top->dragHandler->Bot().Begin(25);
        double seconds = 0;
        for (; shots.empty() && seconds < 60; seconds += frame) Frames(1, frame);
        EXPECT_EQ(shots, std::vector<float>{25});
        top->OnTurnEnd();
        return seconds;
    };
    for (int seed = 1; seed <= 10; ++seed) {
        const double usual = secondsToShot(seed, 1.0 / 60);
        // A shot is noticed only at the end of a frame, hence a tolerance of two frames: 0.8
        // seconds at 0.4 a frame.
        for (double frame : {0.1, 0.4}) EXPECT_NEAR(secondsToShot(seed, frame), usual, 2 * frame);
    }
}

TEST_F(Bot, CanDragWithoutAModel) {
    top->OnTurnStart(false, {});
    top->dragHandler->Bot().BeginWithoutModel(25);
    EXPECT_GT(FramesToShot(), 60);
    EXPECT_EQ(shots, std::vector<float>{25});
    EXPECT_FALSE(top->dragHandler->IsDragging());
}

TEST_F(Bot, HasARecordedDragForEveryAngle) {
    // Steps of 0.5 are exact in a float, so the loop does reach 83 itself.
    for (float angle = -83; angle <= 83; angle += 0.5f) {
        const SimplerPackOfMoves* drag = RecordedDrags::GetBestNetworkMoveListFor(angle);
        ASSERT_TRUE(drag);
        EXPECT_NEAR(drag->lastAngle, angle, 3);
        EXPECT_EQ(drag->moves.back().a, drag->lastAngle);
    }
}

TEST_F(Bot, ShootsAtOnceWhenAsked) {
    top->OnTurnStart(false, {});
    Frames(5);
    top->dragHandler->FireNow();
    // No frame passes in between: the shot is made within the call.
    EXPECT_EQ(shots.size(), 1u);
    EXPECT_FALSE(top->dragHandler->IsDragging());
}

TEST_F(Bot, AimsAtAForcedAngle) {
    top->OnTurnStart(false, 30.0f);
    // The shot falls in the 15th frame, and both sides of that border are checked.
    Frames(14);
    EXPECT_TRUE(shots.empty());
    Frames(1);
    EXPECT_EQ(shots, std::vector<float>{30});
}

TEST_F(Bot, PlaysTestMatchesWithoutADrag) {
    bottom->IsControlledByAI = true;
    bottom->OnTurnStart(false, {});
    Frames(1);
    // The listener hears the top side alone, so this shot is seen by the handler's state and not
    // in shots.
    EXPECT_EQ(bottom->shootHandler->Status(), ShootState::Shooting);
}
