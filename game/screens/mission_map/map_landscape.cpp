/*
 * Lays copies of the landscape's pieces one above the other, mirrored where a piece's first row
 * runs from right to left.
 */
#include "screens/mission_map/map_landscape.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

void MapLandscape::Build(int rowsWithLevels, float bottom, float rowHeight) {
    auto lay = [&](const Object* land, int row) {
        Object* laid = land->Copy(object);
        laid->Rect()->SetAnchoredPosition({0, bottom + rowHeight * float(row)});
        if (row % 2 == 1) laid->SetLocalScale({-1, 1, 1});
    };
    lay(_start, 0);
    // With 3 rows per land and 7 rows of levels, lands begin at rows 3 and 6, and _beyond at 9.
    int row = _rowsPerLand;
    for (size_t land = 0; row < rowsWithLevels; row += _rowsPerLand) lay(_lands[land++ % _lands.size()], row);
    lay(_beyond, row);
}

REGISTER(MapLandscape);
