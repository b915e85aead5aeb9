#pragma once
#include <vector>
#include "match/objects/arena_object.h"

// One place of the board, with at most one object in it. Cell and object know each other until the object is
// destroyed or moved.
class GridCell : public Referable {
public:
    bool BoosterPreTaken = false;  // a booster is about to fill it

    GridCell(int x, int y) : _x(x), _y(y) {}
    int X() const { return _x; }
    int Y() const { return _y; }
    bool Taken() const { return _arenaObject != nullptr; }
    class ArenaObject* ArenaObject() const {
        return _arenaObject;
    }

    void Take(class ArenaObject* object);  // refused, with an error, while taken
    void Empty(bool destroyArenaObject);
    void Swap(GridCell* target);
    bool ContainsBrick() const;
    bool ContainsBrick(PlayerType owner) const;

private:
    int _x, _y;
    class ArenaObject* _arenaObject = nullptr;
    void OnObjectDestroyed(class ArenaObject* object);
};

namespace GridExtenstions {
// Calls the action for each occupant of this class, in the list's order. Lines off the board hold no cells.
template <class T, class Action>
void ForEach(const std::vector<GridCell*>& list, Action action) {
    for (GridCell* cell : list)
        if (T* occupant = cell ? dynamic_cast<T*>(cell->ArenaObject()) : nullptr) action(occupant);
}
}  // namespace GridExtenstions
