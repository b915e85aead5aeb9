/*
 * Sets each sprite's drawing order from its height in the world every frame, so that what stands
 * lower on the viewer's screen covers what is behind.
 */
#include "match/sorting_order_y.h"
#include <cmath>
#include "engine/object.h"
#include "engine/register.h"
#include "pvp/network_game_controller.h"

int SortingOrderY::OrderOf(const Object* object) {
    // Each tenth of a unit is a step: y 1.26 becomes 13, so order -13, or 13 when rotated.
    int order = int(std::nearbyint(object->Position().y * 10));
    return NetworkGameController::IsRotated() ? order : -order;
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
