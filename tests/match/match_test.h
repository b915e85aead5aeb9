#pragma once
#include "app/colors.h"
#include "engine/scene.h"
#include "match/brick.h"
#include "match/gameplay_controller.h"
#include "match/grid_controller.h"
#include "match/player_controller.h"
#include "tests/engine/engine_test.h"

// A match that only tests drive: two sides without launchers, and states that the test adds itself.
class TestMatch : public GameplayController {
public:
    PlayerController *bottom = nullptr, *top = nullptr;  // bottom is the player of this device, and begins

    void Initialize() override {
        bottom = AddSide(PlayerType::Bottom);
        top = AddSide(PlayerType::Top);
        bottom->Enemy = top;
        top->Enemy = bottom;
        _startingPlayer = _currentPlayer = _localPlayerController = bottom;
    }
    void SetStates(GameplayStatesContainer* container) { _statesContainer = container; }

private:
    // Asleep: a side is only its numbers here.
    PlayerController* AddSide(PlayerType type) {
        auto* side = Object::CreateAsleep("Side", object)->Add<PlayerController>();
        side->Type = type;
        side->SetController(this);
        return side;
    }

    BOOST_DESCRIBE_CLASS(TestMatch, (GameplayController), (), (), ())
};

// A started match on an empty board of 9 x 11, in no state.
class MatchTest : public EngineTest {
protected:
    TestMatch* match = nullptr;
    GridController* grid = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        Resources::Template("ColorsManager")->Copy();
        Object* board = Object::Create("Board");
        grid = board->Add<GridController>();
        match = board->Add<TestMatch>();
        match->SetStates(board->Add<GameplayStatesContainer>());
        Frames(1);
        match->StartGame(false);
    }

    Brick* AddBrick(int x, int y, int life, PlayerType owner, ObjectType type = ObjectType::Brick) {
        auto model = std::make_shared<BrickObjectModel>(type);
        model->Value = life;
        model->MaxValue = 2 * life;
        return dynamic_cast<Brick*>(grid->CreateArenaObject(model, x, y, owner, false));
    }
};
