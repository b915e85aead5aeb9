/*
 * Keeps the enabled drawables sorted for painting and hands them to a batch. Add and Remove edit
 * unsorted lists and set a flag; Update then sorts if need be, and deals the result out to the
 * outermost list and the members of the groups. Drawing a group comes back here with its members,
 * so groups nest. The sorted lists hold bare pointers, and a removed drawable stays in them until
 * the next Update, which must therefore come before Draw.
 */
#include "engine/draw/draw_order.h"
#include <algorithm>
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/draw/drawable.h"
#include "engine/draw/sorting_group.h"
#include "engine/objects/object.h"
#include "engine/objects/world.h"

namespace {
struct Entry {
    Drawable* drawable;
    SortingLayer layer;
    int order;
    uint32_t place;

    bool operator<(const Entry& other) const {
        if (layer != other.layer) return layer < other.layer;
        if (order != other.order) return order < other.order;
        if (place != other.place) return place < other.place;
        for (Behaviour* behaviour : drawable->object->Behaviours()) {  // both on one object
            // The one met first on the object lies further back. An entry compared with itself
            // ends here with false, as std::sort demands.
            if (behaviour == other.drawable) return false;
            if (behaviour == drawable) return drawable != other.drawable;
        }
        return false;
    }
};

std::vector<Drawable*> listed;  // in no order
std::vector<Entry> entries;     // in the order of drawing, groups and their members mixed
std::vector<Drawable*> outermost;
bool changed;
uint32_t seenHierarchy;
std::vector<SortingGroup*> groups;

bool IsStillInOrder() {
    // The flag comes first: after a Remove, the entries may point to a drawable that is gone.
    // Order and layer are plain fields that raise no flag, so they are compared with their copies.
    if (changed || seenHierarchy != World::HierarchyVersion()) return false;
    for (const Entry& entry : entries)
        if (entry.drawable->order != entry.order || entry.drawable->sortingLayer != entry.layer) return false;
    return true;
}

SortingGroup* FindGroup(Drawable* drawable) {
    Object* object = drawable->object;
    if (auto* own = dynamic_cast<SortingGroup*>(drawable)) {
        // A group must not find itself, so its search starts at the parent.
        if (own->StandsAlone()) return nullptr;
        object = object->Parent();
    }
    for (; object; object = object->Parent())
        for (SortingGroup* group : groups)
            if (group->object == object) return group;
    return nullptr;
}
}  // namespace

void Drawable::OnEnable() { DrawOrder::Add(this); }
void Drawable::OnDisable() { DrawOrder::Remove(this); }

void SortingGroup::Draw(Batch& batch) { DrawOrder::Draw(_members, batch); }

void DrawOrder::Add(Drawable* drawable) {
    drawable->_listed = listed.size();
    listed.push_back(drawable);
    if (auto* group = dynamic_cast<SortingGroup*>(drawable)) groups.push_back(group);
    changed = true;
}

void DrawOrder::Remove(Drawable* drawable) {
    // The last one fills the hole: of five, removing number 1 moves number 4 there.
    listed.back()->_listed = drawable->_listed;
    listed[drawable->_listed] = listed.back();
    listed.pop_back();
    std::erase(groups, drawable);
    changed = true;
}

void DrawOrder::Update() {
    if (IsStillInOrder()) return;
    changed = false;
    seenHierarchy = World::HierarchyVersion();
    entries.clear();
    for (Drawable* drawable : listed)
        entries.push_back(
            {drawable, drawable->sortingLayer, drawable->order, drawable->object->HierarchyPlace()});
    std::sort(entries.begin(), entries.end());

    outermost.clear();
    for (SortingGroup* group : groups) group->_members.clear();
    for (const Entry& entry : entries) {
        SortingGroup* group = groups.empty() ? nullptr : FindGroup(entry.drawable);
        (group ? group->_members : outermost).push_back(entry.drawable);
    }
}

const std::vector<Drawable*>& DrawOrder::Outermost() { return outermost; }

void DrawOrder::Draw(Batch& batch) { Draw(outermost, batch); }

void DrawOrder::Draw(const std::vector<Drawable*>& drawables, Batch& batch) {
    // Layer 3 is tested as bit 8. A group left out here hides its members too, as its Draw isn't
    // reached.
    for (Drawable* drawable : drawables)
        // A canvas looks at its members' layers itself.
        if (drawable->object->Rect() || batch.GetView().layers & 1u << drawable->object->layer)
            drawable->Draw(batch);
}

REGISTER(Drawable);
REGISTER(SortingGroup);
