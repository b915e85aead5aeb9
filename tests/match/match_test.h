/*
 * Gives tests a match they drive by hand: a board, a controller with two linked sides, and a list
 * of states that tests fill themselves. SetUp goes in order: first the managers, then the grid and
 * the match, then a frame in which Start runs, and last StartGame. Tests then place bricks, set
 * turn, mode or arena and call the controller directly.
 */
#pragma once
#include "base/register.h"
#include "config/colors.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "tests/engine/engine_test.h"

// A match that only tests drive. Its sides have no launchers, only their numbers.
class TestMatch : public GameplayController {
public:
    PlayerController *bottom = nullptr, *top = nullptr;  // bottom is the player of this device, and begins
    bool mission = false;
    GameMode mode = GameMode::Basic;

    struct StateList : GameplayStatesContainer {
        std::vector<Ref<GameplayState>> all;
        const std::vector<Ref<GameplayState>>& States() const override { return all; }
    };
    // From the next StartGame on.
    template <class T>
    T* AddState() {
        T* state = object->Add<T>();
        // Start has put a StateList into this field, so the cast holds only once it has run.
        // States keep the order in which they were added.
        static_cast<StateList*>(_statesContainer.Get())->all.push_back(state);
        return state;
    }

    void Start() override {
        GameplayController::Start();
        _statesContainer = object->Add<StateList>();
    }
    bool IsMission() const override { return mission; }
    GameMode CurrentGameMode() const override { return mode; }
    void SetTurn(int turn, int wave = 1) {
        _currentTurn = turn;
        _currentWave = wave;
    }
    // Also from the next StartGame on.
    void SetArena(ArenaData arena) {
        arena.Id = "arena";
        arena.IsEnabled = true;
        ArenaConfigs configs;
        configs.ArenaData = {arena};
        _arenaSet = Resources::FindAsset<class ArenaSet>("ArenaSet");
        _initData = Resources::FindAsset<class InitData>("InitData");
        // Clearing first leaves the given arena as the only one in the set.
        _arenaSet->Clear();
        _arenaSet->Fill(configs);
        _arenaSet->SelectArena(arena.Id);
    }
    void Initialize() override {
        bottom = AddSide(PlayerType::Bottom);
        top = AddSide(PlayerType::Top);
        bottom->Enemy = top;
        top->Enemy = bottom;
        _startingPlayer = _currentPlayer = _localPlayerController = bottom;
    }

private:
    PlayerController* AddSide(PlayerType type) {
        // The side is not woken here, so its type, controller and Info are set by hand.
        auto* side = Object::CreateAsleep("Side", object)->Add<PlayerController>();
        side->Type = type;
        side->SetController(this);
        side->Info = std::make_shared<PlayerInfo>();
        return side;
    }
};

// A started match on an empty board of 9 x 11, in no state.
class MatchTest : public EngineTest {
protected:
    TestMatch* match = nullptr;
    GridController* grid = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        for (const char* manager : {"ColorsManager", "SoundManager"}) Resources::Template(manager)->Copy();
        Object* board = Object::Create("Board");
        grid = board->Add<GridController>();
        match = board->Add<TestMatch>();
        // Start has to run before StartGame, because it creates the list of states.
        Frames(1);
        match->StartGame(false);
    }

    Brick* AddBrick(int x, int y, int life, PlayerType owner, ObjectType type = ObjectType::Brick,
                    bool replace = false) {
        auto model = std::make_shared<BrickObjectModel>(type);
        model->Value = life;
        // The maximum is above the starting life, 20 for a brick of 10, so a test brick doesn't
        // begin at its limit.
        model->MaxValue = 2 * life;
        // Null if what the grid made is not a Brick.
        return dynamic_cast<Brick*>(grid->CreateArenaObject(model, x, y, owner, replace));
    }
};
