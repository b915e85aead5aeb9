/*
 * Hits the front enemy row and tells the swing where its bricks stood. The swing keeps those
 * places until the skill's use is announced, then plays its props there.
 */
#include "skills/avatars/wrecking_ball.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/show/camera_controller.h"

namespace {
constexpr float playTime = 1.5f, shakeTime = 0.5f;  // seconds
}

void SkillWreckingBall::OnUse() {
    std::vector<Bricks> lines = GetEnemyHorizontalLines();
    if (lines.empty() || Value2() < 1) return;
    std::vector<Vector3> places;
    // All places are taken before the first hit, so that broken bricks are still among them.
    for (Brick* brick : lines.front()) places.push_back(HeldBrick(brick).place);
    for (Brick* brick : lines.front()) HitBrick(brick, Value1(), false);
    onRowHit(places);
}

void WreckingBallSwing::Awake() {
    SkillWreckingBall::onRowHit.Add(this, [this](std::vector<Vector3> places) { _row = std::move(places); });
    SkillPVP::OnSkillUsed.Add(this, &WreckingBallSwing::OnSkillUsed);
}

void WreckingBallSwing::OnSkillUsed(PlayerController*) {
    // OnSkillUsed comes for other skills too; without a stored row there is nothing to play.
    if (_row.empty()) return;
    Play(_swing, {0, _row.front().y});
    // The exchange empties _row, so the next announcement does not repeat the swing.
    for (Vector3 place : std::exchange(_row, {})) Play(_impact, place);
    CameraShakeTrigger::ShakeScreen(shakeTime);
}

void WreckingBallSwing::Play(Object* prop, Vector3 place) {
    Object* copy = prop->Copy(place, MatchMode::isRotated ? 180 : 0, object);
    copy->SetActive(true);
    CallAfter(copy, playTime, [copy] { copy->Destroy(); });
}

REGISTER(WreckingBallSwing);
