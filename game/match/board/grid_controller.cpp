/*
 * Owns the cells of a match and puts objects into them. CreateGrid has to come first, as it stores
 * the size and the controller that the other methods use. CreateArenaObject either places an
 * object at once in a free cell or, when forced, lets Replace do it after the occupant has shrunk.
 * The queries hand out plain cell pointers, which hold until the next CreateGrid.
 */
#include "match/board/grid_controller.h"
#include "base/register.h"
#include "config/colors.h"
#include "core/time/delayed_job.h"
#include "engine/motion/pool.h"
#include "engine/motion/tween.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"

namespace {
constexpr Vector3 outOfSight{0, 100, 0};
constexpr float shrinkTime = 0.5f;  // of an object that is replaced, seconds
constexpr float growTime = 0.75f;   // of its successor, beyond its size
constexpr float grownScale = 1.25f;
constexpr float settleTime = 0.1f;
}  // namespace

void GridController::CreateGrid(GameplayController* controller) { CreateGrid(controller, _width, _height); }

void GridController::CreateGrid(GameplayController* controller, int width, int height) {
    // The old objects are destroyed while their cells still exist, since object and cell refer to
    // each other.
    Clear();
    _isPVE = controller->IsMission();
    _gameplayController = controller;
    _width = width;
    _height = height;
    _grid.clear();
    // GetCell computes its index from this nesting, so the two must change together.
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) _grid.push_back(std::make_unique<GridCell>(x, y));
    // Markers occupy no cell, so Clear leaves them alone and a restart must not add them again.
    if (_markerTemplate && !_markersAdded) AddMarkers();
}

// Shows each side's edge row in its colour. The player of this device has the colour of the bottom.
void GridController::AddMarkers() {
    Color top = ColorsManager::instance->topBrickColor.At(1).WithAlpha(0.5f);
    Color bottom = ColorsManager::instance->bottomBrickColor.At(1).WithAlpha(0.5f);
    if (MatchMode::isRotated) std::swap(top, bottom);
    for (int x = 0; x < _width; ++x)
        for (int y : {0, _height - 1}) {
            Object* marker = _markerTemplate->Copy(GetWorldPosition(x, y), 0, object);
            marker->Get<Drawable>()->SetColor(y == 0 ? top : bottom);
        }
    _markersAdded = true;
}

void GridController::Clear() {
    for (const auto& cell : _grid) cell->Empty(true);
}

Vector3 GridController::GetWorldPosition(int x, int y) const {
    // With 9 columns and 11 rows, left is -5.4 and top is 6.6. Cell (0, 0) then has its centre at
    // (-4.8, 6), cell (4, 5) at (0, 0) and cell (8, 10) at (4.8, -6). In a mission everything sits
    // half a cell, 0.6, higher.
    float left = -(float(_width) * CellSize) * 0.5f, top = float(_height) * CellSize * 0.5f;
    if (_isPVE) top += CellSize / 2;
    return {float(x) * CellSize + left + CellSize / 2, top - float(y) * CellSize - CellSize / 2};
}

GridCell* GridController::GetCell(int x, int y) const {
    // With 11 rows, cell (2, 3) is at index 2 * 11 + 3 = 25. Without the bounds test, (0, 11)
    // would give the top cell of column 1.
    return InBounds(x, y) ? _grid[size_t(x * _height + y)].get() : nullptr;
}

ArenaObject* GridController::CreateArenaObject(ArenaObjectModelPtr model, int x, int y, PlayerType owner,
                                               bool forceTake) {
    GridCell* cell = GetCell(x, y);
    if (!cell || !model || model->Type == ObjectType::Empty) return nullptr;
    if (cell->Taken() && !forceTake) return nullptr;
    ArenaObject* created = ArenaObject::CreateArenaObject(std::move(model));
    if (!created) return nullptr;
    // Owner and controller are set before Place, which ends with OnCreated.
    created->SetOwner(owner);
    created->SetController(_gameplayController);
    // After a forced replacement the caller gets an object that is in no cell yet. Its OnCreated
    // runs only when the occupant has shrunk.
    if (cell->Taken())
        Replace(cell, created);
    else
        Place(cell, created);
    return created;
}

void GridController::Place(GridCell* cell, ArenaObject* created) {
    // The cell is taken and the position set before OnCreated, so that hook finds the object where
    // it belongs. The parent comes before the local position, which is measured in the board's
    // space.
    cell->Take(created);
    created->object->SetParent(object);
    created->object->SetLocalPosition(GetWorldPosition(cell));
    created->OnCreated();
}

// The occupant shrinks away first. Until then anything may happen to it, to its successor and to the cell.
void GridController::Replace(GridCell* cell, ArenaObject* successor) {
    ArenaObject* occupant = cell->ArenaObject();
    // The successor exists from now on but has no cell, so it waits where it isn't seen.
    successor->object->SetPosition(outOfSight);
    ScaleTo(occupant->object, {}, shrinkTime);
    // The id is kept because a pooled object can be used again: the same pointer may stand for
    // another object when the job runs.
    DelayedJob::AddJob(shrinkTime, [board = Ref(this), cell = Ref(cell), occupant = HeldObject(occupant),
                                    successor = Ref(successor), successorId = successor->ArenaObjectID()] {
        // Destroying the occupant frees the cell through OnObjectDestroyed, so this must precede
        // the Taken test below.
        if (ArenaObject* left = occupant.Get()) left->DestroySelf();
        if (!successor || successor->ArenaObjectID() != successorId || Pool::IsInPool(successor->object))
            return;
        // If something else took the cell meanwhile, that object stays and the successor goes back
        // to the pool.
        if (!board || !cell || cell->Taken()) return Pool::Return(successor->object);
        board->Place(cell, successor);
        Object* shown = successor->object;
        // It grows from nothing to 1.25 and settles at 1. With the shrinking before it, a
        // replacement takes 0.5 + 0.75 + 0.1 = 1.35 seconds.
        shown->SetLocalScale({});
        ScaleTo(shown, Vector3(1, 1, 1) * grownScale, growTime).OnDone([shown] {
            ScaleTo(shown, {1, 1, 1}, settleTime);
        });
    });
}

void GridController::CreateObjects(const std::vector<ArenaObjectModelPtr>& models, PlayerType owner) {
    // Nothing is forced here: a model whose cell is taken or off the board is skipped, so of two
    // models for one cell the earlier wins.
    for (const ArenaObjectModelPtr& model : models)
        if (model) CreateArenaObject(model, model->PositionX, model->PositionY, owner, false);
}

std::vector<GridCell*> GridController::GetEmptyCells(int minY, int maxY) const {
    std::vector<GridCell*> cells;
    // Both limits are included: 1 and 3 give the free cells of rows 1, 2 and 3.
    for (const auto& cell : _grid)
        if (!cell->Taken() && cell->Y() >= minY && cell->Y() <= maxY) cells.push_back(cell.get());
    return cells;
}

std::vector<GridCell*> GridController::GetVerticalLine(int x) const {
    std::vector<GridCell*> line;
    // For a column off the board this gives _height null pointers, not an empty list.
    // GetHorizontalLine does the same with _width.
    for (int y = 0; y < _height; ++y) line.push_back(GetCell(x, y));
    return line;
}

std::vector<GridCell*> GridController::GetHorizontalLine(int y) const {
    std::vector<GridCell*> line;
    for (int x = 0; x < _width; ++x) line.push_back(GetCell(x, y));
    return line;
}

std::vector<GridCell*> GridController::GetSquareAround(int x, int y, int diff) const {
    // The sign of diff doesn't matter. A reach of 1 gives up to nine cells, the centre among them,
    // and only four in a corner.
    int reach = std::abs(diff);
    std::vector<GridCell*> cells;
    for (int i = -reach; i <= reach; ++i)
        for (int j = -reach; j <= reach; ++j)
            if (GridCell* cell = GetCell(x + i, y + j)) cells.push_back(cell);
    return cells;
}

// The free cells of all lines that hold a brick of the enemy. The last two lines are never examined.
std::vector<GridCell*> GridController::GetSpawnPositions(bool vertical, PlayerType enemy) const {
    std::vector<GridCell*> free;
    // On a board of 9 by 11 this examines columns 0 to 6, or rows 0 to 8.
    for (int i = 0; i < (vertical ? _width : _height) - 2; ++i) {
        std::vector<GridCell*> line = vertical ? GetVerticalLine(i) : GetHorizontalLine(i);
        if (std::none_of(line.begin(), line.end(),
                         [&](GridCell* cell) { return cell->ContainsBrick(enemy); }))
            continue;
        for (GridCell* cell : line)
            if (!cell->Taken() && cell->Y() != 0) free.push_back(cell);
    }
    return free;
}

REGISTER(GridController);
