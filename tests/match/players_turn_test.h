#pragma once
#include "base/random.h"
#include "config/arena_set.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/shoot_pvp.h"
#include "tests/engine/engine_test.h"

// A real duel in which it is the turn of the player of this device, at the bottom. The board is empty.
class PlayersTurnTest : public EngineTest {
protected:
    GameplayController* controller = nullptr;
    GridController* grid = nullptr;
    PlayerController *bottom = nullptr, *top = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        SharedRandom::Seed(1);
        Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
        Scenes::Load("GameplayPVP");
        controller = Scenes::FindFirst<GameplayControllerPVP>();
        for (int frame = 0; frame < 60 * 60 && !IsPlayersTurn(); ++frame) Frames(1);
        ASSERT_TRUE(IsPlayersTurn());
        controller->CurrentState()->SetEnabled(false);  // the time of the turn doesn't run out
        grid = controller->Grid();
        grid->Clear();
        bottom = controller->CurrentPlayer();
        top = bottom->Enemy;
    }

    bool IsPlayersTurn() const {
        PlayerController* player = controller->CurrentPlayer();
        return player && player->Type == PlayerType::Bottom && player->HasTurn() &&
               dynamic_cast<GameplayStateShootPVP*>(controller->CurrentState());
    }

    ArenaObject* Add(ObjectType type, int x, int y, PlayerType owner, int life = 0) {
        auto model = std::make_shared<BrickObjectModel>(type);
        model->Value = life;
        model->MaxValue = 2 * life;
        return grid->CreateArenaObject(model, x, y, owner, false);
    }

    // Straight up the middle column, and waits for the end of the volley.
    void Shoot(int balls) {
        bottom->SetStartingBallPosition({0, -6});
        bottom->shootHandler->SetAmmos(balls);
        bottom->shootHandler->MakeLocalShoot(0);
        for (int frame = 0; frame < 60 * 60 && bottom->HasTurn(); ++frame) Frames(1);
    }
};
