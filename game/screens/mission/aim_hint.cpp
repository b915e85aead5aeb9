/*
 * Counts how long the player could have taken the first shot but hasn't, then fades in a hand that
 * repeats a pull. Update does both from one counter, which falls to zero as soon as IsHesitating
 * fails.
 */
#include "screens/mission/aim_hint.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
constexpr float patience = 2.5f, fadeTime = 0.3f, pullTime = 0.9f, roundTime = 1.6f;  // seconds
constexpr Vector2 pull{-110, -220};                                                   // canvas units
}  // namespace

void AimHint::Awake() {
    GameplayController::onGameStarted.Add(this, [this](GameplayController* mission) { _mission = mission; });
}

// A drag in the wrong direction does not end it.
bool AimHint::IsHesitating() const {
    PlayerController* player = _mission ? _mission->CurrentPlayer() : nullptr;
    return player && player->TotalShots == 0 && player->HasTurn() && DragHandler::InputEnabled &&
           player->shootHandler->Status() == ShootState::CanShoot && !player->dragHandler->IsInTargetZone();
}

void AimHint::Update() {
    _waited = IsHesitating() ? _waited + Time::Delta() : 0;
    const float shownFor = _waited - patience;
    // Until patience has run out this clamps to 0, so a reset counter hides the hint at once.
    Get<CanvasGroup>()->SetAlpha(std::clamp(shownFor / fadeTime, 0.f, 1.f));
    if (shownFor <= 0) return;
    // Each round of 1.6 seconds pulls for 0.9 and rests at the end for 0.7. At 2.05 seconds shown,
    // 0.45 into the round, share is 0.5 and the hand stands at (-55, -110).
    const float share = std::min(std::fmod(shownFor, roundTime) / pullTime, 1.f);
    _hand->SetAnchoredPosition(pull * (share * share * (3 - 2 * share)));
}

REGISTER(AimHint);
