/*
 * Plays the effects of the mission power-ups as timed routines. Each one that needs data reads it
 * from the model handed over with the effect, places its container or blasts, and then waits so
 * that the visuals can finish. Brick changes are only shown here, through the held bricks in the
 * model.
 */
#include "skills/missions/power_up_effects.h"
#include "base/register.h"
#include "engine/motion/animator.h"
#include "skills/sound_cue.h"

namespace {
// Seconds.
constexpr float secondBlast = 0.3f, thirdBlast = 0.8f, smokeTime = 1.5f;
constexpr float chargeTime = 2, beamTime = 1;
constexpr float doublingTime = 1.5f, healingTime = 3;
constexpr float shakeTime = 0.4f;
}  // namespace

Routine EffectDealDamage::Animation() {
    // A copy of the list, which lasts through the waits below.
    const auto bricks = EffectModel<DataModel>().HittedBricks;
    Explode(explosion1);
    co_await Seconds{secondBlast};
    Explode(explosion2);
    // Counted from the second blast, so the third comes 0.3 + 0.8 = 1.1 s after the first.
    co_await Seconds{thirdBlast};
    Explode(explosion3);
    for (const HeldBrick& brick : bricks) {
        Burst(_impact, brick.place);
        brick.ShowNextHit();
    }
    co_await Seconds{smokeTime};
}

void EffectDealDamage::Explode(Object* explosion) {
    Spawn(explosion, explosion->Position());
    CameraShake(shakeTime);
    PlaySound(SoundId::generic_explosion);
}

Routine EffectDestroyClosestLine::Animation() {
    const auto bricks = EffectModel<DataModel>().lineBricks;
    // Also guards front() on the next line, which needs at least one brick.
    if (bricks.empty()) co_return;
    // The bricks share one row, so the first gives the height for the whole beam.
    _effectContainer->SetPosition({0, bricks.front().place.y});
    co_await Seconds{chargeTime};
    _hyperbeamAnimator->SetTrigger("Hyperbeam");
    CameraShake(shakeTime);
    for (const HeldBrick& brick : bricks) brick.ShowLife();
    co_await Seconds{beamTime};
}

Routine EffectDoubleBalls::Animation() {
    _effectContainer->SetPosition(EffectModel<DataModel>().ballPosition);
    co_await Seconds{doublingTime};
}

Routine EffectHealPlayer::Animation() {
    _effectContainer->SetPosition(GetAvatarPosition());
    Rotate(_effectContainer);
    co_await Seconds{healingTime};
}

REGISTER(EffectDealDamage);
REGISTER(EffectDestroyClosestLine);
REGISTER(EffectDoubleBalls);
REGISTER(EffectHealPlayer);
