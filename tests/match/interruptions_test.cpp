/*
 * Cuts turns off by surrender, restart, a change of state or a hidden window, and checks that
 * nothing of the old turn goes on and no result changes. A typical test places objects, sends the
 * controller into a state, runs frames up to a chosen moment and interrupts there. Board and
 * ExpectPicturesAgreeWithTheRules read the outcome. The frame counts are tied to the length of the
 * animations, so changed timings can move an interruption to another moment without failing a
 * test.
 */
#include <gmock/gmock.h>
#include "base/guid.h"
#include "engine/draw/line_renderer.h"
#include "match/aiming/pointer.h"
#include "match/balls/ball.h"
#include "match/balls/balls_container.h"
#include "match/board/bounds.h"
#include "match/match_mode.h"
#include "match/objects/bonuses.h"
#include "match/objects/shooting_brick.h"
#include "match/player_info.h"
#include "match/states/attack_enemy_bricks.h"
#include "match/states/create_formation.h"
#include "match/states/special_bricks.h"
#include "pvp/move_objects_pvp.h"
#include "tests/match/players_turn_test.h"

namespace {
constexpr PlayerType Bottom = PlayerType::Bottom, Top = PlayerType::Top;

// What happens when a turn is cut off.
class Interruptions : public PlayersTurnTest {
protected:
    GameplayControllerPVP* Duel() { return static_cast<GameplayControllerPVP*>(controller); }

    // Lets one test play several matches. Pointers taken before the call belong to the old match,
    // so the fixture's fields have to be read again.
    void BeginAnew() {
        TearDown();
        SetUp();
    }

    // Something for every state to be busy with.
    void FillBoard() {
        // Rows count from the top, so the brick at 3,1 is about to reach the upper player, while
        // the two in column 6 stand face to face and strike each other.
        Add(ObjectType::ShootingBrick, 0, 8, Bottom, 5);
        Add(ObjectType::KnightBrick, 1, 5, Bottom, 5);
        Add(ObjectType::Brick, 1, 3, Top, 2);
        Add(ObjectType::TankBrick, 2, 2, Bottom, 9);
        Add(ObjectType::Brick, 3, 1, Bottom, 4);
        Add(ObjectType::Brick, 6, 5, Bottom, 3);
        Add(ObjectType::Brick, 6, 4, Top, 3);
    }

    std::string Board() {
        std::string text = Concat("launcher ", bottom->pointer->object->Position().x);
        for (const auto& cell : grid->Cells())
            if (cell->Taken())
                text += Concat(" ", cell->X(), ",", cell->Y(), ":", cell->ArenaObject()->Model()->Value);
        return text;
    }

    void ExpectPicturesAgreeWithTheRules() {
        EXPECT_THAT(Scenes::FindAll<ShootingBrickBullet>(), testing::IsEmpty());
        for (Brick* brick : Scenes::FindAll<Brick>()) {
            // A brick without a cell has no place to compare, so the helper returns here; the
            // calling test goes on.
            ASSERT_TRUE(brick->Cell()) << brick->object->name;
            EXPECT_GT(brick->Life(), 0) << brick->object->name;
            EXPECT_EQ(brick->object->LocalPosition(), grid->GetWorldPosition(brick->Cell()))
                << brick->object->name;
        }
    }
};

TEST_F(Interruptions, NothingOfAStateOutlastsTheMatch) {
    using Jump = void (GameplayController::*)();
    // Shared by three cases: the same state is cut off after 10, 75 and 130 frames, while
    // different objects act.
    Jump specials = &GameplayController::GoToState<GameplayStateSpecialBricks>;
    struct Case {
        const char* name;
        Jump state;
        int frames;
    } cases[] = {
        {"a bullet flies", specials, 10},
        {"a knight jumps", specials, 75},
        {"a tank drives", specials, 130},
        {"a brick is about to arrive", &GameplayController::GoToState<GameplayStateMoveObjectsPVP>, 3},
        {"two bricks strike", &GameplayController::GoToState<GameplayStateAttackEnemyBricks>, 5},
    };
    for (auto [name, state, frames] : cases) {
        SCOPED_TRACE(name);
        BeginAnew();
        FillBoard();
        (controller->*state)();
        Frames(frames);
        Duel()->Surrender();
        // Taken after the surrender, so that only damage and state changes in the following 240
        // frames count.
        int health = top->Health(), stateIndex = controller->CurrentStateIndex();
        Frames(60 * 4);
        EXPECT_EQ(top->Health(), health);
        EXPECT_EQ(controller->CurrentStateIndex(), stateIndex);
        ExpectPicturesAgreeWithTheRules();
    }
}

TEST_F(Interruptions, APromptRematchGetsNothingOfTheOldDuel) {
    FillBoard();
    controller->GoToState<GameplayStateSpecialBricks>();
    Frames(130);
    controller->Restart();
    Frames(115);  // the formation has not begun yet
    EXPECT_EQ(controller->CurrentState(), controller->GetState<GameplayStateCreateFormation>());
    for (PlayerController* player : controller->Players()) EXPECT_EQ(player->Health(), player->MaxHealth());
    EXPECT_THAT(Scenes::FindAll<Brick>(), testing::IsEmpty());
}

TEST_F(Interruptions, ABrickStrikesBeforeItsStateIsLeft) {
    Add(ObjectType::Brick, 3, 1, Bottom, 4);
    controller->GoToState<GameplayStateMoveObjectsPVP>();
    while (dynamic_cast<GameplayStateMoveObjectsPVP*>(controller->CurrentState())) Frames(1);
    // Read as soon as the state is left: the damage, equal to the brick's life of 4, must be dealt
    // by then.
    EXPECT_EQ(top->Health(), top->MaxHealth() - 4);
}

TEST_F(Interruptions, AVolleyEndsWithItsTurnAndTheNextOneMovesTheLauncher) {
    bottom->shootHandler->SetAmmos(30);
    bottom->shootHandler->MakeLocalShoot(10);
    while (!bottom->returnBound->firstBallReturnedToPointer) Frames(1);
    // Entering the shooting state has to remove the balls still in flight. The flag set by the
    // first ball must be cleared too, or the launcher would not move in the second volley.
    controller->GoToState<GameplayStateShootPVP>();
    Frames(2);
    EXPECT_EQ(bottom->ballsContainer->childCount(), 0);

    float before = bottom->pointer->object->Position().x;
    bottom->shootHandler->SetAmmos(1);
    bottom->shootHandler->MakeLocalShoot(10);
    while (bottom->HasTurn()) Frames(1);
    EXPECT_NE(bottom->pointer->object->Position().x, before);
}

TEST_F(Interruptions, HidingTheWindowChangesNoVolley) {
    auto play = [this](int pauseFrame) {
        BeginAnew();
        for (int x = 0; x < 9; ++x)
            for (int y = 1; y < 5; ++y)
                if ((x * 3 + y) % 4) Add(ObjectType::Brick, x, y, Top, 1 + (x + y) % 3);
        bottom->SetStartingBallPosition({0, -6});
        bottom->shootHandler->SetAmmos(25);
        std::vector<int> hits;
        Referable listener;
        Brick::onBrickHitByBall.Add(&listener, [&](Brick* brick, Ball*, bool) {
            // Column and row in one number: a brick at 3,2 gives 302. The order of the hits is
            // compared too, so equal boards are not enough.
            hits.push_back(brick->Model()->PositionX * 100 + brick->Model()->PositionY);
        });
        bottom->shootHandler->MakeLocalShoot(21);
        for (int frame = 0; bottom->HasTurn(); ++frame) {
            if (frame == pauseFrame) App::SetPaused(true), App::SetPaused(false);
            Frames(1);
        }
        return std::pair(Board(), hits);
    };
    // No frame has the number -1, so this run has no pause.
    auto undisturbed = play(-1);
    for (int frame : {0, 7, 45}) EXPECT_EQ(play(frame), undisturbed) << frame;
}

TEST_F(Interruptions, HidingTheWindowMakesTheBotFireOnlyInItsTurn) {
    controller->SetCurrentPlayer(top);
    controller->GoToState<GameplayStateAttackEnemyBricks>();
    top->shootHandler->SetStatus(ShootState::CanShoot);  // as at the start of a duel
    int shots = top->TotalShots;
    App::SetPaused(true);
    App::SetPaused(false);
    // Being ready to shoot isn't enough: coming back from a pause fires only in the shooting
    // state, and there at once, as no frame runs before the count is read.
    EXPECT_EQ(top->TotalShots, shots);

    controller->GoToState<GameplayStateShootPVP>();
    App::SetPaused(true);
    App::SetPaused(false);
    EXPECT_EQ(top->TotalShots, shots + 1);
}

TEST_F(Interruptions, ABounceBonusThatStillGrowsDeflectsAlike) {
    auto landing = [this](float scale) {
        BeginAnew();
        Add(ObjectType::BounceBonus, 4, 8, Bottom)->object->SetLocalScale({scale, scale, scale});
        // The same seed in both runs leaves the scale as the only difference, 0 at the start of
        // the growth against 1 at full size.
        controller->Random() = Random(5);
        Shoot(1);
        return bottom->pointer->object->Position().x;
    };
    EXPECT_EQ(landing(0), landing(1));
}

TEST_F(Interruptions, AMatchCanEndInTheFrameOfItsStart) {
    controller->Restart();
    Duel()->Surrender();
    Frames(2);
    EXPECT_TRUE(controller->HasEnded());
    // The launcher must stand at its height though no frame ran between start and end.
    EXPECT_EQ(Duel()->BottomPlayer()->pointer->object->Position().y, -6);
}

TEST_F(Interruptions, TheLocalSideIsBlueAtTheTopToo) {
    auto launcher = [](PlayerController* side) {
        return side->object->FindChild("Launcher/Base")->Get<SpriteRenderer>()->sprite;
    };
    const Sprite *blue = launcher(bottom), *red = launcher(top);
    Color blueLine = GameBounds::instance->bottomLine->GetColor();
    // If both looks were equal, the checks below would prove nothing.
    ASSERT_NE(blue, red);
    MatchMode::isRotated = true;
    controller->Restart();
    EXPECT_EQ(controller->LocalPlayerController(), Duel()->TopPlayer());
    EXPECT_EQ(launcher(Duel()->TopPlayer()), blue);
    EXPECT_EQ(launcher(Duel()->BottomPlayer()), red);
    EXPECT_EQ(GameBounds::instance->upperLine->GetColor(), blueLine);
}
}  // namespace
