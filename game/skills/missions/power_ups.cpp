/*
 * Carries out the mission power-ups. Those with an effect change the game first, collect what has
 * to be shown in the effect's model and pass it to Show. Taking a move back and stepping back are
 * left to the mission's controller, reached through IMissionMoves.
 */
#include "skills/missions/power_ups.h"
#include <algorithm>
#include <cmath>
#include "base/log.h"
#include "engine/motion/tween.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/main_ball.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "skills/missions/power_up_effects.h"
#include "skills/sound_cue.h"

namespace {
constexpr int defenseLife = 999;

// Gives null, with an error in the log, when the controller has no such interface; callers must
// check.
IMissionMoves* MissionOf(GameplayController* controller, const std::string& skillId) {
    auto* mission = dynamic_cast<IMissionMoves*>(controller);
    if (!mission) LogError(skillId, " works only in a mission");
    return mission;
}
}  // namespace

void SkillDealDamage::OnUse() {
    EffectDealDamage::DataModel shown;
    for (Brick* brick : EnemyBricks()) {
        // Rounding up makes even a small share cost a life: 30 percent of 7 is 2.1 and takes 3,
        // and 10 percent of 1 takes 1.
        int damage = int(std::ceil(float(Value1()) / 100 * float(brick->Life())));
        shown.HittedBricks.push_back(HitBrick(brick, damage, false));
    }
    Show(shown);
    PlaySound(SoundId::gameplay_powerup_dealdamage);
}

void SkillDestroyClosestLine::OnUse() {
    std::vector<Bricks> rows = GetEnemyHorizontalLines();
    if (rows.empty()) return ShowNothing();
    EffectDestroyClosestLine::DataModel shown;
    for (Brick* brick : rows.front()) shown.lineBricks.push_back(HitBrick(brick, brick->Life(), false));
    Show(shown);
    PlaySound(SoundId::gameplay_powerup_destroyclosestline);
}

bool SkillDoubleBalls::Usable() const {
    const ShootHandler& shooter = *CurrentPlayer()->shootHandler;
    // Refused as soon as the present count differs from the normal one, as it does with extra
    // balls loaded.
    return shooter.GetCurrentShootAmmo() == shooter.Ammos();
}

void SkillDoubleBalls::OnUse() {
    ShootHandler* shooter = CurrentPlayer()->shootHandler;
    shooter->SetExtraAmmo(shooter->Ammos(), 1);
    Show(EffectDoubleBalls::DataModel{CurrentPlayer()->mainBall->object->Position()});
    PlaySound(SoundId::gameplay_powerup_doubleballs);
}

void SkillCreateDefenseBricks::OnUse() {
    std::vector<GridCell*> edge = Grid()->GetHorizontalLine(Grid()->Height() - 1);
    // The list is cut at its end below, so its order decides which side gets the wall. A ball at x
    // 0 or less has it reversed.
    if (CurrentPlayer()->mainBall->object->Position().x <= 0) std::ranges::reverse(edge);
    // A negative value must become 0 before the cast, or it would turn into a huge size. The
    // minimum keeps resize from adding null cells: 9 bricks for 7 cells stay 7.
    edge.resize(std::min(edge.size(), size_t(std::max(0, Value1()))));
    for (GridCell* cell : edge) {
        // A bonus makes way for the wall; other contents of the cell are left alone.
        if (cell->Taken() && IsBonus(cell->ArenaObject()->objectType())) cell->Empty(true);
        Brick* brick =
            CreateBrick(ObjectType::DefenseBrick, defenseLife, defenseLife, cell, PlayerType::Bottom);
        if (brick) brick->SpawnAnimation();
    }
    PlaySound(SoundId::gameplay_powerup_createdefensebricks);
}

void SkillRevertMove::OnUse() {
    if (IMissionMoves* mission = MissionOf(_gameplayController, Id())) mission->LoadSnapshot();
    PlaySound(SoundId::gameplay_powerup_revertmove);
}

void SkillStepBack::OnUse() {
    IMissionMoves* mission = MissionOf(_gameplayController, Id());
    // The class's own SkillUsed is empty, so Use doesn't complete the skill. The qualified call
    // does it once the bricks have moved, or after 0 seconds without a mission.
    CallAfter(this, mission ? mission->SkillStepBack() : 0, [this] { Skill::SkillUsed(); });
    // Used is a reference, so this sets skipsNextWave of the wave state itself.
    Used = true;
}
