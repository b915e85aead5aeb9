#pragma once
#include <memory>
#include <vector>
#include "match/board/grid_cell.h"

// The board: columns from left to right, rows from top to bottom. Every scan goes column by column from the
// left, and within a column from the top; rules and random draws rely on it.
class GridController : public Behaviour {
public:
    static constexpr float CellSize = 1.2f;

    int Width() const { return _width; }
    int Height() const { return _height; }

    void CreateGrid(GameplayController* controller);
    void CreateGrid(GameplayController* controller, int width, int height);
    void Clear();  // destroys all objects, keeps the cells

    Vector3 GetWorldPosition(int x, int y) const;  // a cell's centre, in the board's own space
    Vector3 GetWorldPosition(const GridCell* cell) const { return GetWorldPosition(cell->X(), cell->Y()); }
    bool InBounds(int x, int y) const { return x >= 0 && x < _width && y >= 0 && y < _height; }
    GridCell* GetCell(int x, int y) const;  // none off the board

    ArenaObject* CreateArenaObject(ArenaObjectModelPtr model, int x, int y, PlayerType owner, bool forceTake);
    void CreateObjects(const std::vector<ArenaObjectModelPtr>& models, PlayerType owner);

    template <class T>
    std::vector<T*> GetObjectsOfType(PlayerType owner) const {
        std::vector<T*> found;
        for (const auto& cell : _grid)
            if (cell->Taken() && cell->ArenaObject()->Owner() == owner)
                if (T* object = dynamic_cast<T*>(cell->ArenaObject())) found.push_back(object);
        return found;
    }
    std::vector<ArenaObject*> GetObjects(PlayerType owner) const {
        return GetObjectsOfType<ArenaObject>(owner);
    }
    const std::vector<std::unique_ptr<GridCell>>& Cells() const { return _grid; }  // in scan order

    std::vector<GridCell*> GetEmptyCells(int minY, int maxY) const;
    std::vector<GridCell*> GetVerticalLine(int x) const;
    std::vector<GridCell*> GetHorizontalLine(int y) const;
    std::vector<GridCell*> GetSquareAround(int x, int y, int diff) const;
    std::vector<GridCell*> GetSpawnPositions(bool vertical, PlayerType enemy) const;
    int GetMaxLineIndex(PlayerType player) const { return player == PlayerType::Top ? 0 : _height - 1; }

private:
    int _width = 9, _height = 11;
    Ref<Object> _markerTemplate;
    bool _isPVE = false, _markersAdded = false;
    Ref<GameplayController> _gameplayController;
    std::vector<std::unique_ptr<GridCell>> _grid;  // column by column

    void AddMarkers();
    void Place(GridCell* cell, ArenaObject* created);
    void Replace(GridCell* cell, ArenaObject* successor);

    BOOST_DESCRIBE_CLASS(GridController, (Behaviour), (), (), (_width, _height, _markerTemplate))
};
