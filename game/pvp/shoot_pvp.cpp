/*
 * Runs a turn of a duel against the clock and lets a charged skill follow the volley. Update
 * counts down and reports through onTimer until a shot stops the clock or the time runs out. Once
 * the balls are gone, onShootCompleted asks for the skill, and OnSkillEffectComplete later ends
 * the turn or gives the shot back. OnEnter and OnExit must pair up, as they hide and show the
 * bricks and hold the subscription to SkillTrigger.
 */
#include "pvp/shoot_pvp.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "pvp/end_game_pvp.h"
#include "pvp/skill_trigger.h"

void GameplayStateShootPVP::OnEnter() {
    _timerRunning = true;
    _timerStart = Time::SinceStart();
    SetBricksHiddenStatus(true);  // his own balls fly through them
    // Subscribed before the base OnEnter, so that a skill fired while that runs finds its
    // listener.
    SkillTrigger::onSkillUsed.Add(this, &GameplayStateShootPVP::OnSkillUsed);
    GameplayStateShoot::OnEnter();
}

void GameplayStateShootPVP::OnExit() {
    _timerRunning = false;
    SkillTrigger::onSkillUsed.Remove(this, &GameplayStateShootPVP::OnSkillUsed);
    GameplayStateShoot::OnExit();
    SetBricksHiddenStatus(false);
}

void GameplayStateShootPVP::Update() {
    // With a turn of 20 seconds, 3 in _skillTime and 15 gone since _timerStart, 8 are left.
    if (!_timerRunning || _skillInProgress) return;
    // A skill takes nothing from the time of the turn.
    double left = std::max(0.0, _skillTime + TurnTime() - (Time::SinceStart() - _timerStart));
    // Taken before OnTimerComplete, which may leave the state, so that the last report, of 0,
    // still goes to the one whose time ran out.
    PlayerController* player = CurrentPlayer();
    if (left == 0) {
        _timerRunning = false;
        OnTimerComplete();
    }
    onTimer(player, float(left), float(TurnTime()));
}

// The bot doesn't go on aiming while nobody looks.
void GameplayStateShootPVP::OnPause(bool) {
    PlayerController* player = CurrentPlayer();
    if (player && player->ControlledByBot() && !_skillInProgress) player->dragHandler->FireNow();
}

int GameplayStateShootPVP::TurnTime() const {
    ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
    return _controller->CurrentGameMode() == GameplayController::GameMode::SuddenDeath
               ? arena->SuddenDeathShootTime()
               : arena->ShootTime();
}

void GameplayStateShootPVP::SetBricksHiddenStatus(bool hidden) {
    // Goes by CurrentPlayer, so he must be the same on entering and on leaving, or his bricks stay
    // hidden.
    for (Brick* brick : Grid()->GetObjectsOfType<Brick>(CurrentPlayer()->Type)) brick->SetHidden(hidden);
}

void GameplayStateShootPVP::OnSkillUsed() { UseSkill(CurrentPlayer()->CurrentSkill()); }

void GameplayStateShootPVP::OnShootStart(PlayerController* player) {
    GameplayStateShoot::OnShootStart(player);
    // Only OnEnter starts the clock again, so the time can't run out while the balls fly.
    _timerRunning = false;
}

void GameplayStateShootPVP::OnTimerComplete() {
    PlayerController* player = CurrentPlayer();
    // An aim in progress becomes the shot; otherwise it goes on as after a volley, where a charged
    // skill gets its chance.
    if (player->dragHandler->IsDragging())
        player->shootHandler->MakeLocalShoot(player->dragHandler->Angle());
    else
        BallsContainerOnAllBallsDestroyed(player);
}

void GameplayStateShootPVP::BallsContainerOnAllBallsDestroyed(PlayerController* player) {
    // CanUseSkill is asked first, because SkillCanAct reads the current skill without a check. A
    // skill with nothing to act on is not waited for.
    if (CurrentPlayer()->CanUseSkill() && SkillCanAct())
        onShootCompleted(player);
    else
        _controller->NextState();
}

bool GameplayStateShootPVP::SkillCanAct() const {
    PlayerController* player = CurrentPlayer();
    switch (player->CurrentSkill()->Type()) {
        case SkillPVP::SkillType::AffectOnAvatar: return true;
        case SkillPVP::SkillType::EffectOnPlayerBricks: return !Grid()->GetObjects(player->Type).empty();
        case SkillPVP::SkillType::AffectOnEnemyBricks:
            return !Grid()->GetObjects(player->Enemy->Type).empty();
    }
    return false;
}

void GameplayStateShootPVP::OnSkillEffectComplete() {
    PlayerController* player = CurrentPlayer();
    if (!player) return;
    EndSkill();
    player->SetDamageDone(0);
    if (player->Enemy->Health() <= 0) return _controller->GoToState<GameplayStateEndGamePVP>();
    onTimerResume();
    // A skill used after the shot ends the turn; one used before it hands the shot to the player.
    if (_playerShot)
        _controller->NextState();
    else
        player->EnableShooting();
}

REGISTER(GameplayStateShootPVP);
