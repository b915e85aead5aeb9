/*
 * Decides at two moments, the start of a turn and the end of a volley, whether a charged skill
 * goes off. A local player's use is announced through onSkillUsed, to which the current state
 * listens; a bot's goes straight to the duel's shooting state.
 */
#include "pvp/skill_trigger.h"
#include "base/log.h"
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "pvp/shoot_pvp.h"

void SkillTrigger::Awake() {
    GameplayStateShoot::onTurnStarted.Add(this, &SkillTrigger::OnTurnStarted);
    GameplayStateShootPVP::onShootCompleted.Add(this, &SkillTrigger::FireIfCharged);
}

void SkillTrigger::OnTurnStarted(PlayerController* player) {
    LogInfo("OnTurnStarted");
    SkillPVP* skill = player->CurrentSkill();
    bool needsTarget = skill && skill->Type() == SkillPVP::SkillType::AffectOnEnemyBricks;
    // Without a target the charge is not spent here, and the end of the volley offers another
    // chance. There GameplayStateShootPVP has looked for targets before it calls FireIfCharged.
    if (needsTarget && player->Controller()->Grid()->GetObjects(player->Enemy->Type).empty()) return;
    FireIfCharged(player);
}

void SkillTrigger::FireIfCharged(PlayerController* player) {
    if (!player->CanUseSkill() || !(player->IsLocal() || player->ControlledByBot())) return;
    LogInfo("Using skill");
    onDamageBonus(player);
    if (player->IsLocal()) return onSkillUsed();
    // A scripted turn of the tutorial is no shooting state of a duel, and fires its skills itself.
    if (auto* state = dynamic_cast<GameplayStateShootPVP*>(player->Controller()->CurrentState()))
        state->UseSkill(player->CurrentSkill());
}

REGISTER(SkillTrigger);
