#pragma once
#include <vector>
#include "engine/behaviour.h"
#include "engine/describe.h"
#include "engine/math/vector.h"

// A shape that queries meet. Nothing is simulated: the game asks, and moves things itself.
class Collider : public Behaviour {
public:
    int queryOrder = 0;      // of hits at equal distance the lower number comes first
    bool isTrigger = false;  // tells contacts, see Physics::onTriggerEnter
    bool forRays = false;    // met by rays only, never by circles

    // A place and size of its own, whatever its object's position, scale and tweens do. The angle still
    // follows.
    void SetPlace(Vector2 position, Vector2 scale = {1, 1});
    void FollowObject();

    Bounds WorldBounds() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    bool _hasPlace = false;
    Vector2 _place, _placeScale{1, 1};
    BOOST_DESCRIBE_CLASS(Collider, (Behaviour), (queryOrder, isTrigger, forRays), (), ())
};

class BoxCollider : public Collider {
public:
    Vector2 size{1, 1}, offset;
    BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (size, offset), (), ())
};

class CircleCollider : public Collider {
public:
    float radius = 0.5f;
    Vector2 offset;
    BOOST_DESCRIBE_CLASS(CircleCollider, (Collider), (radius, offset), (), ())
};

// Convex, corners in counter-clockwise order, at most 8.
class PolygonCollider : public Collider {
public:
    std::vector<Vector2> corners;
    BOOST_DESCRIBE_CLASS(PolygonCollider, (Collider), (corners), (), ())
};
