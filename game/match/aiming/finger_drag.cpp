#include "match/aiming/finger_drag.h"
#include <cmath>
#include "base/math/trigonometry.h"
#include "engine/app/input.h"
#include "engine/draw/camera.h"
#include "engine/objects/layers.h"
#include "engine/physics/physics.h"
#include "match/aiming/drag_handler.h"

void FingerDrag::HandleInput() {
    Vector2 finger = Input::PointerPosition();
    if (Input::IsButtonDown() && DragHandler::InputEnabled) {
        _startTouchPoint = finger;
        Camera* camera = Camera::Main();
        if (!camera || !Physics::IsUnderRay(camera->ScreenToWorld(finger), MaskOf({"PlayArea"}))) return;
        _aim.SetIsDragging(true);
        _currentTouchPoint = finger;
    }
    if (Input::IsButtonUp()) _aim.LetGo();
    if (!_aim.IsDragging()) return Forget();
    _currentTouchPoint = finger;
    _aim.SetIsInTargetZone(IsInTargetingZone());
    _aim.SetAngle(Angle());
}

bool FingerDrag::IsInTargetingZone() const {
    const Vector2 pull = _startTouchPoint - Input::PointerPosition();
    return pull.y > -float(Input::ScreenWidth()) * DragHandler::safeZoneDistance &&
           pull.Length() >= float(Input::ScreenHeight()) * DragHandler::safeZoneRadius;
}

// The shot goes the way that the finger was pulled from.
float FingerDrag::Angle() const {
    Vector2 pull = Pull();
    float fromUp = float(AngleOf(pull.y, std::fabs(pull.x)));
    return pull.x > 0 ? -fromUp : fromUp;
}
