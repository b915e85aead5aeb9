/*
 * Shakes the match camera, turns it over, and fits it to the screen. The camera hangs in a
 * container: the container takes the move to the mirrored place, the camera itself the turn and
 * the shake. CameraShakeTrigger reaches the controller through GlobalManager, where Awake enters
 * it.
 */
#include "match/show/camera_controller.h"
#include <algorithm>
#include "base/random.h"
#include "base/register.h"
#include "core/global_manager.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "match/board/bounds.h"
#include "match/show/shakeable.h"

namespace {
constexpr float boardWidth = 10.8f;  // board units that must always be seen
}  // namespace

void CameraController::Awake() {
    _cam = Get<Camera>();
    _cameraContainer = Object::Create("CameraContainer", nullptr, object->GetScene());
    _cameraContainer->SetPosition(object->Position());
    _cameraContainer->SetLocalAngles(object->LocalAngles());
    object->SetParent(_cameraContainer);
    GlobalManager::CameraController = this;
}

// The board is seen from the other side: the camera goes to the mirrored place and stands on its head.
void CameraController::SetIsRotated(bool rotated) {
    // Moves only on the change to rotated, so a repeated call doesn't mirror the place again. With
    // the centre at y = 1 and the camera at 0, the way is 2.
    if (rotated && !_isRotated) {
        float way = 2 * (GameBounds::instance->center->Position().y - object->Position().y);
        _cameraContainer->SetPosition(_cameraContainer->Position() + _cameraContainer->Up() * way);
    }
    _isRotated = rotated;
    object->SetAngle(rotated ? 180 : 0);
}

void CameraController::Shake(float forceShakeTime) {
    // A shake stopped midway leaves its offset in _lastShakeOffset, and the next SetOffset takes
    // it out.
    _shake.Stop();
    _shake = StartRoutine(ShakeFor(forceShakeTime > 0 ? forceShakeTime : _shakeTime));
}

Routine CameraController::ShakeFor(float time) {
    for (double start = Time::Now(); start + time >= Time::Now(); co_await Seconds{_shakeInterval}) {
        float power = _shakePowerCurve.At(float(Time::Now() - start) / time);
        SetOffset(Vector2(SharedRandom::InsideSphere()) * (power * _shakeAmplitude));
    }
    // Takes the last offset out, so the camera ends where it rested.
    SetOffset({});
}

void CameraController::SetOffset(Vector3 offset) {
    // Offsets replace each other instead of adding up: from rest at 5, an offset of 0.1 gives 5.1,
    // and -0.05 after it gives 4.95.
    object->SetPosition(object->Position() + offset - _lastShakeOffset);
    _lastShakeOffset = offset;
}

void CameraRatioControl::Awake() { _camera = Get<Camera>(); }

void CameraRatioControl::Update() {
    int width = Input::ScreenWidth(), height = Input::ScreenHeight();
    if (width == _prevWidth && height == _prevHeight) return;
    _prevWidth = width, _prevHeight = height;
    // A size of zero is remembered but not fitted, as it would divide by zero; the next real size
    // differs and is fitted.
    if (width > 0 && height > 0) Fit(width, height);
}

void CameraRatioControl::Fit(int width, int height) {
    float aspect = float(width) / float(height);
    if (_changeOrthographicSize) {
        // At 9:16 this is 5.4 / 0.5625 = 9.6. A narrower screen sees more height, a wider one more
        // width.
        _camera->halfHeight = std::max(boardWidth / 2 / aspect, _leastHalfHeight);
        return;
    }
    if (aspect > 1) return;
    // Bars above and below on long screens, at the sides on wide ones.
    float tall = aspect / (_targetMinAspect.x / _targetMinAspect.y);
    // An aspect of 0.5 against 9:16 gives 0.89, so each bar takes about 0.06 of the height.
    if (tall < 1) _camera->viewport = {0, (1 - tall) / 2, 1, tall};
    float wide = aspect / (_targetMaxAspect.x / _targetMaxAspect.y);
    if (wide > 1) _camera->viewport = {(1 - 1 / wide) / 2, 0, 1 / wide, 1};
}

void CameraShakeTrigger::ShakeScreen(float forceShakeTime) {
    if (GlobalManager::CameraController) GlobalManager::CameraController->Shake(forceShakeTime);
    Shakeable::CallScreenShake(forceShakeTime);
}

void CameraShakeTrigger::OnEnable() {
    // Without a camera controller nothing shakes here, not even what follows the signal; a direct
    // call to ShakeScreen still sends it.
    if (_triggerOnEnable && GlobalManager::CameraController) ShakeScreen(_forceShakeTime);
}

void CameraShakeTrigger::OnDisable() {
    if (_triggerOnDisable && GlobalManager::CameraController) ShakeScreen(_forceShakeTime);
}

REGISTER(CameraController);
REGISTER(CameraRatioControl);
REGISTER(CameraShakeTrigger);
