/*
 * Copies a stored layer and order onto a drawable, one class as it wakes and the other as it
 * starts.
 */
#include "spare/ui/widgets/renderer_sorting.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"

void SortInLayer::SetLayer() {
    // The number is cast to the enum below, so one under 0 or above Tutorial stops here.
    if (_sortingLayer < 0 || _sortingLayer > int(SortingLayer::Tutorial)) {
        LogError("There is no sorting layer ", _sortingLayer, " for ", object->Path());
        return;
    }
    auto* renderer = Get<Drawable>();
    if (!renderer) return;
    renderer->sortingLayer = SortingLayer(_sortingLayer);
    renderer->order = _orederInLayer;
}

void SetMeshRendererSortingLayer::Start() {
    renderer->sortingLayer = sortingLayerName;
    renderer->order = sortingOrder;
}

REGISTER(SortInLayer);
REGISTER(SetMeshRendererSortingLayer);
