/*
 * Clips to and hit-tests against a mask's rect and the rects of the masks above it. An enabled
 * mask enters itself in its object's rect transform and reports a hierarchy change, so that the
 * lookups behind GetMask() are made anew. PixelsIn and Contains then climb from mask to mask
 * through it.
 */
#include "engine/ui/mask.h"
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/objects/object.h"
#include "engine/objects/world.h"
#include "engine/ui/rect_transform.h"

void Mask::OnEnable() {
    if (object->Rect()) object->Rect()->_ownMask = this;
    World::HierarchyChanged();
}

void Mask::OnDisable() {
    if (object->Rect()) object->Rect()->_ownMask = nullptr;
    World::HierarchyChanged();
}

Rect Mask::PixelsIn(const Batch& batch) const {
    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vector2 corner : object->Rect()->WorldCorners()) {
        corner = batch.ToPixels(corner);
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    // GetMask() leaves out the mask on the object itself, so this climbs and ends at the outermost
    // mask.
    if (const Mask* outer = object->Rect()->GetMask()) {
        Rect limit = outer->PixelsIn(batch);
        low = {std::max(low.x, limit.x), std::max(low.y, limit.y)};
        high = {std::min(high.x, limit.x + limit.width), std::min(high.y, limit.y + limit.height)};
    }
    // Masks that don't overlap give a size of 0: from 300 to 200 is 0, not -100.
    return {low.x, low.y, std::max(high.x - low.x, 0.f), std::max(high.y - low.y, 0.f)};
}

bool Mask::Contains(Vector2 world) const {
    Vector2 local;
    for (const Mask* mask = this; mask; mask = mask->object->Rect()->GetMask())
        if (!mask->object->Rect()->WorldToLocal(world, local) ||
            !mask->object->Rect()->GetRect().Contains(local))
            return false;
    return true;
}

REGISTER(Mask);
