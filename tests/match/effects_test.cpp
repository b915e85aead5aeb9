/*
 * Checks that a hit, a break and a collected bonus each show something, and that it goes away by
 * itself. The number of particle systems at rest is the measure: a break raises it, and later it
 * must be back.
 */
#include "engine/draw/particles.h"
#include "engine/scenes/scene.h"
#include "match/balls/ball.h"
#include "match/objects/bonuses.h"
#include "match/show/effects_controller.h"
#include "tests/match/match_test.h"

using Effects = MatchTest;

TEST_F(Effects, ComeFromHitsBreaksAndBonusesAndGoByThemselves) {
    Resources::Template("Match/Effects")->Copy();
    Ball* ball = Object::CreateAsleep("Ball")->Add<Ball>();
    ball->player = match->bottom;
    auto effects = [] { return Scenes::FindAll<ParticleSystem>().size(); };
    // Counted after the template is copied, because its own systems stay in the scene.
    size_t atRest = effects();

    Brick* brick = AddBrick(4, 4, 2, PlayerType::Top);
    brick->OnHitByBall(ball);
    EXPECT_TRUE(Scenes::FindFirst<EffectsController>()->FindInChildren<ParticleSystem>()->IsAlive());
    // A mere hit plays a system that is already there, so the number stays.
    EXPECT_EQ(effects(), atRest);
    brick->OnHitByBall(ball);
    EXPECT_GT(effects(), atRest);

    PlusBonus::OnPlusBonusCollected(
        grid->CreateArenaObject(std::make_shared<ArenaObjectModel>(ObjectType::PlusBonus), 2, 2,
                                PlayerType::Top, false)
            ->Get<PlusBonus>(),
        ball);
    auto* plus = Scenes::FindFirst<BallPlus1>();
    ASSERT_TRUE(plus);
    Frames(10);
    EXPECT_GT(plus->object->Position().y, grid->GetWorldPosition(2, 2).y);
    EXPECT_LT(plus->textMesh->Alpha(), 1);

    Frames(90);
    EXPECT_EQ(effects(), atRest);
    EXPECT_FALSE(Scenes::FindFirst<BallPlus1>());
}
