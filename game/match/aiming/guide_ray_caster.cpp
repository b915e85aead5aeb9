/*
 * Builds the aim line by sweeping a circle of the ball's radius from bend to bend. Cast adds one
 * piece for each hit, mirrors the direction there and goes on from the point of contact, then
 * closes with a piece that ends in no bend.
 */
#include "match/aiming/guide_ray_caster.h"
#include <utility>
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "match/board/bounds.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
// What the circle overlaps where it starts doesn't stop it.
class WithoutStartOverlaps {
public:
    ~WithoutStartOverlaps() { Physics::reportsStartOverlaps = _before; }

private:
    bool _before = std::exchange(Physics::reportsStartOverlaps, false);
};
}  // namespace

const std::vector<GuideRay>& GuideRayCaster::Cast(Vector2 start, Vector2 direction, float length) {
    WithoutStartOverlaps setting;
    _guideRays.clear();
    float rest = _lengthAfterBreak;
    for (int i = 0; i < _maxBreakCount; ++i) {
        CastHit hit;
        if (!Physics::CastCircleFirst(start, _ballRadius, direction, length, _breakMask, hit)) break;
        // Leaving before the push keeps start and length, so the closing piece is drawn as if
        // nothing were hit.
        if (IsOwnEdge(hit.collider)) break;  // the volley ends there, and the line just runs out
        if (rest <= 0) {
            length = rest;
            break;
        }
        float distance = (hit.centroid - start).Length();
        _guideRays.push_back({start, direction, distance, true});
        direction = Reflect(direction, hit.normal);
        start = hit.centroid;
        // With 5 after the first bend, a second piece of 2 leaves 3 for the next cast.
        if (i > 0) rest -= distance;  // the way to the first bend is free
        length = rest;
    }
    _guideRays.push_back({start, direction, length, false});
    return _guideRays;
}

bool GuideRayCaster::IsOwnEdge(const Collider* collider) const {
    auto* edge = collider->object->Get<ReturnBound>();
    return edge && edge->playerType == _gameplayController->CurrentPlayer()->Type;
}
