/*
 * A cell and its occupant are tied three ways: the cell's pointer, the object's cell and a
 * subscription to the object's onDestroy. Take ties all three and Empty unties them. Swap and the
 * object's own destruction go through these two as well, so the ties can't drift apart.
 */
#include "match/board/grid_cell.h"
#include "match/objects/brick.h"

void GridCell::Take(class ArenaObject* object) {
    if (Taken()) return LogError("Trying to take non-empty cell: ", _x, ", ", _y);
    if (!object) return;
    _arenaObject = object;
    object->SetCell(this);
    object->onDestroy.Add(this, &GridCell::OnObjectDestroyed);
}

void GridCell::Empty(bool destroyArenaObject) {
    if (!Taken()) return;
    // The pointer is cleared first, so the cell already counts as free while the object is untied
    // and destroyed.
    class ArenaObject* object = std::exchange(_arenaObject, nullptr);
    object->onDestroy.Remove(this, &GridCell::OnObjectDestroyed);
    object->SetCell(nullptr);
    if (destroyArenaObject) object->DestroySelf();
}

void GridCell::Swap(GridCell* target) {
    if (target == this) return;
    class ArenaObject* mine = _arenaObject;
    class ArenaObject* theirs = target->_arenaObject;
    // Both cells are emptied before either is filled, because Take refuses a taken cell. Take
    // ignores null, so swapping with a free cell simply moves the object.
    Empty(false);
    target->Empty(false);
    Take(theirs);
    target->Take(mine);
}

bool GridCell::ContainsBrick() const { return dynamic_cast<Brick*>(_arenaObject); }
bool GridCell::ContainsBrick(PlayerType owner) const {
    return ContainsBrick() && _arenaObject->Owner() == owner;
}

void GridCell::OnObjectDestroyed(class ArenaObject* object) {
    if (object == _arenaObject) Empty(false);
}
