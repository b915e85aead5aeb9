/*
 * Lets parts of a ball do more than bounce: a flash when the part is destroyed, a pooled flash at
 * a brick hit, and a trigger area that damages bricks. The listener and the area look for their
 * ball among their parents in Awake, so they must already stand inside it by then.
 */
#include "match/balls/ball_abilities.h"
#include "base/register.h"
#include "engine/motion/pool.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "match/balls/ball.h"
#include "match/objects/brick.h"
#include "match/show/laser_effect.h"

void BallAbility_Bomb::Awake() {
    if (!laser) laser = Get<LaserEffect>();
}

// A flash that goes down with the ball is seen by nobody.
void BallAbility_Bomb::OnDestroy() {
    if (laser && laser->IsActiveAndEnabled()) laser->TriggerLaserEffect();
}

void BallAbility_Horizontal::OnHitBrick(Brick*) {
    // The pool may give nothing, or an object without the effect; the hit then goes on without a
    // flash.
    Object* flash = Pool::Take("BallAbility_Horizontal", object->Position());
    auto* effect = flash ? flash->Get<LaserEffect>() : nullptr;
    if (!effect) return;
    flash->SetParent(object);
    effect->TriggerLaserEffect();
}

void BallCollisionListener::Awake() { ball = FindInParents<Ball>(); }

void AbilityDestroy::Awake() { _ball = FindInParents<Ball>(); }
void AbilityDestroy::OnEnable() { Physics::onTriggerEnter.Add(this, &AbilityDestroy::OnTriggerEnter); }
void AbilityDestroy::OnDisable() { Physics::onTriggerEnter.Remove(this, &AbilityDestroy::OnTriggerEnter); }

void AbilityDestroy::OnTriggerEnter(Collider* area, Collider* other) {
    // The event reports every trigger area, so a listener first picks out its own.
    if (area->object != object || other->object->tag != "Brick") return;
    if (auto* brick = other->object->Get<Brick>()) brick->CheckTakeDamage(_ball);
}

REGISTER(BallAbility);
REGISTER(BallAbility_Bomb);
REGISTER(BallAbility_Horizontal);
REGISTER(BallAbilityManager);
REGISTER(BallCollisionListener);
REGISTER(AbilityDestroy);
