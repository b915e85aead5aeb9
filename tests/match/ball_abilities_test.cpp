/*
 * Checks how abilities attached to a ball are found, flash and do damage. The ball is built asleep
 * with a child part for the ability, and it looks for that ability when it wakes, so the component
 * has to be added first. After that the tests drive it by a delayed end, a direct call for a hit,
 * or an overlap in physics.
 */
#include "engine/physics/collider.h"
#include "engine/scenes/resources.h"
#include "match/balls/ball.h"
#include "match/show/laser_effect.h"
#include "tests/match/match_test.h"

namespace {
class BallAbilities : public MatchTest {
protected:
    Ball* ball = nullptr;
    Object* part = nullptr;  // of the ball, with its ability

    void SetUp() override {
        MatchTest::SetUp();
        Object* object = Object::CreateAsleep("Ball");
        object->Add<SpriteRenderer>();
        ball = object->Add<Ball>();
        ball->player = match->bottom;
        part = Object::Create("Ability", object);
        part->layer = LayerByName("Ball");
    }
    template <class T>
    T* Wake() {
        // The order matters: type and component must be there before the ball wakes, since it
        // takes over both.
        T* ability = part->Add<T>();
        ability->type = BallAbilityType::bomb;
        ball->object->Wake();
        return ability;
    }
};

TEST_F(BallAbilities, AreFoundByTheirBall) {
    BallAbility* ability = Wake<BallAbility>();
    EXPECT_EQ(ball->ability, ability);
    EXPECT_EQ(ball->abilityType, BallAbilityType::bomb);
}

TEST_F(BallAbilities, FlashAtTheEndAndAtBricks) {
    Object* bomb = Resources::Template("Pool/Bomb")->Copy();
    auto* flash = bomb->Get<LaserEffect>();
    Wake<BallAbility_Bomb>()->laser = flash;
    Frames(1);
    EXPECT_FALSE(flash->laser->IsActive());
    ball->StartRoutine(ball->DestoyBallDelay(0.1f));
    // The delay of 0.1 seconds is 6 frames: nothing after 5, the flash by the 8th.
    Frames(5);
    EXPECT_FALSE(flash->laser->IsActive());
    Frames(3);
    EXPECT_TRUE(flash->laser->IsActive());
}

TEST_F(BallAbilities, FlashAlongTheRowOfABrick) {
    Wake<BallAbility_Horizontal>()->OnHitBrick(AddBrick(4, 4, 2, PlayerType::Top));
    auto* flash = part->FindInChildren<LaserEffect>();
    ASSERT_TRUE(flash);
    EXPECT_TRUE(flash->laser->IsActive());
}

TEST_F(BallAbilities, HitWhatComesIntoTheirArea) {
    Brick* brick = AddBrick(4, 4, 5, PlayerType::Top);
    part->Add<CircleCollider>()->isTrigger = true;
    part->Add<AbilityDestroy>();
    ball->object->SetPosition({0, -6, 0});
    ball->object->Wake();
    Frames(3);
    EXPECT_EQ(brick->Life(), 5);
    ball->object->SetPosition(brick->object->Position());
    Frames(5);
    // Five frames of overlap cost one life, not one per frame.
    EXPECT_EQ(brick->Life(), 4);
}
}  // namespace
