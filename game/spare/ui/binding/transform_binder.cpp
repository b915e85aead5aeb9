/*
 * Passes bound values straight on to the binder's own object: its place, angle and scale, or its
 * rank among its siblings.
 */
#include "spare/ui/binding/transform_binder.h"
#include <climits>
#include "base/register.h"

void TransformBinder::Init() {
    PositionBinding.Show<Vector3>([this](Vector3 position) { object->SetPosition(position); });
    RotationBinding.Show<float>([this](float degrees) { object->SetAngle(degrees); });
    ScaleBinding.Show<Vector3>([this](Vector3 scale) { object->SetLocalScale(scale); });
}

void HierarchySortBinder::Init() {
    ValueBinding.Show<HierarchySort>([this](HierarchySort place) {
        // None leaves the order alone. INT_MAX asks for the last place without counting the
        // siblings.
        if (place != HierarchySort::None)
            object->SetSiblingIndex(place == HierarchySort::First ? 0 : INT_MAX);
    });
}

REGISTER(TransformBinder);
REGISTER(HierarchySortBinder);
