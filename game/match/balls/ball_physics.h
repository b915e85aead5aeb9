#pragma once
#include <boost/container/small_vector.hpp>
#include <set>
#include "match/balls/ball_hit_info.h"

// The path of one ball, from hit to hit. It moves nothing: the ball walks it, and the bot looks ahead with
// it. Everything is rounded to three decimals, so that both sides of a duel see the same hits.
class BallPhysics {
public:
    std::set<const Collider*> ignoredObjects;  // what a look ahead has destroyed already
    Vector2d CurrentPosition;
    float Radius;
    BallHitInfo Target;  // has no collider when nothing lies ahead

    BallPhysics(Vector3 startPosition, Vector3 direction, float radius);

    BallHitInfo GetNextHitInfo();  // goes to the end of the present segment and looks for the next hit
    BallHitInfo RecomputeCurrentHitInfoFrom(Vector2d position);
    BallHitInfo GetCurrentHitInfo() const;  // ahead of the present position; changes nothing

    static int TruncateToInt(double value);  // to the nearest, halves to even
    static Vector2 Truncate(Vector2 value);
    static Vector2d Truncated(Vector2d value);  // to three decimals, halves away from zero

private:
    Ref<Collider> _lastCollider;
    Vector2d _currentDirection;  // never normalised
    // What was hit at one place of the path. A ball may touch several things there, and must not go on
    // hitting them in turns.
    Vector2 _touchPlace;
    boost::container::small_vector<const Collider*, 8> _touched;

    CastHit FindHit() const;
    bool CanHit(const CastHit& hit) const;
};
