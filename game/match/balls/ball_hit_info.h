#pragma once
#include "base/math/vector.h"
#include "base/ref.h"
#include "engine/physics/physics.h"

class Ball;
class IBoardElement;

// Where a ball's straight flight ends, what it meets there, and where it goes next.
struct BallHitInfo {
    Ref<Collider> targetCollider;
    IBoardElement* targetElement = nullptr;  // lives as long as its collider
    Vector2d position;                       // of the ball's centre at contact
    Vector2d nextDirection;
    Vector2d HitNormal;

    BallHitInfo() = default;
    BallHitInfo(const CastHit& hit, Vector2d direction);

    template <class T>
    T* GetHitElementAs() const {
        return targetCollider ? dynamic_cast<T*>(targetElement) : nullptr;
    }
    void HitByBall(Ball* ball, const BallHitInfo& hitInfo) const;  // tells the element, if it can be hit
};
