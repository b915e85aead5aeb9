#include "pve/shoot_pve.h"
#include <algorithm>
#include "base/register.h"
#include "engine/motion/pool.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/bounds.h"
#include "match/board/grid_controller.h"
#include "match/level_data.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/show/added_score.h"
#include "match/show/available_balls_text.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/mission_player_panel.h"

namespace {
constexpr float boostersFire = 0.25f, boostersHaveLanded = 2;  // seconds after the first wave
}

void GameplayStateShootPVE::OnInitialize() {
    _mission = dynamic_cast<GameplayControllerPVE*>(_controller.Get());
    _snapshot.emplace(_mission);
}

void GameplayStateShootPVE::OnEnter() {
    _stepBackEnabled = true;
    _bricksDestroyed = 0;
    GameplayStateShoot::OnEnter();
    SaveSnaphot();
    Brick::onBrickDestroyed.Add(this, &GameplayStateShootPVE::OnBrickDestroyed);
    MissionPlayerPanel::onSkillUsed.Add(this, &GameplayStateShootPVE::OnSkillUsed);
    CurrentPlayer()->availableBallsText->Reset();  // a revive and a revert come here without a change of turn
    if (_skillInProgress) HoldShot();              // for the boosters
}

void GameplayStateShootPVE::OnExit() {
    _stepBackEnabled = _shootEnded = _waitingForSkillRespone = false;
    GameplayStateShoot::OnExit();
    if (ReturnBound* edge = CurrentPlayer()->returnBound) edge->firstBallReturnedToPointer = false;
}

void GameplayStateShootPVE::ClearEvents() {
    GameplayStateShoot::ClearEvents();
    Brick::onBrickDestroyed.Remove(this, &GameplayStateShootPVE::OnBrickDestroyed);
    MissionPlayerPanel::onSkillUsed.Remove(this, &GameplayStateShootPVE::OnSkillUsed);
}

// Boosters set these before the state is entered, so leaving it does not always clear them.
void GameplayStateShootPVE::ForgetAttempt() { _skillInProgress = _waitingForSkillRespone = false; }

void GameplayStateShootPVE::OnBrickDestroyed(Brick* brick) {
    if (brick->Owner() == PlayerType::Bottom) return;
    const int points = ++_bricksDestroyed * LevelData::pointsPerBrick;
    _mission->AddScore(points);
    Object* label = Pool::Take(_scoreTemplate);
    label->SetParent(_scoreContainer);
    label->Get<AddedScore>()->Initialize(points, brick->object->Position());

    // The brick is still in its cell. A skill's last brick waits for the end of its effect.
    if (!_skillInProgress && Grid()->GetObjects(PlayerType::Top).size() == 1) _controller->NextState();
}

void GameplayStateShootPVE::BallsContainerOnAllBallsDestroyed(PlayerController*) {
    _shootEnded = true;
    if (!_waitingForSkillRespone) _controller->NextState();
}

void GameplayStateShootPVE::SetWaitingForSkillRespone(bool waiting) {
    if (!_stepBackEnabled) return;
    _waitingForSkillRespone = waiting;
    if (_shootEnded) return _controller->NextState();
    if (waiting) return HoldShot();
    if (PlayerShot())
        CurrentPlayer()->shootHandler->SetStatus(ShootState::Shot);  // there is no second volley
    else if (!_skillInProgress)
        CurrentPlayer()->EnableShooting();
}

void GameplayStateShootPVE::HoldShot() {
    CurrentPlayer()->DisableShooting();
    CurrentPlayer()->shootHandler->SetStatus(ShootState::WaitForSkillEnd);
}

// A game that is older than its host's data has no skill for a newer power-up.
bool GameplayStateShootPVE::Accepts(const SkillDataPVE& powerUp) const {
    return _stepBackEnabled && !_skillInProgress && (powerUp.UsableAfterShoot || !PlayerShot()) &&
           _mission->GetSkillPVE(powerUp.Id);
}

void GameplayStateShootPVE::OnSkillUsed(const std::string& skillId) {
    SkillPVE* skill = _stepBackEnabled ? _mission->GetSkillPVE(skillId) : nullptr;
    if (skill && skill->Usable()) UseSkill(skill);  // its completion saves the snapshot
}

void GameplayStateShootPVE::UseBoosters(const std::vector<Ref<SkillPVE>>& boosters) {
    _skillInProgress = true;
    Delay(boostersFire, [this, boosters] {
        for (SkillPVE* booster : boosters) UseSkill(booster);
    });
    Delay(boostersHaveLanded, [this] { SaveSnaphot(); });
    if (std::ranges::none_of(boosters, [](SkillPVE* booster) { return booster->Effect(); }))
        DelayedOnSkillEffectComplete();
}

void GameplayStateShootPVE::OnSkillEffectComplete() {
    GameplayStateShoot::OnSkillEffectComplete();
    SaveSnaphot();  // only now have its kills landed, with their points
    if (_mission->IsCleared() || Grid()->GetObjects(PlayerType::Top).empty()) _controller->NextState();
}

void GameplayStateShootPVE::LoadSnapshot() {
    if (!_stepBackEnabled) return;
    ClearEvents();
    _snapshot->Load();
}

REGISTER(GameplayStateShootPVE);
