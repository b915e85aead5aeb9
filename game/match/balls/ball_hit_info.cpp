/*
 * Turns the raw result of a cast into a ball's hit, with the element met and the direction after
 * it, and passes that hit on to the element.
 */
#include "match/balls/ball_hit_info.h"
#include "base/log.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "match/board/board_element.h"

BallHitInfo::BallHitInfo(const CastHit& hit, Vector2d direction)
    : targetCollider(hit.collider), position(hit.centroid), nextDirection(direction), HitNormal(hit.normal) {
    if (!hit.collider) {
        LogError("no collision for ball");
        return;
    }
    targetElement = hit.collider->object->Get<IBoardElement>();
    // A bumper mirrors the direction: (3, 4) against the normal (0, -1) gives (3, -4). Anything
    // else leaves it as it was.
    if (dynamic_cast<IBumber*>(targetElement))
        nextDirection = Vector2d(Reflect(Vector2(direction), hit.normal));
}

void BallHitInfo::HitByBall(Ball* ball, const BallHitInfo& hitInfo) const {
    auto* element = GetHitElementAs<IHitable>();
    if (!element) return;
    element->HitInfo = hitInfo;
    element->OnHitByBall(ball);
}
