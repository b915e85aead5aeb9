/*
 * Fires real volleys at bonuses and checks what they do for the side whose turn it is. Each test
 * puts objects above the launcher, flies a volley to its end and then looks at balls, health,
 * bricks or the wall. The volley's end is cut off from the turn's own course, so what normally
 * follows, such as clearing used bonuses or dropping the shield, happens when a test asks the
 * controller for it.
 */
#include "match/objects/bonuses.h"
#include <gmock/gmock.h>
#include <algorithm>
#include <cmath>
#include <set>
#include "match/balls/ball.h"
#include "match/balls/balls_container.h"
#include "match/objects/shield_wall.h"
#include "tests/match/players_turn_test.h"

namespace {
constexpr int column = 4;  // above the launcher

class Bonuses : public PlayersTurnTest {
protected:
    // A skull behind it ends every ball that has passed the middle of the board.
    void SetUp() override {
        PlayersTurnTest::SetUp();
        // Row 2 lies beyond rows 5 and 6, where the bonuses stand, so a ball meets the bonus
        // first.
        Add(ObjectType::Skull, column, 2, PlayerType::Top);
    }
    // In play until the volley is over, before the turn goes on.
    void Fly(int balls, std::function<void()> everyFrame = {}) {
        Referable listener;
        // Drops the listeners that would carry the turn on. They are not put back, so a test has
        // to set the status to CanShoot before it flies again.
        bottom->ballsContainer->onAllBallsDestroyed.Clear();
        bool isOver = false;
        bottom->ballsContainer->onAllBallsDestroyed.Add(&listener, [&](PlayerController*) { isOver = true; });
        bottom->SetStartingBallPosition({0, -6});
        bottom->shootHandler->SetAmmos(balls);
        bottom->shootHandler->MakeLocalShoot(0);
        // At most 3600 frames, a minute of play, so a ball that is caught for good fails the test
        // instead of hanging it.
        for (int frame = 0; frame < 60 * 60 && !isOver; ++frame) {
            Frames(1);
            if (everyFrame) everyFrame();
        }
        // Leaves this helper alone; the calling test goes on after a failure.
        ASSERT_TRUE(isOver);
    }
};
}  // namespace

TEST_F(Bonuses, ServeWhoseTurnItIsOnce) {
    struct Case {
        ObjectType kind;
        int ownBalls, enemyBalls, health;  // gained by the volley
    } cases[] = {
        {ObjectType::PlusBonus, 1, 0, 0},
        {ObjectType::Minus, 0, -1, 0},
        {ObjectType::HealBonus, 0, 0, 1},
        {ObjectType::Coin, 0, 0, 0},
    };
    // Makes room for healing, as the enemy's five balls below make room for losing one.
    bottom->DealDamage(3, DamageSourceType::Other, true);
    top->shootHandler->SetAmmos(5);
    for (const Case& bonus : cases) {
        SCOPED_TRACE(int(bonus.kind));
        ArenaObject* added = Add(bonus.kind, column, 6, PlayerType::Top);
        int health = bottom->Health(), enemyBalls = top->RemainingBalls();
        // Three balls fly at the bonus, yet the gain is counted once.
        Fly(3);
        EXPECT_TRUE(added->IsDestroyed());
        EXPECT_EQ(bottom->RemainingBalls(), 3 + bonus.ownBalls);
        EXPECT_EQ(top->RemainingBalls(), enemyBalls + bonus.enemyBalls);
        EXPECT_EQ(bottom->Health(), health + bonus.health);
        bottom->shootHandler->SetStatus(ShootState::CanShoot);
    }
}

TEST_F(Bonuses, HitWholeLinesWithEveryBall) {
    ArenaObject* line = Add(ObjectType::HorizontalBonus, column, 6, PlayerType::Top);
    auto* shielded = dynamic_cast<Brick*>(Add(ObjectType::ShieldedBrick, 0, 6, PlayerType::Top, 9));
    auto* weak = dynamic_cast<Brick*>(Add(ObjectType::Brick, 8, 6, PlayerType::Top, 2));
    auto* own = dynamic_cast<Brick*>(Add(ObjectType::Brick, 1, 6, PlayerType::Bottom, 9));
    auto* elsewhere = dynamic_cast<Brick*>(Add(ObjectType::Brick, 0, 7, PlayerType::Top, 9));
    Fly(5);
    // One life for each of the five balls, shield or not: 9 - 5 = 4.
    EXPECT_EQ(shielded->Life(), 4);
    EXPECT_TRUE(weak->IsDestroyed());
    EXPECT_EQ(own->Life(), 9);
    EXPECT_EQ(elsewhere->Life(), 9);
    // 5 from the shielded brick and 2 from the weak one: hits beyond a brick's life score nothing.
    EXPECT_EQ(bottom->Score(), 7);
    EXPECT_FALSE(line->IsDestroyed());
    controller->DestroyObjectsThatNeedToBeDestroyed();
    EXPECT_TRUE(line->IsDestroyed()) << "after the shot";
}

TEST_F(Bonuses, VerticalLinesReachTheWholeColumn) {
    Add(ObjectType::VerticalBonus, column, 6, PlayerType::Bottom);
    auto* last = dynamic_cast<Brick*>(Add(ObjectType::Brick, column, 0, PlayerType::Top, 9));
    Fly(4);
    // The brick is behind the skull, where no ball gets, so the 4 lives were taken by the line.
    // That the bonus belongs to the shooter's own side makes no difference.
    EXPECT_EQ(last->Life(), 5);
}

TEST_F(Bonuses, SendBallsOnInNewDirections) {
    for (PlayerType owner : {PlayerType::Bottom, PlayerType::Top}) {
        // This takes the skull away too, which would end balls that are sent on upwards. The
        // controller must also forget objects noted for removal in the round before.
        grid->Clear();
        controller->ClearToBeDestroyed();
        Add(ObjectType::BounceBonus, column, 5, owner);
        std::vector<std::pair<Ref<Ball>, Vector2>> hits;  // where each ball met it first
        std::set<int> angles;  // after that, in tens of degrees from where the bonus points
        Referable listener;
        // The event is shared by all objects, so the same ball may come up again; its first hit is
        // the one kept.
        ArenaObject::onHitAnyByBall.Add(&listener, [&](ArenaObject*, Ball* ball) {
            if (std::ranges::none_of(hits, [&](const auto& hit) { return hit.first == ball; }))
                hits.emplace_back(ball, ball->object->Position());
        });
        Fly(20, [&] {
            for (auto& [ball, place] : hits) {
                // The reference turns null once the ball is gone.
                if (!ball) continue;
                Vector2 way = Vector2(ball->object->Position()) - place;
                // Measured between 0.5 and 1 unit from the hit: far enough for a steady angle, too
                // near for a wall to have turned the ball.
                if (way.Length() < 0.5f || way.Length() > 1) continue;
                float angle = Degrees(std::atan2(way.x, owner == PlayerType::Bottom ? way.y : -way.y));
                EXPECT_LE(std::abs(angle), 61);
                // Rounded down, not towards zero, or -5 and 5 degrees would fall into the same
                // ten.
                angles.insert(int(std::floor(angle / 10)));
                place = {100, 100};  // the rest of its way may lead anywhere
            }
        });
        EXPECT_GT(angles.size(), 5u);
        bottom->shootHandler->SetStatus(ShootState::CanShoot);
    }
}

TEST_F(Bonuses, ShieldsKeepBallsInPlayForTheTurn) {
    grid->Clear();
    Add(ObjectType::Shield, column, 6, PlayerType::Top);
    auto* wall = Scenes::FindFirst<ShieldWall>();
    ASSERT_TRUE(wall);
    SpriteRenderer* left = wall->FindInChildren<SpriteRenderer>();
    float highest = 0;
    int returns = 0;
    // The ball starts low at y -6, so its launch must not count as a return. One flag is enough
    // for a volley of one ball.
    bool wasLow = true;
    Fly(1, [&] {
        for (Ball* ball : bottom->ballsContainer->Balls()) {
            bool isLow = ball && ball->object->Position().y < -5;
            returns += isLow && !wasLow;
            wasLow = isLow;
        }
        highest = std::max(highest, left->size.x);
    });
    EXPECT_GT(returns, 1) << "it came back more than once";
    // Half of the board's width of 10.8: the two halves meet in the middle.
    EXPECT_NEAR(highest, 5.4f, 0.01f) << "the wall has closed";
    controller->NextState();
    EXPECT_FALSE(bottom->ShieldActivated());
    Frames(60);
    EXPECT_FALSE(left->IsEnabled()) << "it has opened";
}
