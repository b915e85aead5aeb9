#include "match/aiming/shoot_handler.h"
#include <cmath>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/pointer.h"
#include "match/balls/ball.h"
#include "match/balls/balls_container.h"
#include "match/balls/main_ball.h"
#include "match/board/bounds.h"
#include "match/player_controller.h"
#include "match/show/available_balls_text.h"

namespace {
constexpr float screenMargin = 20;         // pixels; a finger lifted there does not fire
constexpr float forcedAngleTolerance = 3;  // degrees
}  // namespace

void ShootHandler::Awake() {
    if (!_player) _player = FindInParents<PlayerController>();
    if (!_dragHandler) _dragHandler = Get<DragHandler>();
    _fixedUpdatesBetweenBalls = BallPhysics::TruncateToInt(GAP_BETWEEN_BALLS / Time::FixedStep());
}

void ShootHandler::Start() {
    _ballsToShoot = _ammos;
    _ballsContainer = _player->ballsContainer;
    SetStatus(ShootState::CanShoot);
    SetEnabled(false);
}

void ShootHandler::SetStatus(ShootState status) {
    _status = status;
    onStatusChanged(status, _player);
}

Vector3 ShootHandler::ActualShootPosition() const { return _player->pointer->object->Position(); }

void ShootHandler::SetExtraAmmo(int amount, int turns) {
    _extraAmmos = amount;
    _extraAmmosTurns = turns;
    if (_player->availableBallsText) _player->availableBallsText->Reset();
}

void ShootHandler::Reset() {
    StopRoutines();
    _ammos = GetCurrentShootAmmo();
    SetStatus(ShootState::CanShoot);
}

void ShootHandler::Update() {
    if (!_player->IsLocal() || !Input::IsButtonUp() || _status != ShootState::CanShoot) return;
    if (_dragHandler->IsOverridenBySlider()) return;  // that was another finger
    // He fires the aim that he has seen, unless he has taken it back since that picture.
    if (_dragHandler->IsInTargetZone() && _dragHandler->IsInTargetingZone() && !IsFingerOutside())
        MakeLocalShoot(_dragHandler->Angle());
}

bool ShootHandler::IsFingerOutside() const {
    const Touch* touch = Input::ButtonTouch();  // it aims; another one may only rest there
    if (!touch) return false;
    if (touch->phase == TouchPhase::Cancelled) return true;  // the system took it: nobody let go
    if (touch->isMouse) return false;                        // it may pull as far as the desk is wide
    Vector2 finger = touch->position;
    float width = float(Input::ScreenWidth()), height = float(Input::ScreenHeight());
    Rect inside{screenMargin, screenMargin, width - 2 * screenMargin, height - 2 * screenMargin};
    if (inside.Contains(finger)) return false;
    LogInfo("Finger went outside sccreen at pos (", finger.x, ", ", finger.y, ") on screen ", width, "  ",
            height);
    return true;
}

void ShootHandler::MakeLocalShoot(float angle) {
    if (ForcedShootAngle) {
        ++_forcedShootTries;
        float forced = *ForcedShootAngle;
        LogInfo("Player angle: ", angle, ", forced angle: ", forced);
        if (std::fabs(angle - forced) > forcedAngleTolerance) return;
        ForcedShootAngle.reset();
        StartRoutine(_dragHandler->AimAndShoot(forced));
        return;
    }
    if (_status != ShootState::CanShoot) return;
    onShootStart(_player);
    StartRoutine(ShootBalls(angle));
}

void ShootHandler::MakeNetworkShoot(float angle) {
    if (!std::isfinite(angle))
        return LogWarning("A shot of the other player was refused: its angle is ", angle);
    if (_player->HasTurn()) StartRoutine(ShootBalls(angle));
}

// It counts in the steps in which balls fly, never in frames: both sides of a duel must see the same volley.
Routine ShootHandler::ShootBalls(float angle) {
    _player->SetHasShotLastTurn(true);
    if (_status != ShootState::CanShoot) co_return;
    _player->returnBound->firstBallReturnedToPointer = false;  // the last volley may have been cut off
    SetStatus(ShootState::Shooting);
    onMadeShoot(angle, _player->Type);
    _player->IncreaseShotCount();
    _ballsToShoot = GetCurrentShootAmmo();
    if (_extraAmmosTurns > 0) --_extraAmmosTurns;

    // The first ball back moves the launcher, but not the rest of the volley.
    const Vector3 from = ActualShootPosition();
    const Vector2 direction = DragHandler::AngleToVector(angle, _player->Type);
    co_await NextFixedStep{};
    for (int number = 0; _ballsToShoot > 0; ++number) {
        LaunchBall(from, direction, number);
        --_ballsToShoot;
        onBallFired(_ballsToShoot, _player);
        for (int step = 0; step < _fixedUpdatesBetweenBalls;) {
            co_await NextFixedStep{};
            if (!_ballsContainer->IsResting()) ++step;
        }
    }
    _ballsContainer->SetAllBallsShooted(true);
    if (!_player->returnBound->firstBallReturnedToPointer) _player->mainBall->Hide();
    SetStatus(ShootState::Shot);
}

void ShootHandler::LaunchBall(Vector3 from, Vector2 direction, int number) {
    Ball* model = _player->mainBall->Ball();
    Object* copy = model->object->CopyAsleep(_ballsContainer->object);
    copy->SetPosition({from.x, from.y, 0});
    copy->SetAngle(0);
    copy->SetActive(true);
    copy->Wake();
    Ball* ball = copy->Get<Ball>();
    ball->SetSize(model->Size());
    ball->player = _player;
    _ballsContainer->AddBall(ball);
    ball->Shoot(direction, number);
}

REGISTER(ShootHandler);
