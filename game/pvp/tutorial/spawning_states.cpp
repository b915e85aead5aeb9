/*
 * Puts the script's objects on the board: a configured list, the fixed opening, or a small random
 * wave. All three states go through Create, which checks the place, builds the model and then
 * animates, names and highlights what came of it. They then wait spawnTime before the script moves
 * on, so that the next state finds the objects in full view.
 */
#include "pvp/tutorial/spawning_states.h"
#include "base/log.h"
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/arena_object.h"
#include "match/player_controller.h"

namespace {
using CreateData = TutorialStateCreateArenaObjects::CreateData;

constexpr float spawnTime = 0.3f;  // seconds, until the objects have appeared

// The bot's opening, from its edge; 0 is no brick. The learner's has the same shape.
constexpr int openingRows = 3, openingColumns = 9;
// Columns 3 to 5 are the free lane. For the learner only the zeros matter, since his bricks all
// get learnersLife.
constexpr int opening[openingRows][openingColumns] = {
    {3, 3, 3, 0, 0, 0, 1, 1, 1}, {2, 2, 2, 0, 0, 0, 2, 2, 2}, {1, 1, 1, 0, 0, 0, 3, 3, 3}};
constexpr int learnersLife = 5, learnersOffset = 6;  // rows

void Create(GridController& grid, const CreateData& data) {
    // A bad entry is logged and skipped, and the rest of the list is still created.
    if (!grid.InBounds(data.X, data.Y)) return LogError("Out of bounds, ", data.X, ", ", data.Y);
    auto model = std::make_shared<ArenaObjectModel>(data.ObjectType);
    if (IsBrick(data.ObjectType)) {
        // Only a brick carries a life, so its model is replaced by one of its own kind. A life of
        // 5 gives a Value of 5 and a MaxValue of 10.
        model = std::make_shared<BrickObjectModel>(data.ObjectType);
        model->Value = data.Life;
        model->MaxValue = 2 * data.Life;
    }
    ArenaObject* created = grid.CreateArenaObject(model, data.X, data.Y, data.Owner, false);
    // Nothing was created, as in a taken cell, so there is nothing to animate, name or highlight.
    if (!created) return;
    created->SpawnAnimation();
    if (!data.Name.empty()) created->object->name = data.Name;
    if (data.Highlight) TutorialState::Highlight(created->object);
}

void CreateBrick(GridController& grid, PlayerType owner, int x, int y, int life) {
    const char* name = owner == PlayerType::Top ? "EnemyBrick" : "AllyBrick";
    // The type is left at its default, a brick. All bricks of a side share one name.
    Create(grid, {.Owner = owner, .X = x, .Y = y, .Life = life, .Name = name});
}
}  // namespace

void TutorialStateCreateArenaObjects::OnEnter() {
    TutorialState::OnEnter();
    for (const CreateData& data : _objectsToCreate) Create(*Grid(), data);
    NextStateAfter(spawnTime);
}

void TutorialStateSpawnBricks::OnEnter() {
    TutorialState::OnEnter();
    for (int row = 0; row < openingRows; ++row)
        for (int x = 0; x < openingColumns; ++x) {
            if (opening[row][x] == 0) continue;
            // The first entry, 3, makes an enemy brick of life 3 at column 0, row 1, and an ally
            // of life 5 at column 0, row 7.
            CreateBrick(*Grid(), PlayerType::Top, x, row + 1, opening[row][x]);
            CreateBrick(*Grid(), PlayerType::Bottom, x, row + 1 + learnersOffset, learnersLife);
        }
    NextStateAfter(spawnTime);
}

void TutorialStateSpawnWave::OnEnter() {
    TutorialState::OnEnter();
    PlayerType side = CurrentPlayer()->Type;
    // One row in from the side's own edge: with a height of 12, row 1 or row 10.
    int row = side == PlayerType::Top ? 1 : Grid()->Height() - 2;
    ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
    // With an initial health of 10 and an increment of 5, wave 3 gives 10 + 5 * 2 = 20; the bot's
    // bricks then get between 10 and 15.
    int life = arena->InitialBrickHealth() + arena->BrickHealthIncrement() * (_controller->CurrentWave() - 1);
    if (side == PlayerType::Top) life = int(float(life) * SharedRandom::Range(0.5f, 0.75f));

    Random& random = _controller->Random();
    // The upper bound is left out, so it is one to three. Columns are drawn independently, and two
    // bricks may draw the same one; the second then finds its cell taken and the wave is smaller.
    for (int count = random.Next(1, 4); count > 0; --count)
        CreateBrick(*Grid(), side, random.Next(0, Grid()->Width()), row, life);
    NextStateAfter(spawnTime);
}

REGISTER(TutorialStateCreateArenaObjects);
REGISTER(TutorialStateSpawnBricks);
REGISTER(TutorialStateSpawnWave);
