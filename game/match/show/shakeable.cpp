/*
 * Shakes an object by giving it a new random offset at short intervals until the time is up. Each
 * step takes back the offset before it, so the object ends where its other movements have left it.
 * A static event reaches the enabled ones that react to a shake of the screen.
 */
#include "match/show/shakeable.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"

void Shakeable::OnEnable() {
    _targetShakeDir.reset();
    if (_reactOnShakeScreen) _onShakeScreen.Add(this, &Shakeable::Shake);
}

void Shakeable::OnDisable() {
    _shake.Stop();
    // The stopped routine no longer reaches its own last lines, so its offset is taken back here.
    SetOffset({});
    if (_reactOnShakeScreen) _onShakeScreen.Remove(this, &Shakeable::Shake);
}

void Shakeable::Shake(float forceShakeTime) {
    if (_shake.IsRunning() && _blockNewShakesIfAlreadyShaking) return;
    _shake.Stop();
    _shake = StartRoutine(ShakeFor(forceShakeTime > 0 ? forceShakeTime : _shakeTime));
}

void Shakeable::ShakeWithDir(Vector3 direction, float forceShakeTime) {
    _targetShakeDir = direction;
    Shake(forceShakeTime);
}

Routine Shakeable::ShakeFor(float time) {
    for (double end = Time::Now() + time; end >= Time::Now(); co_await Seconds{_shakeInterval}) {
        Vector2 offset = SharedRandom::InsideSphere();
        // Shifts the range from -1..1 to 0..1, so that the push goes along the direction and not
        // against it: -0.6 becomes 0.2.
        if (_targetShakeDir) offset = (offset * 0.5f + Vector2{0.5f, 0.5f}) * Vector2(*_targetShakeDir);
        SetOffset(offset * _shakeAmplitude);
    }
    SetOffset({});
    _targetShakeDir.reset();
}

// Only the change moves the object, so that its other movements stay in effect.
void Shakeable::SetOffset(Vector3 offset) {
    object->SetLocalPosition(object->LocalPosition() + offset - _lastShakeOffset);
    _lastShakeOffset = offset;
}

REGISTER(Shakeable);
