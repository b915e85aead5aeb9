#pragma once
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

struct Matrix;
struct Shape;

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

protected:
    void Changed();  // the next query reads the shape anew

private:
    friend class Object;
    friend class Physics;
    bool _hasPlace = false;
    bool _isChanged = false;
    int _slot = -1;                     // where Physics keeps it while it is enabled
    Collider* _nextOnObject = nullptr;  // of the enabled ones
    Vector2 _place, _placeScale{1, 1};

    void ObjectMoved();  // tells those after it, too
    Shape WorldShape() const;
    virtual Shape Outline(const Matrix& toWorld, Vector2 scale) const = 0;

    BOOST_DESCRIBE_CLASS(Collider, (Behaviour), (queryOrder, isTrigger, forRays), (), ())
};

class BoxCollider : public Collider {
public:
    void SetSize(Vector2 size) { _size = size, Changed(); }

private:
    Vector2 _size{1, 1}, _offset;
    Shape Outline(const Matrix& toWorld, Vector2 scale) const override;
    BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (), (), (_size, _offset))
};

class CircleCollider : public Collider {
public:
    void SetRadius(float radius) { _radius = radius, Changed(); }

private:
    float _radius = 0.5f;
    Vector2 _offset;
    Shape Outline(const Matrix& toWorld, Vector2 scale) const override;
    BOOST_DESCRIBE_CLASS(CircleCollider, (Collider), (), (), (_radius, _offset))
};

// Convex, with 3 to 8 corners in order.
class PolygonCollider : public Collider {
public:
    void SetCorners(std::vector<Vector2> corners) { _corners = std::move(corners), Changed(); }

private:
    std::vector<Vector2> _corners;
    Shape Outline(const Matrix& toWorld, Vector2 scale) const override;
    BOOST_DESCRIBE_CLASS(PolygonCollider, (Collider), (), (), (_corners))
};
