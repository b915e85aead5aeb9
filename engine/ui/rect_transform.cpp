/*
 * Works out the place and size of a rect from its anchors, pivot and size delta, and passes
 * changes down the tree. The setters of these end in Reshape, which finds the anchor point, moves
 * the object through Place and goes on to the children when the size has changed. The rest maps
 * between local, world and screen space and looks up the canvas, group and mask that apply, kept
 * per hierarchy version.
 */
#include "engine/ui/rect_transform.h"
#include <algorithm>
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/objects/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/mask.h"

RectTransform* RectTransform::Parent() const { return object->Parent() ? object->Parent()->Rect() : nullptr; }

Vector2 RectTransform::FindAnchor() const {
    RectTransform* parent = Parent();
    if (!parent) return {};
    // The point between the anchors where the pivot belongs, counted from the parent's pivot: both
    // anchors at 1 in a parent 200 wide with its pivot at 0.5 give (1 - 0.5) * 200 = 100.
    Vector2 share = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
    return (share - parent->_pivot) * parent->_size;
}

Vector2 RectTransform::AnchoredPosition() const {
    Vector2 place = object->LocalPosition();
    return place == _placedAt ? _anchoredPosition : place - _anchor;
}

void RectTransform::Place(Vector2 anchoredPosition) {
    _anchoredPosition = anchoredPosition;
    _placedAt = _anchor + anchoredPosition;
    Vector3 place = object->LocalPosition();
    if (_placedAt != Vector2(place)) object->SetLocalPosition({_placedAt.x, _placedAt.y, place.z});
}

void RectTransform::Reshape(bool keepPlace) {
    // Read before _anchor changes, because the position of an object that was moved otherwise is
    // derived from the old anchor.
    Vector2 position = AnchoredPosition(), anchor = FindAnchor();
    // Makes up for the moved anchor: when it goes from 0 to 100, a position of 30 becomes -70 and
    // the object stays at 30.
    if (keepPlace) position += _anchor - anchor;
    _anchor = anchor;
    Place(position);

    RectTransform* parent = Parent();
    Vector2 size = _sizeDelta;
    if (parent) size += parent->_size * (_anchorMax - _anchorMin);
    if (size == _size) return;
    // Set before the children are reshaped, as they read it; listeners come last and find the
    // children up to date.
    _size = size;
    UpdateChildren();
    onResized();
}

void RectTransform::UpdateChildren() {
    for (Object* child : object->Children())
        if (child->Rect()) child->Rect()->Reshape();
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    _anchorMin = min;
    _anchorMax = max;
    Reshape();
}

void RectTransform::SetPivot(Vector2 pivot) {
    if (pivot == _pivot) return;
    _pivot = pivot;
    // A new pivot leaves the size as it is, so Reshape returns before it reaches the children.
    Reshape();
    UpdateChildren();  // their places count from it
}

void RectTransform::SetSizeDelta(Vector2 sizeDelta) {
    if (sizeDelta == _sizeDelta) return;
    _sizeDelta = sizeDelta;
    Reshape();
}

void RectTransform::SetAnchoredPosition(Vector2 position) { Place(position); }

void RectTransform::SetSize(Vector2 size) {
    RectTransform* parent = Parent();
    // In a parent 200 wide with anchors at 0 and 1, a width of 150 needs a size delta of -50.
    Vector2 span = parent ? parent->_size * (_anchorMax - _anchorMin) : Vector2{};
    SetSizeDelta(size - span);
}

void RectTransform::Stretch(float left, float bottom, float right, float top) {
    _anchorMin = {0, 0};
    _anchorMax = {1, 1};
    _sizeDelta = {-left - right, -bottom - top};
    Reshape();
    // Weighs the margins by the pivot: 10 left and 30 right with a pivot of 0.5 give -10, which in
    // a parent 200 wide puts the rect from 10 to 170.
    SetAnchoredPosition({left * (1 - _pivot.x) - right * _pivot.x, bottom * (1 - _pivot.y) - top * _pivot.y});
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    const Matrix& place = object->ToWorld();
    Rect rect = GetRect();
    float right = rect.x + rect.width, top = rect.y + rect.height;
    return {place.Point({rect.x, rect.y}), place.Point({rect.x, top}), place.Point({right, top}),
            place.Point({right, rect.y})};
}

Rect RectTransform::RectIn(const RectTransform* above) const {
    Matrix way;
    // Multiplies the local steps upwards instead of inverting a world matrix, which a scale of 0
    // would rule out. The transform of `above` itself stays out of it.
    for (const Object* at = object; at && at != above->object; at = at->Parent())
        way = Matrix::From(at->LocalPosition(), at->LocalAngles(), at->LocalScale()) * way;
    Rect own = GetRect();
    Vector2 low = way.Point({own.x, own.y}), high = low;
    for (Vector2 corner : {Vector2{own.width, 0}, Vector2{0, own.height}, Vector2{own.width, own.height}}) {
        Vector2 point = way.Point(Vector2{own.x, own.y} + corner);
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vector3 RectTransform::WorldCenter() const { return object->ToWorld().Point(GetRect().Center()); }

bool RectTransform::WorldToLocal(Vector2 world, Vector2& local) const {
    const Matrix& place = object->ToWorld();
    Vector2 offset = world - Vector2(place.origin);
    float area = Cross(place.x, place.y);
    local = {};
    if (area == 0) return false;
    // Solves offset = a * x + b * y for a and b: axes (2, 0) and (0, 4) have the area 8, and the
    // offset (6, 4) gives 24 / 8 = 3 and 8 / 8 = 1.
    local = {Cross(offset, place.y) / area, Cross(place.x, offset) / area};
    return true;
}

bool RectTransform::ScreenToLocal(Vector2 screenPoint, Vector2& local) const {
    Canvas* canvas = RootCanvas();
    return WorldToLocal(canvas ? canvas->ScreenToWorld(screenPoint) : screenPoint, local);
}

bool RectTransform::Contains(Vector2 screenPoint) const {
    Vector2 local;
    return ScreenToLocal(screenPoint, local) && GetRect().Contains(local);
}

Canvas* RectTransform::RootCanvas() const {
    Canvas* canvas = GetCanvas();
    while (canvas) {
        // Goes on from the rect above the canvas, since GetCanvas() on the canvas's own object
        // would find the same one again.
        RectTransform* above = canvas->object->Rect() ? canvas->object->Rect()->Parent() : nullptr;
        Canvas* outer = above ? above->GetCanvas() : nullptr;
        if (!outer) return canvas;
        canvas = outer;
    }
    return nullptr;
}

const RectTransform::Surroundings& RectTransform::Find() const {
    uint32_t version = World::HierarchyVersion();
    if (_surroundings.seenHierarchy == version) return _surroundings;
    _surroundings = {};
    const Object* above = object->Parent();
    while (above && !above->Rect()) above = above->Parent();
    if (above) {
        const RectTransform& outer = *above->Rect();
        _surroundings = outer.Find();
        // Only a mask on an object above counts here, while a canvas or group on this object
        // itself replaces the inherited one below.
        if (outer._ownMask) _surroundings.mask = outer._ownMask;
    }
    if (_ownCanvas) _surroundings.canvas = _ownCanvas;
    if (_ownGroup) _surroundings.group = _ownGroup;
    _surroundings.seenHierarchy = version;
    return _surroundings;
}

REGISTER(RectTransform);
