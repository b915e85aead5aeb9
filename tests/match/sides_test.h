/*
 * Builds a two-sided match in code, on an empty board and without a turn order, for tests that
 * touch the screen. SetUp makes one board object with the grid, the match and a step counter; the
 * match's Initialize copies both player templates, links them as enemies and makes the bottom one
 * current and local. The fixture keeps its own copies of the match's player pointers. Each touch
 * is followed by one frame, in which the game can react to it.
 */
#pragma once
#include "config/arena_set.h"
#include "engine/app/input.h"
#include "engine/scenes/resources.h"
#include "match/aiming/ai.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "profile/items/base_item_set.h"
#include "tests/engine/engine_test.h"

// A match without turn states: whoever the test tells to may aim.
class SidesMatch : public GameplayController {
public:
    PlayerController *bottom = nullptr, *top = nullptr;  // bottom is the player of this device

    void Initialize() override {
        _baseItemSet = Resources::FindAsset<class BaseItemSet>("BaseItemSet");
        _baseItemSet->FillWithoutLogin();
        _arenaSet = Resources::FindAsset<class ArenaSet>("ArenaSet");
        _statesContainer = GetOrAdd<GameplayStatesContainer>();
        bottom = AddSide("Match/PlayerBottom", PlayerType::Bottom);
        top = AddSide("Match/PlayerTop", PlayerType::Top);
        bottom->Enemy = top;
        top->Enemy = bottom;
        bottom->SetIsLocal(true);
        _startingPlayer = _currentPlayer = _localPlayerController = bottom;
    }

private:
    PlayerController* AddSide(const char* from, PlayerType type) {
        // The copy sleeps until its type and controller are set, so that it wakes with both in
        // place.
        Object* side = Resources::Template(from)->CopyAsleep(object);
        auto* player = side->Get<PlayerController>();
        player->Type = type;
        player->SetController(this);
        side->Wake();
        PlayerProps props;
        props.BallId = "Ball_White";
        props.BallCount = 3;
        props.Health = 100;
        player->SetPlayerProps(props);
        return player;
    }

    BOOST_DESCRIBE_CLASS(SidesMatch, (GameplayController), (), (), ())
};

class CountsSteps : public Behaviour {
public:
    // Fixed steps since the board was made, by which a test can measure time.
    int steps = 0;
    void FixedUpdate() override { ++steps; }
    BOOST_DESCRIBE_CLASS(CountsSteps, (Behaviour), (), (), ())
};

// Both launchers on an empty board. The screen is 1000 x 2000 pixels, so that shares of it are whole numbers.
class SidesTest : public EngineTest {
protected:
    SidesMatch* match = nullptr;
    GridController* grid = nullptr;
    PlayerController *bottom = nullptr, *top = nullptr;
    CountsSteps* clock = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(1000, 2000);
        for (const char* name : {"SoundManager", "ColorsManager", "Match/Camera", "Match/Bounds"})
            Resources::Template(name)->Copy();
        Object* board = Object::Create("Board");
        grid = board->Add<GridController>();
        match = board->Add<SidesMatch>();
        clock = board->Add<CountsSteps>();
        Frames(1);
        match->StartGame(false);
        // Initialize fills these pointers, so they can be copied only after it has run.
        bottom = match->bottom;
        top = match->top;
        Frames(2);
    }

    void Touch(TouchPhase phase, Vector2 place) {
        // The same finger, 7, in each phase makes Began and Moved parts of one touch.
        Input::FeedTouch(7, phase, place);
        Frames(1);
    }
    // The finger stays down at the end; a release has to be fed separately with Touch.
    void Drag(Vector2 from, Vector2 to) {
        Touch(TouchPhase::Began, from);
        Touch(TouchPhase::Moved, to);
    }

    // Returns null if the type doesn't make a Brick. A life of 3 gives a maximum of 6, which
    // leaves room for healing.
    Brick* AddBrick(int x, int y, int life, PlayerType owner, ObjectType type = ObjectType::Brick) {
        auto model = std::make_shared<BrickObjectModel>(type);
        model->Value = life;
        model->MaxValue = 2 * life;
        return dynamic_cast<Brick*>(grid->CreateArenaObject(model, x, y, owner, false));
    }
};
