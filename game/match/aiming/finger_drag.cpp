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
constexpr double noticeTime = 0.6;  // until a player has seen that his turn has come
constexpr double restTime = 0.4;    // of finger and board, before a press that means a shot

bool IsInPlayArea(Vector2 finger) {
    Camera* camera = Camera::Main();
    return camera && Physics::IsUnderRay(camera->ScreenToWorld(finger), MaskOf({"PlayArea"}));
}

// Of the finger that is still there: a pull may begin before the player's turn does. Whoever has pressed
// beyond an edge then has reached for the slider, which comes with the turn.
bool WentDownOnBoard() {
    const Touch* touch = Input::IsButtonHeld() ? Input::ButtonTouch() : nullptr;
    const PointerEventData* press =
        touch ? EventSystem::FindPointer(touch->isMouse ? -1 : touch->id) : nullptr;
    if (!press || press->wasOverElement || !IsInPlayArea(press->pressPosition)) return false;
    const float place = Camera::Main()->ScreenToWorld(press->pressPosition).y;
    const GameBounds& frame = *GameBounds::instance;
    return place > frame.bottomBoundSize().Max().y && place < frame.upperBoundSize().Min().y;
}
}  // namespace

// People play with the board while they wait, also for their own skill. But whoever has let go of it, and has
// seen it come to rest, begins his next shot.
void FingerDrag::Watch(bool boardMoves) {
    const double now = Time::SinceStart();
    const bool presses = Input::IsButtonDown(), holds = Input::IsButtonHeld();
    if (presses || !DragHandler::InputEnabled)
        _startTouchPoint = _currentTouchPoint = Input::PointerPosition();
    _isMeant = presses ? now >= _movedAt + restTime : _isMeant && holds;
    if (boardMoves || holds) _movedAt = now;
}

void FingerDrag::HandleInput() {
    // Whoever lifts his finger before he can have seen that it aims now has meant no shot.
    _firesFrom = std::min(_firesFrom, Time::SinceStart() + (_isMeant ? 0 : noticeTime));
    Vector2 finger = Input::PointerPosition();
    const bool begins =
        Input::IsButtonDown() ? IsInPlayArea(finger) : !_aim.IsDragging() && WentDownOnBoard();
    if (begins && DragHandler::InputEnabled) _aim.SetIsDragging(true);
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
