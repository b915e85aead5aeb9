/*
 * Combines a group's own alpha and switches with those of the groups above by walking upwards on
 * each query, so no combined value is stored here. Listeners on the object and below are told when
 * the group comes, goes or switches interactable; a new alpha is not announced and shows when it
 * is next asked for.
 */
#include "engine/ui/canvas_group.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/objects/world.h"
#include "engine/ui/rect_transform.h"

void CanvasGroup::OnEnable() {
    // Set before Tell, as a listener may ask for its group at once.
    if (object->Rect()) object->Rect()->_ownGroup = this;
    World::HierarchyChanged();
    Tell();
}

void CanvasGroup::OnDisable() {
    if (object->Rect()) object->Rect()->_ownGroup = nullptr;
    World::HierarchyChanged();
    Tell();
}

void CanvasGroup::SetInteractable(bool interactable) {
    if (interactable == _interactable) return;
    _interactable = interactable;
    Tell();
}

const CanvasGroup* CanvasGroup::Above() const {
    if (ignoreParentGroups) return nullptr;
    for (Object* above = object->Parent(); above; above = above->Parent())
        if (above->Rect()) return above->Rect()->Group();
    return nullptr;
}

// A group of 0.5 inside another of 0.5 gives 0.25.
float CanvasGroup::TotalAlpha() const {
    float alpha = 1;
    for (const CanvasGroup* group = this; group; group = group->Above()) alpha *= group->_alpha;
    return alpha;
}

bool CanvasGroup::AllowsInteraction() const {
    for (const CanvasGroup* group = this; group; group = group->Above())
        if (!group->_interactable) return false;
    return true;
}

bool CanvasGroup::AllowsPointers() const {
    for (const CanvasGroup* group = this; group; group = group->Above())
        if (!group->blocksPointers) return false;
    return true;
}

void CanvasGroup::Tell() const {
    for (ICanvasGroupListener* listener : object->FindAllInChildren<ICanvasGroupListener>())
        listener->OnCanvasGroupChanged();
}

REGISTER(CanvasGroup);
