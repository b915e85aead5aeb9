/*
 * Lets an object grow to its full size, hides it again and then reports the end; hiding or
 * restarting cuts the growth off without a report.
 */
#include "match/show/laser_effect.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"

void LaserEffect::Awake() { _originalScale = laser->LocalScale(); }

void LaserEffect::TriggerLaserEffect() {
    StopRoutines();
    StartRoutine(Flash());
}

void LaserEffect::Hide() {
    StopRoutines();
    laser->SetActive(false);
}

Routine LaserEffect::Flash() {
    laser->SetLocalScale({0, 0, 0});
    laser->SetActive(true);
    for (float share = 0; share < 1;) {
        share += Time::Delta() / enlargementTime;
        // At 0.07 seconds, frames of 0.02 give shares of 0.29, 0.57, 0.86 and 1.14, the last held
        // at 1.
        laser->SetLocalScale(_originalScale * std::min(share, 1.0f));
        co_await EndOfFrame{};
    }
    laser->SetActive(false);
    onEffectEnd();
}

REGISTER(LaserEffect);
