#include "engine/physics/collider.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/physics/physics.h"
#include "engine/physics/shape.h"

void Collider::SetPlace(Vector2 position, Vector2 scale) {
    _hasPlace = true;
    _place = position;
    _placeScale = scale;
    Changed();
}

void Collider::FollowObject() {
    _hasPlace = false;
    Changed();
}

void Collider::OnEnable() {
    _nextOnObject = object->_colliders;
    object->_colliders = this;
    Physics::Add(this);
}

void Collider::OnDisable() {
    Collider** link = &object->_colliders;
    while (*link != this) link = &(*link)->_nextOnObject;
    *link = _nextOnObject;
    Physics::Remove(this);
}

void Collider::Changed() { Physics::Changed(this); }

void Collider::ObjectMoved() {
    for (Collider* collider = this; collider; collider = collider->_nextOnObject) collider->Changed();
}

Bounds Collider::WorldBounds() const {
    Shape shape = WorldShape();
    return {Vector3(Vector2(shape.center)), Vector3(Vector2(shape.half * 2))};
}

Shape Collider::WorldShape() const {
    const Matrix& toWorld = object->ToWorld();  // asked in any case: only then does it tell the next change
    if (!_hasPlace) return Outline(toWorld, object->Scale());
    return Outline(Matrix::From(_place, {0, 0, object->Angle()}, {_placeScale.x, _placeScale.y, 1}),
                   _placeScale);
}

namespace {
Vector2d ToWorldPoint(const Matrix& toWorld, Vector2 point) {
    return Vector2d(toWorld.origin) + Vector2d(toWorld.x) * point.x + Vector2d(toWorld.y) * point.y;
}
}  // namespace

Shape BoxCollider::Outline(const Matrix& toWorld, Vector2) const {
    Vector2 half = _size / 2;
    Vector2d corners[] = {
        ToWorldPoint(toWorld, _offset - half), ToWorldPoint(toWorld, _offset + Vector2{half.x, -half.y}),
        ToWorldPoint(toWorld, _offset + half), ToWorldPoint(toWorld, _offset + Vector2{-half.x, half.y})};
    return Shape::AroundCorners(corners);
}

// A circle stays one when it is stretched: the longer side counts.
Shape CircleCollider::Outline(const Matrix& toWorld, Vector2 scale) const {
    return Shape::AroundCircle(ToWorldPoint(toWorld, _offset),
                               _radius * std::max(std::abs(scale.x), std::abs(scale.y)));
}

Shape PolygonCollider::Outline(const Matrix& toWorld, Vector2) const {
    Vector2d corners[Shape::mostCorners];
    size_t count = std::min(_corners.size(), std::size(corners));
    for (size_t i = 0; i < count; ++i) corners[i] = ToWorldPoint(toWorld, _corners[i]);
    Shape shape = Shape::AroundCorners({corners, count});
    if (_corners.size() < 3 || _corners.size() > count || !shape.IsConvex())
        LogError("A collider needs 3 to 8 corners of a convex shape: ", object->Path());
    return shape;
}

REGISTER(Collider);
REGISTER(BoxCollider);
REGISTER(CircleCollider);
REGISTER(PolygonCollider);
