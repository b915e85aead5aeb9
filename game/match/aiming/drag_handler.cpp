/*
 * Runs the aim of one side up to its shot. Update chooses who steers: the automatic shooter fires
 * outright, the bot drags in a routine, and the local finger is read by its own helper, while an
 * online opponent's states come in through ApplyNetworkInput. Finger, bot and opponent meet in the
 * same setters, which ignore an unchanged value and otherwise raise an event; changes of angle and
 * zone by the local player are also recorded and passed on.
 */
#include "match/aiming/drag_handler.h"
#include <cmath>
#include "base/math/trigonometry.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "match/aiming/ai.h"
#include "match/aiming/recorded_drags.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr int aimFrames = 15;  // in which the aim turns to a forced angle
}

bool DragHandler::InputEnabled = true;

void DragHandler::Awake() {
    if (!_player) _player = FindInParents<PlayerController>();
    UIPopupGroup::onPopupOpened.Add(this, [this](const Type&) { FollowPopups(); });
    UIPopupGroup::onPopupClosed.Add(this, [this](const Type&) { FollowPopups(); });
    InputEnabled = !UIPopupGroup::IsPopupOpen();  // the last match may have ended under a popup
}

// A finger on a popup aims no shot at the board below, and letting go under one would fire.
void DragHandler::FollowPopups() {
    InputEnabled = !UIPopupGroup::IsPopupOpen();
    // Only the local side drops its drag; the bot's goes on under a popup.
    if (!InputEnabled && _player->IsLocal()) StopDrag();
}

void DragHandler::Start() { RecordedDrags::LoadTextFileMoves(); }

void DragHandler::Update() {
    ShootHandler* shooter = _player->shootHandler;
    // Stands before the returns below, so that presses made while waiting for the turn are noticed
    // too.
    _finger.Watch(_player->Controller()->IsMission() && _player->ballsContainer->childCount() == 0);
    if (IsLocked || !_player->HasTurn() || shooter->Status() == ShootState::WaitForSkillEnd)
        return _finger.Wait();
    if (MatchMode::isOnline && !_player->IsLocal()) return;
    bool canShoot = shooter->Status() == ShootState::CanShoot;

    if (_player->IsControlledByAI) {
        if (canShoot) shooter->MakeLocalShoot(_player->autoShooter->ComputeShootAngle());
    } else if (!_player->IsLocal()) {
        // The shooter stays ready while the bot drags, so without these checks a new drag would
        // begin at every update.
        if (canShoot && !_bot.IsRandomDragActive() && !_aimAndShootActive)
            _bot.Begin(_player->autoShooter->ComputeShootAngle());
    } else if (!canShoot || _player->ballsContainer->childCount() > 0) {
        LetGo();
    } else if (!_overrideBySlider && !_aimAndShootActive) {
        _finger.HandleInput();
    }
}

void DragHandler::SetAngle(float angle) {
    if (_angle == angle) return;
    _angle = angle;
    onAngleChange(angle);
    SendNetworkInput();
}

void DragHandler::SetIsInTargetZone(bool inZone) {
    if (_isInTargetZone == inZone) return;
    _isInTargetZone = inZone;
    onTargetZoneChange(inZone);
    SendNetworkInput();
}

void DragHandler::SendNetworkInput() {
    if (!_player->IsLocal()) return;
    const NetworkMove move{_angle, GetDistance(), _isInTargetZone, _isDragging};
    _recorder.Add(move);
    onAimChanged(move);
}

void DragHandler::SetIsDragging(bool dragging) {
    if (dragging && !_player->HasTurn()) LogError("drag when not my turn");
    if (_isDragging == dragging) return;
    _isDragging = dragging;
    onDragingChange(dragging);
    if (!dragging) SetIsInTargetZone(false);
}

// Dragging is set first, so that the state sent by the zone's change already carries it.
void DragHandler::Grab() {
    SetIsDragging(true);
    SetIsInTargetZone(true);
}

void DragHandler::LetGo() {
    SetIsDragging(false);
    SetIsInTargetZone(false);
}

// Checks the numbers before anything is changed, so a refused move leaves the aim as it was. A
// distance of 0 passes, -1 does not.
void DragHandler::ApplyNetworkInput(const NetworkMove& move) {
    if (!std::isfinite(move.angle) || !std::isfinite(move.distance) || move.distance < 0)
        return LogWarning("An aim of the other player was refused: angle ", move.angle, ", distance ",
                          move.distance);
    if (!_player->HasTurn()) return;
    SetIsDragging(move.isdraging);
    SetIsInTargetZone(move.inZone);
    SetAngle(move.angle);
    _distance = move.distance;
}

float DragHandler::GetDistance() const { return _player->IsLocal() ? _finger.Pull().Length() : _distance; }

// Stopping the routines also ends an AimAndShoot started on this handler before it can clear its
// own flag, so the flag is cleared here. Left set, it would keep finger and bot from aiming.
void DragHandler::StopDrag() {
    _aimAndShootActive = false;
    SetIsDragging(false);
    _finger.Forget();
    StopRoutines();
}

void DragHandler::Reset() {
    StopDrag();
    // SetIsDragging returns early when there was no drag, and then leaves the zone alone.
    SetIsInTargetZone(false);
    _distance = 0;
}

float DragHandler::AngleToRotation(float angle) { return std::clamp(angle, -rotationLimit, rotationLimit); }

// For the bottom side 0 gives (0, 1), straight up, and 30 gives about (-0.5, 0.87), up and to the
// left. The other side gets the opposite vector, (0.5, -0.87).
Vector2 DragHandler::RotationToVector(float rotation, PlayerType side) {
    Vector2 fromBottom(float(-SinDegrees(rotation)), float(CosDegrees(rotation)));
    return side == PlayerType::Bottom ? fromBottom : -fromBottom;
}

Routine DragHandler::AimAndShoot(float angle) {
    _aimAndShootActive = true;
    Grab();
    for (int i = 1; i <= aimFrames; ++i) {
        // The share is taken of what is left from the current angle, not from the first one: from
        // 0 to 30 the steps reach 2, then about 5.7. The last step sets the angle itself, so no
        // rounding remains.
        SetAngle(i < aimFrames ? Lerp(_angle, angle, float(i) / aimFrames) : angle);
        co_await NextFrame{};
    }
    ShootAndLetGo(angle);
    InputEnabled = !UIPopupGroup::IsPopupOpen();
    // The flag outlives the shot by a frame, in which Update still starts neither finger input nor
    // a bot's drag.
    co_await NextFrame{};
    _aimAndShootActive = false;
}

void DragHandler::ShootAndLetGo(float angle) {
    _player->shootHandler->MakeLocalShoot(angle);
    LetGo();
}

void DragHandler::FireNow() {
    if (!_player->HasTurn() || _player->shootHandler->Status() != ShootState::CanShoot) return;
    if (_aimAndShootActive) return;  // its angle is given, and its shot a few frames away
    // A bot that is not aiming yet is begun just to give it a target; the call below stops its
    // routine and shoots there at once.
    if (!_bot.IsRandomDragActive()) _bot.Begin(_player->autoShooter->ComputeShootAngle());
    _bot.FireNow();
}

REGISTER(DragHandler);
