/*
 * Turns the kinds in row 0 of GameplayStateGenerateObjects into brick models and places them in
 * one row of the board, so that state must have run before. Life grows with the wave, and a
 * shuffle decides the columns. In the tutorial the top side's row is thinned and weakened first.
 */
#include "match/states/create_bricks.h"
#include <boost/describe/enum_to_string.hpp>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/states/generate_objects.h"

namespace {
constexpr float spawnTime = 0.3f;  // seconds, until the bricks have appeared

// Against the learner the bot gets fewer bricks, and weaker ones.
std::vector<ObjectType> EverySecond(const std::vector<ObjectType>& kinds) {
    std::vector<ObjectType> thinned;
    // Keeps indexes 1, 3 and so on: two of five kinds, one of three.
    for (size_t i = 1; i < kinds.size(); i += 2) thinned.push_back(kinds[i]);
    return thinned;
}
}  // namespace

void GameplayStateCreateBricks::OnInitialize() {
    ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
    _initialBrickHealth = arena->InitialBrickHealth();
    _brickHealthIncrement = arena->BrickHealthIncrement();
}

void GameplayStateCreateBricks::OnEnter() {
    PlayerType side = CurrentPlayer()->Type;
    // With height 12 this is row 10 for the bottom side and row 1 for the top.
    int row = side == PlayerType::Bottom ? Grid()->Height() - 2 : 1;
    auto models = GenerateRow(_controller->GetState<GameplayStateGenerateObjects>()->GetRow(0));
    for (size_t x = 0; x < models.size(); ++x) {
        // The index of a model is its column, so holes are skipped here and not left out of the
        // list.
        if (models[x]->Type == ObjectType::Empty) continue;
        if (ArenaObject* brick = Grid()->CreateArenaObject(models[x], int(x), row, side, false))
            brick->SpawnAnimation();
    }
    NextStateAfter(spawnTime);
}

// As many models as the board has columns: the bricks at random places, holes between them.
std::vector<ArenaObjectModelPtr> GameplayStateCreateBricks::GenerateRow(std::vector<ObjectType> kinds) {
    Random& random = _controller->Random();
    bool isEasy =
        GameplayController::Tutorial() && CurrentPlayer()->Type == PlayerType::Top && kinds.size() > 2;
    // A row of one or two kinds is not thinned, and its bricks keep their full life.
    if (isEasy) kinds = EverySecond(kinds);

    std::vector<ArenaObjectModelPtr> models;
    for (ObjectType kind : kinds) {
        auto brick = std::make_shared<BrickObjectModel>(kind);
        // Wave 1 has the initial life. With 10 and an increment of 5, wave 3 gives 20, and a
        // maximum of 40.
        brick->Value = _initialBrickHealth + _brickHealthIncrement * (_controller->CurrentWave() - 1);
        brick->MaxValue = 2 * brick->Value;
        brick->Rotation = uint8_t(random.Next(0, 4));
        if (isEasy) {
            float share = SharedRandom::Range(0.5f, 0.75f);
            // The casts drop fractions: life 15 of 30 with share 0.5 becomes 7 of 15.
            brick->Value = int(float(brick->Value) * share);
            brick->MaxValue = int(float(brick->MaxValue) * share);
        }
        models.push_back(brick);
    }
    // This only fills up. That a row is never wider than the board is the generating state's rule.
    while (int(models.size()) < Grid()->Width())
        models.push_back(std::make_shared<ArenaObjectModel>(ObjectType::Empty));

    int count = int(models.size());
    for (int i = 0; i < count; ++i) {
        // The partner is drawn from i onward, i included, so that every order is equally likely;
        // places before i are final.
        int j = random.Next(i, count);
        std::swap(models[size_t(i)], models[size_t(j)]);
        ObjectType kind = models[size_t(i)]->Type;
        if (IsBrick(kind))
            LogInfo("Creating brick ", boost::describe::enum_to_string(kind, ""), " at index ", j);
    }
    return models;
}

REGISTER(GameplayStateCreateBricks);
