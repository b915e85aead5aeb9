#include "match/aiming/drag_handler.h"
#include <cmath>
#include "core/utils.h"
#include "engine/draw/camera.h"
#include "engine/app/input.h"
#include "base/json.h"
#include "engine/objects/layers.h"
#include "base/math/trigonometry.h"
#include "engine/objects/object.h"
#include "engine/physics/physics.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/scenes/resources.h"
#include "match/aiming/ai.h"
#include "match/balls/balls_container.h"
#include "match/player_controller.h"
#include "match/aiming/shoot_handler.h"
#include "match/match_mode.h"

namespace {
constexpr float safeZoneRadius = 0.045f;   // of the screen's height: the shortest drag that arms a shot
constexpr float safeZoneDistance = 0.03f;  // of its width: how far above the press the finger may be
constexpr int aimFrames = 15;              // in which the aim turns to a forced angle

// The bot's finger.
constexpr float easedShare = 0.3f, secondEasedShare = 0.5f;  // of the way to the next recorded aim
constexpr float hesitationChance = 0.02f;                    // at each recorded aim
constexpr float lettingGoChance = 0.2f;  // of a hesitation: it lifts the finger, and presses again
constexpr float swing = 30;              // degrees about the target, of a drag without a model
constexpr int returnFrames = 20;         // from there to where it was

float Towards(float value, float goal, float mostStep) {
    return value + std::clamp(goal - value, -mostStep, mostStep);
}
}  // namespace

bool DragHandler::InputEnabled = true;
std::vector<SimplerPackOfMoves> DragHandler::FakeMoves;
std::function<Routine(std::string, std::string)> DragHandler::recorderPost;

void DragHandler::Awake() {
    if (!_player) _player = FindInParents<PlayerController>();
}

void DragHandler::Start() { LoadTextFileMoves(); }

void DragHandler::Update() {
    ShootHandler* shooter = _player->shootHandler;
    if (_isLocked || !_player->HasTurn() || shooter->Status() == ShootState::WaitForSkillEnd) return;
    if (MatchMode::isOnline && !_player->IsLocal()) return;
    _safeZoneRadiusPx = float(Input::ScreenHeight()) * safeZoneRadius;
    _safeZoneDistancePx = float(Input::ScreenWidth()) * safeZoneDistance;
    bool canShoot = shooter->Status() == ShootState::CanShoot;

    if (_player->IsControlledByAI) {
        if (!canShoot) return;
        _currentAIAngle = _player->autoShooter->ComputeShootAngle();
        shooter->MakeLocalShoot(_currentAIAngle);
    } else if (_player->Type != PlayerType::Top || _player->IsLocal()) {
        if (canShoot && _player->ballsContainer->childCount() == 0) return HandleInput();
        SetIsDragging(false);
        SetIsInTargetZone(false);
    } else if (canShoot && !_isRandomDragActive && !_aimAndShootActive) {
        _currentAIAngle = _player->autoShooter->ComputeShootAngle();
        _currentDragRutine = StartRoutine(BetterRandomDrag(_currentAIAngle));
    }
}

void DragHandler::HandleInput() {
    if (_overrideBySlider || _aimAndShootActive) return;
    Vector2 finger = Input::PointerPosition();
    if (Input::IsButtonDown() && InputEnabled) {
        _startTouchPoint = finger;
        Camera* camera = Camera::Main();
        if (!camera || !Physics::IsUnderRay(camera->ScreenToWorld(finger), MaskOf({"PlayArea"}))) return;
        SetIsDragging(true);
        _currentTouchPoint = finger;
    }
    if (Input::IsButtonUp()) {
        SetIsDragging(false);
        SetIsInTargetZone(false);
    }
    if (!_isDragging) {
        _startTouchPoint = _currentTouchPoint = {};
        return;
    }
    _currentTouchPoint = finger;
    SetIsInTargetZone(IsInTargetingZone());
    SetAngle(DraggedAngle());
}

bool DragHandler::IsInTargetingZone() const {
    Vector2 pull = _startTouchPoint - _currentTouchPoint;
    return pull.y > -_safeZoneDistancePx && pull.Length() >= _safeZoneRadiusPx;
}

// The shot goes the way that the finger was pulled from.
float DragHandler::DraggedAngle() const {
    Vector2 pull = _startTouchPoint - _currentTouchPoint;
    float fromUp = float(AngleOf(pull.y, std::fabs(pull.x)));
    return pull.x > 0 ? -fromUp : fromUp;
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
    if (_player->IsLocal()) _moves.push_back({_angle, GetDistance(), _isInTargetZone, _isDragging});
}

Routine DragHandler::SendWWW(std::string text) {
    if (recorderPost) co_await recorderPost("recorder.php", std::move(text));
}

void DragHandler::SetIsDragging(bool dragging) {
    if (dragging && !_player->HasTurn()) LogError("drag when not my turn");
    if (_isDragging == dragging) return;
    _isDragging = dragging;
    onDragingChange(dragging);
    if (!dragging) SetIsInTargetZone(false);
}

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

float DragHandler::GetDistance() const {
    return _player->IsLocal() ? (_startTouchPoint - _currentTouchPoint).Length() : _distance;
}

void DragHandler::StopDrag() {
    _isRandomDragActive = _aimAndShootActive = false;
    SetIsDragging(false);
    _startTouchPoint = _currentTouchPoint = {};
    StopRoutines();
}

void DragHandler::Reset() {
    StopDrag();
    SetIsInTargetZone(false);
    _distance = 0;
}

float DragHandler::AngleToRotation(float angle) { return std::clamp(angle, -rotationLimit, rotationLimit); }

Vector2 DragHandler::RotationToVector(float rotation, PlayerType side) {
    Vector2 fromBottom(float(-SinDegrees(rotation)), float(CosDegrees(rotation)));
    return side == PlayerType::Bottom ? fromBottom : -fromBottom;
}

Routine DragHandler::AimAndShoot(float angle) {
    _aimAndShootActive = true;
    SetIsDragging(true);
    SetIsInTargetZone(true);
    for (int i = 1; i <= aimFrames; ++i) {
        SetAngle(i < aimFrames ? Lerp(_angle, angle, float(i) / aimFrames) : angle);
        co_await NextFrame{};
    }
    ShootAndLetGo(angle);
    InputEnabled = true;
    co_await NextFrame{};
    _aimAndShootActive = false;
}

void DragHandler::ShootAndLetGo(float angle) {
    _player->shootHandler->MakeLocalShoot(angle);
    _isRandomDragActive = false;
    SetIsDragging(false);
    SetIsInTargetZone(false);
}

void DragHandler::FireNow() {
    _currentDragRutine.Stop();
    SetAngle(_currentAIAngle);
    ShootAndLetGo(_currentAIAngle);
}

// Replays what a person once did, and ends exactly at the target.
Routine DragHandler::BetterRandomDrag(float target) {
    _isRandomDragActive = true;
    std::vector<SimplerMove> moves;
    if (const SimplerPackOfMoves* recorded = GetBestNetworkMoveListFor(target)) moves = recorded->moves;
    co_await Seconds{SharedRandom::Range(0.8f, 1.5f)};
    SetIsDragging(true);
    SetIsInTargetZone(true);
    for (size_t i = 0; i < moves.size(); ++i) {
        co_await NextFrame{};
        // The nearer the end, the more carefully it aims.
        int care = SharedRandom::Range(0, int(moves.size() - i));
        if (SharedRandom::Value() < hesitationChance) co_await Break();
        for (auto [isEased, share] :
             {std::pair(care < 20, easedShare), std::pair(care <= 9, secondEasedShare)}) {
            if (!isEased) continue;
            SetAngle(Lerp(_angle, moves[i].a, share));
            _distance = Lerp(_distance, moves[i].d, share);
            co_await NextFrame{};
        }
        SetAngle(moves[i].a);
        _distance = moves[i].d;
    }
    for (int i = 0; i < 3; ++i) co_await NextFrame{};
    SetAngle(target);
    ShootAndLetGo(target);
}

// Swings about the target, in ever smaller turns.
Routine DragHandler::RandomDrag(float target) {
    _isRandomDragActive = true;
    co_await Seconds{SharedRandom::Range(0.8f, 1.5f)};
    SetIsDragging(true);
    SetIsInTargetZone(true);
    for (int i = SharedRandom::Range(1, 5); i > 0; --i) {
        const float reach = swing * float(i - 1);
        const float goal = std::clamp(target + SharedRandom::Range(-reach, reach), -90.0f, 90.0f);
        while (std::fabs(_angle - goal) > 0.0001f) {
            _distance = Towards(_distance, 10 * _safeZoneRadiusPx, _safeZoneRadiusPx / 5);
            SetAngle(Towards(_angle, goal, SharedRandom::Value() * float(i)));
            co_await NextFrame{};
        }
        co_await Seconds{SharedRandom::Range(0.0f, 0.2f * float(i))};
    }
    co_await Seconds{SharedRandom::Range(0.5f, 1.2f)};
    ShootAndLetGo(target);
}

Routine DragHandler::Break() {
    if (SharedRandom::Value() >= lettingGoChance) {
        co_await Seconds{SharedRandom::Range(0.5f, 2.0f)};
        co_return;
    }
    const float distance = _distance, angle = _angle;
    SetIsInTargetZone(false);
    SetIsDragging(false);
    co_await Seconds{SharedRandom::Range(0.5f, 3.0f)};
    SetIsDragging(true);
    SetIsInTargetZone(true);
    const float from = SharedRandom::Range(-rotationLimit, rotationLimit);
    SetAngle(from);
    _distance = 0;
    for (int i = 1; i <= returnFrames; ++i) {
        if (i > 1) co_await NextFrame{};
        SetAngle(Lerp(from, angle, float(i) / returnFrames));
        _distance = distance * float(i) / returnFrames;
    }
}

void DragHandler::LoadTextFileMoves() {
    if (!FakeMoves.empty()) return;
    std::string text;
    if (!Resources::ReadText("movesFull", text)) return;
    int number = 0;
    for (size_t begin = 0, end; begin < text.size(); begin = end + 1) {
        end = std::min(text.find('\n', begin), text.size());
        ++number;
        std::string_view line = std::string_view(text).substr(begin, end - begin);
        if (line.find_first_not_of(" \t\r") == std::string_view::npos) continue;
        SimplerPackOfMoves drag;
        std::string error;
        if (FromJson(line, drag, &error) && !drag.moves.empty())
            FakeMoves.push_back(std::move(drag));
        else
            LogWarning("movesFull: line ", number, " is no recorded drag. ", error);
    }
}

const SimplerPackOfMoves* DragHandler::GetBestNetworkMoveListFor(float angle) {
    return Utils::ClosestTo(
        FakeMoves, [](const SimplerPackOfMoves& drag) { return drag.lastAngle; }, angle);
}

REGISTER(DragHandler);
