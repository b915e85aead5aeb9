/*
 * Checks what happens to a single brick when it is hit, healed, frozen, charmed, hidden or taken
 * back from the pool. A sleeping ball of the bottom side is handed straight to the brick, so no
 * flight is needed and the ball's side decides whether a hit hurts. A brick's life and the number
 * it shows can differ for a while, which is why tests look at both. Listeners on the brick's own
 * and on the shared events write down what others are told.
 */
#include <gmock/gmock.h>
#include "engine/objects/by_name.h"
#include "engine/physics/collider.h"
#include "match/balls/ball.h"
#include "tests/match/match_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
constexpr PlayerType bottom = PlayerType::Bottom, top = PlayerType::Top;

// Fades what the current side gets, as the shot of a duel does.
struct HidingState : GameplayState {
    void OnEnter() override {}
    void OnExit() override {}
    bool HidesOwnBricks() const override { return true; }
    BOOST_DESCRIBE_CLASS(HidingState, (GameplayState), (), (), ())
};

class Bricks : public MatchTest {
protected:
    Ball* ball = nullptr;  // of the bottom side

    void SetUp() override {
        MatchTest::SetUp();
        ball = Object::CreateAsleep("Ball")->Add<Ball>();
        ball->player = match->bottom;
    }
    const std::string& ShownLife(Brick* brick) { return brick->FindInChildren<Text>()->GetText(); }
    Color ColorOf(Brick* brick) { return brick->object->FindChild("Look/Body")->Get<Drawable>()->GetColor(); }
};
}  // namespace

TEST_F(Bricks, DieOfTheLastHitInThisOrder) {
    std::vector<std::string> told;
    Referable listener;
    // Both helpers build listeners that append to told. This one accepts any arguments, since the
    // events differ in theirs; the other also notes the life left and the life lost, so a last hit
    // reads "damaged 0 -1".
    auto tell = [&](const char* what) { return [&told, what](auto...) { told.push_back(what); }; };
    auto tellLives = [&](const char* what) {
        return [&told, what](Brick*, Ball*, int life, int lost) {
            told.push_back(Concat(what, life, " -", lost));
        };
    };
    Brick* brick = AddBrick(4, 4, 2, top);
    // This hit comes before the listeners are added, so told holds the events of the last hit
    // alone.
    brick->OnHitByBall(ball);
    EXPECT_EQ(ShownLife(brick), "1");

    brick->onHit.Add(&listener, tell("hit"));
    brick->onDestroy.Add(&listener, tell("destroy"));
    ArenaObject::onHitAnyByBall.Add(&listener, tell("hit any"));
    ArenaObject::onAnyDestroyed.Add(&listener, tell("destroyed any"));
    Brick::onAnyDamaged.Add(&listener, tellLives("damaged "));
    Brick::onAnyVisualDamaged.Add(&listener, tellLives("shown "));
    Brick::onBrickDestroyedByBall.Add(&listener, tell("destroyed by ball"));
    Brick::onBrickDestroyed.Add(&listener, tell("destroyed"));
    Brick::onBrickHitByBall.Add(&listener, tell("hit by ball"));
    brick->OnHitByBall(ball);
    // The order is part of the contract: the damage is told before it is shown, and the brick's
    // own listeners hear of a hit or an end before those who listen to any object.
    EXPECT_THAT(told, ElementsAre("hit", "hit any", "damaged 0 -1", "destroyed by ball", "shown 0 -1",
                                  "destroyed", "destroy", "destroyed any", "hit by ball"));
    EXPECT_FALSE(grid->GetCell(4, 4)->Taken());
    EXPECT_EQ(match->bottom->Score(), 2);
    EXPECT_EQ(match->bottom->DamageDone(), 0) << "there is no skill to charge";

    // The broken brick can still be called. A further blow is reported as an error and does not
    // run the events again.
    brick->TakeDamage(1, nullptr, true);
    EXPECT_THAT(TakeErrors(), ElementsAre("Brick wants to be destroyed twice"));
}

TEST_F(Bricks, AreSafeFromTheirOwnSide) {
    Referable listener;
    int hits = 0;
    Brick* brick = AddBrick(4, 4, 2, bottom);
    // Adding the flag counts a hit only if it came from the owner, so one check covers both that
    // the event is told and that it names the right side.
    Brick::onBrickHitByBall.Add(&listener, [&](Brick*, Ball*, bool byOwner) { hits += byOwner; });
    brick->OnHitByBall(ball);
    EXPECT_EQ(brick->Life(), 2);
    EXPECT_EQ(hits, 1);
}

TEST_F(Bricks, ShowHiddenDamageStepByStep) {
    Brick* brick = AddBrick(4, 4, 5, top);
    brick->TakeDamage(1, nullptr, false);
    brick->TakeDamage(7, nullptr, false);
    // Hidden damage is queued as the life after each blow: 5 - 1 = 4, then 4 - 7 = -3. Each visual
    // update shows one entry, so the brick breaks with the second update and not when its life
    // falls below zero.
    EXPECT_THAT(brick->LifeSteps(), ElementsAre(4, -3));
    EXPECT_EQ(ShownLife(brick), "5");
    brick->UpdateVisuals(nullptr, true);
    EXPECT_EQ(ShownLife(brick), "4");
    EXPECT_FALSE(brick->IsDestroyed());
    brick->UpdateVisuals(nullptr, true);
    EXPECT_TRUE(brick->IsDestroyed());
}

TEST_F(Bricks, HealUpToTheirCap) {
    struct Case {
        int life, gain;
        bool limited;
        // A limited gain stops at the cap of 8, so 7 + 4 gives 8. An unlimited one passes it and
        // gives 11.
        int result;
    } cases[] = {{7, 4, true, 8}, {8, 4, true, 8}, {8, 4, false, 12}, {7, 4, false, 11}};
    Brick* brick = AddBrick(4, 4, 5, top);
    for (auto [life, gain, limited, result] : cases) {
        brick->ChangeLifeValues(life, 8, true);
        brick->AddLife(gain, limited, true);
        EXPECT_EQ(brick->Life(), result);
        EXPECT_EQ(ShownLife(brick), ToText(result));
    }
    // A life above the given cap lifts the cap: 10 with a cap of 4 leaves a maximum of 10.
    brick->ChangeLifeValues(10, 4, true);
    EXPECT_EQ(brick->MaxLife(), 10);
    brick->AddLife(2, false, false);
    EXPECT_THAT(brick->LifeSteps(), ElementsAre(10)) << "healing records the life before it";
}

TEST_F(Bricks, StandStillWhileFrozen) {
    Brick* brick = AddBrick(4, 4, 5, top);
    Text* life = brick->FindInChildren<Text>();
    brick->Freeze(2);
    EXPECT_EQ(life->GetColor(), (Color{0, 1, 1, 1}));
    // Asking uses up the frost: after Freeze(2) two questions are answered with no and the third
    // with yes. A further call to CanMove, even just to look, would thaw the brick too early.
    EXPECT_FALSE(brick->CanMove());
    EXPECT_FALSE(brick->CanMove());
    EXPECT_TRUE(brick->CanMove());
    EXPECT_EQ(life->GetColor(), ColorsManager::instance->lifeTextColor);
}

TEST_F(Bricks, HaveTheColourOfTheirSideAndLife) {
    const ColorsManager& colors = *ColorsManager::instance;
    Brick* brick = AddBrick(4, 4, 5, bottom);
    Frames(30);
    // The place on the gradient is a tenth of the life: 5 lives give 0.5, and the 4 left after the
    // hit below give 0.4.
    EXPECT_EQ(ColorOf(brick), colors.bottomBrickColor.At(0.5f));
    brick->Charm();
    EXPECT_EQ(brick->Owner(), top);
    EXPECT_EQ(ColorOf(brick), colors.topBrickColor.At(0.5f));

    // A hit flashes white and ends in the new colour.
    brick->OnHitByBall(ball);
    // The charmed brick now belongs to the top side, so the bottom side's ball does hurt it.
    Frames(1);
    EXPECT_EQ(ColorOf(brick), Color());
    Frames(10);
    EXPECT_EQ(ColorOf(brick), colors.topBrickColor.At(0.4f));

    // Interface parts read by name what a brick announces.
    EXPECT_EQ(NamedMember::Find(brick, "Text").Read().ToText(), brick->Text());
    EXPECT_TRUE(NamedMember::Find(brick, "Color"));
}

TEST_F(Bricks, OfTheShooterAreHiddenAndLetBallsThrough) {
    Brick* brick = AddBrick(4, 4, 5, bottom);
    brick->SetHidden(true);
    // The collider switches at once, while the colour needs frames to fade, hence the wait before
    // the alpha is read.
    EXPECT_FALSE(brick->Collider2D()->IsEnabled());
    Frames(30);
    EXPECT_FLOAT_EQ(ColorOf(brick).a, 0.3f);
    brick->SetHidden(false);
    EXPECT_TRUE(brick->Collider2D()->IsEnabled());
    Frames(30);
    EXPECT_EQ(ColorOf(brick).a, 1);

    match->AddState<HidingState>();
    match->StartGame(true);
    EXPECT_FALSE(AddBrick(4, 4, 5, bottom)->Collider2D()->IsEnabled());
    EXPECT_TRUE(AddBrick(5, 4, 5, top)->Collider2D()->IsEnabled());
}

TEST_F(Bricks, BackFromThePoolAreNew) {
    Brick* brick = AddBrick(4, 4, 5, top);
    int id = brick->ArenaObjectID();
    brick->Freeze(3);
    brick->SetHidden(true);
    brick->DestroySelf();

    Referable listener;
    int lost = 0;
    Brick::onAnyVisualDamaged.Add(&listener, [&](Brick*, Ball*, int, int by) { lost = by; });
    // The pool hands out the same object again, so whatever its former life left behind would show
    // here.
    EXPECT_EQ(AddBrick(0, 1, 3, bottom), brick);
    // The change counts from 0 to 3, which is a loss of -3. Counted from the old life of 5 it
    // would be 2 and pass for damage.
    EXPECT_EQ(lost, -3) << "coming back with less life is no damage";
    EXPECT_GT(brick->ArenaObjectID(), id);
    EXPECT_FALSE(brick->IsDestroyed());
    EXPECT_TRUE(brick->CanMove());
    EXPECT_TRUE(brick->Collider2D()->IsEnabled());
    EXPECT_EQ(brick->Collider2D()->WorldBounds().center, grid->GetWorldPosition(0, 1));
    EXPECT_EQ(ShownLife(brick), "3");
}

TEST_F(Bricks, ExplosionsHealTheCurrentSideAndBreakTheOther) {
    Brick* bomb = AddBrick(4, 4, 1, bottom, ObjectType::BombBrick);
    Brick* own = AddBrick(3, 3, 4, bottom);
    Brick* enemy = AddBrick(5, 5, 4, top);
    // Two columns from the bomb, so out of reach, while the bricks diagonally next to it are
    // struck.
    Brick* farEnemy = AddBrick(6, 5, 4, top);
    bomb->TakeDamage(1, nullptr, true);
    EXPECT_EQ(own->Life(), 8);
    EXPECT_TRUE(enemy->IsDestroyed());
    EXPECT_EQ(farEnemy->Life(), 4);
}

REGISTER(HidingState);
