#pragma once
#include <vector>
#include "base/describe.h"
#include "engine/objects/behaviour.h"

// What the map's levels stand on: one land above the other, each with its piece of the road. A land is drawn
// for a first row that runs from left to right.
class MapLandscape : public Behaviour {
public:
    void Build(int rowsWithLevels, float bottom, float rowHeight);

private:
    std::vector<Ref<Object>> _lands;  // templates; they come again when there are too few
    Ref<Object> _start, _beyond;      // the land in which the road begins, and what lies above the last
    int _rowsPerLand = 3;

    BOOST_DESCRIBE_CLASS(MapLandscape, (Behaviour), (), (), (_lands, _start, _beyond, _rowsPerLand))
};
