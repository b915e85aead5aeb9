/*
 * Sends a projectile to its end point and shows a burst, shake, sound and hit at each brick once
 * the flight time to that brick has passed.
 */
#include "skills/column_effect.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "engine/motion/tween.h"

namespace {
constexpr float speed = 10;        // world units a second
constexpr float shakeTime = 0.2f;  // seconds
}  // namespace

Routine ColumnEffect::Sweep(Object* projectile, Vector3 end, std::vector<HeldBrick> column, Object* impact) {
    const Vector3 start = projectile->Position();
    MoveTo(projectile, end, (end - start).Length() / speed);
    const double launched = Time::Now();
    for (const HeldBrick& brick : column) {
        // Each wait counts from the launch, so late frames don't add up: a brick 5 units off is
        // due at 0.5 s, and if 0.3 s have gone, the wait is 0.2 s.
        co_await Seconds{float(launched - Time::Now()) + (brick.place - start).Length() / speed};
        Burst(impact, brick.place);
        CameraShake(shakeTime);
        PlaySound(SoundId::gameplay_block_destroyed);
        brick.ShowNextHit();
    }
}

REGISTER(ColumnEffect);
