/*
 * Plays the script's turns: one state for a shot, one for a skill. The shot state follows the
 * shooter's own events, from onShootStart, which stops the countdown, to onAllBallsDestroyed,
 * which leads to the next state. The skill state fills the energy, then waits for the learner's
 * tap or a short delay of the bot. Both go by CurrentPlayer on entering and leaving, so he must
 * not change in between.
 */
#include "pvp/tutorial/playing_states.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "match/tutorial_events.h"
#include "pvp/shoot_pvp.h"
#include "pvp/skill_trigger.h"

namespace {
constexpr float reportPause = 2;    // seconds before the first report of the time, and between those of none
constexpr float botSkillDelay = 1;  // seconds
constexpr int fullEnergy = 999;
}  // namespace

void TutorialStateShoot::OnEnter() {
    TutorialState::OnEnter();
    PlayerController* player = CurrentPlayer();
    SetOwnBricksHidden(true);
    TutorialEvents::onTurnStarted(player);
    // Without a forced angle the player gets nullopt rather than 0, which would be an angle too.
    player->OnTurnStart(false, _forceShootAngle ? std::optional(_forcedShootAngle) : std::nullopt);
    player->ballsContainer->onAllBallsDestroyed.Add(this, &TutorialStateShoot::OnAllBallsDestroyed);
    player->shootHandler->onShootStart.Add(this, &TutorialStateShoot::OnShot);
    _countdown = StartRoutine(CountDown());
}

void TutorialStateShoot::OnExit() {
    TutorialState::OnExit();
    PlayerController* player = CurrentPlayer();
    // The container and the handler belong to the player and outlive this state, so a later volley
    // of his would otherwise call back into it.
    player->ballsContainer->onAllBallsDestroyed.RemoveAll(this);
    player->shootHandler->onShootStart.RemoveAll(this);
    _controller->DestroyObjectsThatNeedToBeDestroyed();
    player->OnTurnEnd();
    TutorialEvents::onTurnEnded(player);
    SetOwnBricksHidden(false);
}

// Only the hand that shows how to aim goes by it.
Routine TutorialStateShoot::CountDown() {
    // Borrows the duel's turn length from a state that need not be running. With 20 seconds, the
    // first report comes after 2 and tells of about 18 left.
    const float total = float(_controller->GetState<GameplayStateShootPVP>()->TurnTime());
    const double end = Time::SinceStart() + total;
    co_await RealSeconds{reportPause};
    for (;;) {
        float left = std::max(0.f, float(end - Time::SinceStart()));
        TutorialEvents::onTimer(CurrentPlayer(), left, total);
        // While time is left there is no pause between reports. At 0 the turn isn't ended: 0 is
        // reported again every 2 seconds until OnShot stops the routine.
        co_await RealSeconds{left > 0 ? 0 : reportPause};
    }
}

void TutorialStateShoot::OnShot(PlayerController* player) {
    _countdown.Stop();
    TutorialEvents::onShot(player);
}

void TutorialStateShoot::OnAllBallsDestroyed(PlayerController* player) {
    TutorialEvents::onTurnEnded(player);
    _controller->NextState();
}

void TutorialStateShoot::SetOwnBricksHidden(bool hidden) {
    for (Brick* brick : Grid()->GetObjectsOfType<Brick>(CurrentPlayer()->Type)) brick->SetHidden(hidden);
}

void TutorialStateUseSkill::OnEnter() {
    TutorialState::OnEnter();
    PlayerController* player = CurrentPlayer();
    player->AddEnergy(fullEnergy);
    // The top side is the bot's. SkillTrigger doesn't fire for a bot here, as this is no
    // GameplayStateShootPVP, so the state does it itself.
    if (player->Type == PlayerType::Top) return Delay(botSkillDelay, [this] { UseSkill(); });
    SkillTrigger::onSkillUsed.Add(this, &TutorialStateUseSkill::UseSkill);
    TutorialEvents::OnTutorialStateUseSkill(player);
}

void TutorialStateUseSkill::OnExit() {
    TutorialState::OnExit();
    SkillTrigger::onSkillUsed.RemoveAll(this);
}

void TutorialStateUseSkill::UseSkill() {
    // Used before NextState, after which CurrentPlayer may be another.
    CurrentPlayer()->CurrentSkill()->Use();
    _controller->NextState();
}

REGISTER(TutorialStateShoot);
REGISTER(TutorialStateUseSkill);
