/*
 * Keeps the launcher's place and angle in step with its player. Start subscribes to the drag
 * handler, whose events show or hide the aim line and start a short eased turn to each new angle.
 * The guideline is updated after each step of that turn, because it depends on where the launcher
 * points. Moves between volleys leave _startPos alone, so Reset can return to it.
 */
#include "match/aiming/pointer.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "match/aiming/aiming_guide.h"
#include "match/aiming/drag_handler.h"
#include "match/balls/ball.h"
#include "match/balls/main_ball.h"
#include "match/player_controller.h"

namespace match {

void Pointer::Awake() {
    if (!_player) _player = FindInParents<PlayerController>();
    if (!_aimingGuide) _aimingGuide = FindInChildren<class AimingGuide>(true);
    _startPos = object->Position();
}

void Pointer::Start() {
    if (_player->Type == PlayerType::Top) _aimingGuide->object->SetLocalAngle(180);  // toward the bottom
    _player->dragHandler->onTargetZoneChange.Add(this, &Pointer::OnTargetZoneChange);
    _player->dragHandler->onAngleChange.Add(this, &Pointer::OnAngleChange);
}

void Pointer::Update() {
    if (_arrow) _arrow->object->SetActive(_player->HasTurn());
}

void Pointer::SetStartingPosition(Vector3 localPosition) {
    // Read back after the move, since the position was given relative to the parent while
    // _startPos is a world position.
    object->SetLocalPosition(localPosition);
    _startPos = object->Position();
}

void Pointer::Reset() { object->SetPosition(_startPos); }

bool Pointer::CanStandAt(Vector3 place) const {
    // The nearest allowed spot on the start line. With a limit of 5.4, an x of 6 is clamped to
    // 5.4, and the difference of 0.6 refuses the place.
    Vector3 onItsLine{std::clamp(place.x, _leftLimitX, _rightLimitX), _startPos.y, _startPos.z};
    return (place - onItsLine).Length() < 0.001f;
}

void Pointer::MovePointerToBall(Ball* ball) {
    Vector3 place = object->Position();
    place.x = std::clamp(ball->object->Position().x, _leftLimitX, _rightLimitX);
    MovePointerToPosition(place);
}

void Pointer::MovePointerToPosition(Vector3 position) {
    object->SetPosition(position);
    _player->mainBall->Show();
}

void Pointer::HideAimingGuide() { _aimingGuide->Hide(); }

void Pointer::OnTargetZoneChange(bool inZone) {
    _player->mainBall->Ball()->EndPulsation();
    if (!inZone) return _aimingGuide->Hide();
    _aimingGuide->Show();
    _aimingGuide->UpdateGuideline();  // a finger pulled straight back changes no angle
}

void Pointer::OnAngleChange(float angle) {
    _player->mainBall->Ball()->EndPulsation();
    // Without this, the old and the new turn would both set the angle in one frame.
    _turn.Stop();
    _turn = StartRoutine(TurnTo(angle));
}

// A drag starts a new turn in every frame, from where the last one got: the launcher follows the finger with
// a little weight.
Routine Pointer::TurnTo(float angle) {
    const float from = object->LocalAngle();
    const float to = DragHandler::AngleToRotation(angle);
    for (float time = 0; time < _smoothingTime;) {
        time += Time::Delta();
        // Fast at first, then slower: halfway through the time the share is already about 0.71.
        // The last pass uses exactly 1, so a long frame can't overshoot the angle.
        float share = time < _smoothingTime ? std::sin(time / _smoothingTime * pi / 2) : 1;
        object->SetLocalAngle(Lerp(from, to, share));
        _aimingGuide->UpdateGuideline();
        co_await EndOfFrame{};
    }
}

void Pointer::HandleNetworkInput(float rotation, bool) { object->SetLocalAngle(rotation); }

}  // namespace match

REGISTER(match::Pointer);
