/*
 * Places objects below a parent and moves whole subtrees between layers. SetNewLayer fills the
 * list from which SetLayer later restores.
 */
#include "spare/core/extensions/transform_extensions.h"
#include <algorithm>
#include "base/log.h"

void ResetLocals(Object* object) {
    object->SetLocalPosition({});
    object->SetLocalAngles({});
    object->SetLocalScale({1, 1, 1});
}

void ParentSceneObject(Object* parent, Object* child) {
    if (!parent || !child) return;
    child->SetParent(parent);
    // The local scale stays as it is, unlike in ResetLocals.
    child->SetLocalPosition({});
    child->SetLocalAngles({});
}

void SetNewLayer(Object* object, int newLayer, OldLayers& oldLayers) {
    // Drops dead entries and the object's earlier one, so a second call before restoring remembers
    // the layer set by the first.
    std::erase_if(oldLayers, [&](const auto& entry) { return !entry.first || entry.first == object; });
    oldLayers.emplace_back(object, object->layer);
    object->layer = newLayer;
    for (Object* child : object->Children()) SetNewLayer(child, newLayer, oldLayers);
}

// Only the object's own entry is read: if it had layer 0 and its child 5, both end up on 0.
void SetLayer(Object* object, const OldLayers& layers) {
    for (const auto& [known, layer] : layers)
        if (known == object) return SetLayer(object, layer);
    LogError("SetLayerRec layer for ", object->name, " not found");
}

void SetLayer(Object* object, int layer) {
    object->layer = layer;
    for (Object* child : object->Children()) SetLayer(child, layer);
}

// Bit n of the mask stands for layer n: layer 3 is in mask 8. A null object is in none.
bool IsSceneObjectInLayers(const Object* object, LayerMask layers) {
    return object && (layers >> object->layer & 1);
}
