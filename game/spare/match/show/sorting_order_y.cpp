/*
 * Derives drawing orders from an object's height in every LateUpdate. The main renderer gets the
 * object's order, and the others are set relative to it.
 */
#include "spare/match/show/sorting_order_y.h"
#include <cmath>
#include "base/register.h"
#include "engine/objects/object.h"
#include "match/match_mode.h"

int SortingOrderY::OrderOf(const Object* object) {
    // Steps of a tenth: y of 1.26 gives 13, so -13 when not rotated. A rotated match reverses the
    // sign.
    int order = int(std::nearbyint(object->Position().y * 10));
    return MatchMode::isRotated ? order : -order;
}

void SortingOrderY::LateUpdate() {
    _spriteRenderer->order = OrderOf(object);
    for (auto& renderer : _secondarySpriteRenderers) renderer->order = _spriteRenderer->order + 1;
}

void SortingOrderYMultiple::LateUpdate() {
    _spriteRenderer->order = SortingOrderY::OrderOf(object);
    for (SortingOrder& entry : _sortingOrders)
        for (auto& renderer : entry._spriteRenderers)
            renderer->order = _spriteRenderer->order + entry._priority;
}

REGISTER(SortingOrderY);
REGISTER(SortingOrderYMultiple);
