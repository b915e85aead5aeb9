/*
 * Runs one turn of the current player. OnEnter hooks the state to the player's balls and shoot
 * handler; a volley or a skill follows, and the end of the last ball asks the controller for the
 * next state. A skill only holds up shooting: when its effect completes, shooting is enabled again
 * and the turn goes on. The private handlers forward to virtual methods, so a derived state can
 * change a reaction without touching the subscriptions.
 */
#include "match/states/shoot.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/skill.h"

void GameplayStateShoot::OnEnter() {
    _skillTime = 0;
    for (const auto& cell : Grid()->Cells())
        if (cell->ContainsBrick()) static_cast<Brick*>(cell->ArenaObject())->LifeSteps().clear();
    _playerShot = false;
    PlayerController* player = CurrentPlayer();
    player->OnTurnStart(true, {});
    player->ballsContainer->onAllBallsDestroyed.Add(this, &GameplayStateShoot::AllBallsDestroyed);
    player->shootHandler->onShootStart.Add(this, &GameplayStateShoot::ShootStart);
    onTurnStarted(player);
    LogInfo("[GameplayStateShoot] OnEnter");
}

void GameplayStateShoot::OnExit() {
    ForgetSkill();  // its effect plays on, but no longer for this turn
    _controller->DestroyObjectsThatNeedToBeDestroyed();
    ClearEvents();
    CurrentPlayer()->OnTurnEnd();
    if (!_playerShot) onPlayerShoot(CurrentPlayer());
    _playerShot = false;
    onTurnEnded(CurrentPlayer());
}

void GameplayStateShoot::ClearEvents() {
    PlayerController* player = CurrentPlayer();
    if (!player) return;
    if (player->ballsContainer)
        player->ballsContainer->onAllBallsDestroyed.Remove(this, &GameplayStateShoot::AllBallsDestroyed);
    if (player->shootHandler)
        player->shootHandler->onShootStart.Remove(this, &GameplayStateShoot::ShootStart);
}

// The subscription and the shooting lock must be in place before Use, because a skill that
// completes at once runs OnSkillEffectComplete inside that call and enables shooting again. Only
// the id and the count are written afterwards.
void GameplayStateShoot::UseSkill(Skill* skill) {
    _skillInProgress = true;
    skill->onEffectComplete.Add(this, &GameplayStateShoot::SkillEffectComplete);
    _usedSkill = skill;
    PlayerController* player = CurrentPlayer();
    player->DisableShooting();
    player->shootHandler->SetStatus(ShootState::WaitForSkillEnd);
    _skillStartTime = Time::SinceStart();  // first: a skill without an effect completes at once
    skill->Use();
    player->PowerUpUsedId = skill->Id();
    ++player->PowerUpUsedCount;
}

void GameplayStateShoot::DelayedOnSkillEffectComplete() {
    Delay(2.25f, [this] { OnSkillEffectComplete(); });
}

void GameplayStateShoot::OnShootStart(PlayerController*) {
    _playerShot = true;
    onPlayerShoot(CurrentPlayer());
}

void GameplayStateShoot::OnSkillEffectComplete() {
    // Without a current player nobody can get shooting back, so the skill isn't ended here either.
    if (!CurrentPlayer()) return;
    EndSkill();
    CurrentPlayer()->EnableShooting();
}

void GameplayStateShoot::ForgetSkill() {
    // _usedSkill stays set, so after EndSkill the call from OnExit just removes the subscription
    // once more.
    if (_usedSkill) _usedSkill->onEffectComplete.Remove(this, &GameplayStateShoot::SkillEffectComplete);
    _skillInProgress = false;
}

void GameplayStateShoot::EndSkill() {
    ForgetSkill();
    _controller->DestroyObjectsThatNeedToBeDestroyed();
    _skillTime = Time::SinceStart() - _skillStartTime;
}

void GameplayStateShoot::BallsContainerOnAllBallsDestroyed(PlayerController*) { _controller->NextState(); }

REGISTER(GameplayStateShoot);
