/*
 * Finds where a ball's straight flight ends and leads it from hit to hit. GetNextHitInfo moves to
 * the end of the present segment, notes what was touched there and searches for the next target;
 * RecomputeCurrentHitInfoFrom searches again from a given place in the same direction. FindHit
 * casts a circle along the way, and CanHit sorts out what must not be hit again. The buffers and
 * the failure count are shared by all instances, so two searches must not run at the same time.
 */
#include "match/balls/ball_physics.h"
#include <algorithm>
#include <cmath>
#include <span>
#include <stdexcept>
#include "base/log.h"
#include "engine/objects/layers.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "match/board/board_element.h"

namespace {
constexpr float longestFlight = 20;  // board units; more than the board's diagonal
constexpr int bearableFailures = 20;

// Used only inside one search.
Collider* overlapped[50];
CastHit hits[100];
int failures = 0;  // searches in a row, of all balls, without a sound result

LayerMask HitMask() {
    static const LayerMask mask = everyLayer & ~MaskOf({"Ball", "GameOverBound"});
    return mask;
}

// Midpoints go away from zero.
double ToThreeDecimals(double value) {
    // 0.0625 becomes 62.5 thousandths, whose rest of 0.5 lifts it to 63, so 0.063; -0.0625 gives
    // -0.063.
    double thousandths = value * 1000, whole = std::trunc(thousandths), rest = thousandths - whole;
    if (std::abs(rest) >= 0.5) whole += rest > 0 ? 1 : -1;
    return whole / 1000;
}

bool IsOnlyHitFromOutside(const Collider* collider) {
    // The collider may sit on a child of the element, so the parents are asked, too.
    for (const Object* at = collider->object; at; at = at->Parent())
        if (auto* element = at->Get<IBoardElement>(); element && element->IsOnlyHitFromOutside()) return true;
    return false;
}
}  // namespace

BallPhysics::BallPhysics(Vector3 startPosition, Vector3 direction, float radius)
    : CurrentPosition(startPosition), Radius(radius), _currentDirection(direction) {}

int BallPhysics::TruncateToInt(double value) {
    double rounded = std::nearbyint(value);
    // Written as a negation so that NaN, which fails every comparison, throws as well.
    if (!(std::abs(rounded) <= INT32_MAX)) throw std::overflow_error("a number of steps is out of range");
    return int(rounded);
}

Vector2 BallPhysics::Truncate(Vector2 value) { return Vector2(Truncated(Vector2d(value))); }
Vector2d BallPhysics::Truncated(Vector2d value) {
    return {ToThreeDecimals(value.x), ToThreeDecimals(value.y)};
}

BallHitInfo BallPhysics::GetNextHitInfo() {
    // Before the first search there is no target, and the path starts with the constructor's
    // position and direction.
    if (Collider* collider = Target.targetCollider) {
        _currentDirection = Target.nextDirection;
        CurrentPosition = Target.position;
        _lastCollider = collider;
        // Touches count as one place only while the position stays the same; the first hit
        // elsewhere starts a new list.
        if (_touchPlace != Vector2(CurrentPosition)) _touched.clear();
        _touchPlace = Vector2(CurrentPosition);
        _touched.push_back(collider);
    }
    return Target = GetCurrentHitInfo();
}

BallHitInfo BallPhysics::RecomputeCurrentHitInfoFrom(Vector2d position) {
    CurrentPosition = position;
    return Target = GetCurrentHitInfo();
}

BallHitInfo BallPhysics::GetCurrentHitInfo() const {
    CastHit hit = FindHit();
    hit.normal = Truncate(hit.normal);
    hit.point = Truncate(hit.point);
    hit.centroid = Truncate(hit.centroid);
    return {hit, _currentDirection};
}

// Whatever was already hit at this place is hit again only when the ball bounces into it, as in a corner.
bool BallPhysics::CanHit(const CastHit& hit) const {
    if (hit.collider == _lastCollider || ignoredObjects.count(hit.collider)) return false;
    if (_touchPlace != Vector2(CurrentPosition) ||
        std::ranges::find(_touched, hit.collider) == _touched.end())
        return true;
    // A negative product means that the ball flies into the surface, not along it or away from it.
    return hit.collider->object->Get<IBumber>() && Dot(Vector2(_currentDirection), hit.normal) < 0;
}

CastHit BallPhysics::FindHit() const {
    Vector2 position(CurrentPosition), direction(_currentDirection);
    std::span around(overlapped, size_t(Physics::OverlapCircle(position, Radius, HitMask(), overlapped)));
    std::span ahead(hits,
                    size_t(Physics::CastCircle(position, Radius, direction, longestFlight, HitMask(), hits)));
    if (ahead.empty()) LogError("no object to hit");

    for (const CastHit& hit : ahead) {
        // A surface whose normal points along the flight is being left, not hit. A product of 0, a
        // grazing touch, still counts.
        if (!CanHit(hit) || Dot(direction, hit.normal) > 0) continue;
        if (std::ranges::find(around, hit.collider) != around.end() && IsOnlyHitFromOutside(hit.collider))
            continue;
        failures = 0;
        return hit;
    }

    // Better an odd bounce than a ball that leaves the board.
    if (++failures > bearableFailures) LogError("no object to hit!!!");
    // The second pass drops the tests of direction and overlap but keeps CanHit.
    for (const CastHit& hit : ahead)
        if (CanHit(hit)) return hit;
    if (failures > bearableFailures) LogError("no object to hit!!! AGAIN!!!");
    return {};
}
