#include "match/aiming/finger_drag.h"
#include <algorithm>
#include <cmath>
#include "base/math/trigonometry.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/draw/camera.h"
#include "engine/objects/layers.h"
#include "engine/physics/physics.h"
#include "engine/ui/event_system.h"
#include "match/aiming/drag_handler.h"
#include "match/board/bounds.h"

namespace {
// Seconds.
constexpr double noticeTime = 0.6;   // until a player has seen that his turn has come
constexpr double seeTime = 0.4;      // or that the next one is his
constexpr double strokePause = 0.8;  // between the strokes of one who only plays with the board, at most

bool IsInPlayArea(Vector2 finger) {
    Camera* camera = Camera::Main();
    return camera && Physics::IsUnderRay(camera->ScreenToWorld(finger), MaskOf({"PlayArea"}));
}

// Of the finger that is still there, unless it has gone to a button.
const PointerEventData* FindPress() {
    const Touch* touch = Input::IsButtonHeld() ? Input::ButtonTouch() : nullptr;
    const PointerEventData* press =
        touch ? EventSystem::FindPointer(touch->isMouse ? -1 : touch->id) : nullptr;
    return press && !press->wasOverElement ? press : nullptr;
}

// A pull may begin before the player's turn does. Whoever has pressed beyond an edge then has reached for the
// slider, which comes with the turn.
bool WentDownOnBoard() {
    const PointerEventData* press = FindPress();
    if (!press || !IsInPlayArea(press->pressPosition)) return false;
    const float place = Camera::Main()->ScreenToWorld(press->pressPosition).y;
    const GameBounds& frame = *GameBounds::instance;
    return place > frame.bottomBoundSize().Max().y && place < frame.upperBoundSize().Min().y;
}
}  // namespace

// People play with the board while they wait, also for their own skill. Whoever lets go of it, and pulls when
// he has seen that it is his turn next, means a shot.
void FingerDrag::Watch(bool isHisNext) {
    const double now = Time::SinceStart();
    if (!isHisNext) _idleUntil = std::max(_idleUntil, now + seeTime);
    if (Input::IsButtonDown()) {
        _pressPoint = Input::PointerPosition();
        _isMeant = now >= _idleUntil;
    }
    _isMeant &= Input::IsButtonHeld() && DragHandler::InputEnabled;
    if (FindPress()) _idleUntil = now + strokePause;
}

void FingerDrag::HandleInput() {
    // Whoever lifts his finger before he can have seen that it aims now has meant no shot.
    _firesFrom = std::min(_firesFrom, Time::SinceStart() + (_isMeant ? 0 : noticeTime));
    Vector2 finger = Input::PointerPosition();
    const bool begins =
        Input::IsButtonDown() ? IsInPlayArea(finger) : !_aim.IsDragging() && WentDownOnBoard();
    if (begins && DragHandler::InputEnabled) {
        _startTouchPoint = _isMeant ? _pressPoint : finger;  // a finger that rests may have slipped
        _aim.SetIsDragging(true);
    }
    if (Input::IsButtonUp()) _aim.LetGo();
    if (!_aim.IsDragging()) return Forget();
    _currentTouchPoint = finger;
    _aim.SetIsInTargetZone(IsInTargetingZone());
    _aim.SetAngle(Angle());
}

bool FingerDrag::IsInTargetingZone() const {
    if (Time::SinceStart() < _firesFrom) return false;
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
