#include "match/states/attack_enemy_bricks.h"
#include <algorithm>
#include "base/random.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"

namespace {
constexpr float minDelay = 0.25f, maxDelay = 0.5f;  // seconds before a strike
constexpr float strikeTime = 0.15f;                 // seconds, one way
constexpr float strikeWay = 0.2f;                   // board units
constexpr float timePerAttack = 1;                  // seconds
constexpr float lineTime = 4;                       // seconds

void ExplainFirstFight() {
    if (GameplayController::Tutorial() && !std::exchange(TutorialController::FirstTimeBricksCollision, true))
        TutorialEvents::Say(false, "TUTORIAL_BUBBLE_BRICKSCRASH", lineTime);
}
}  // namespace

void GameplayStateAttackEnemyBricks::OnEnter() {
    _attacksDelay = 0;
    PlayerType side = CurrentPlayer()->Type;
    int ahead = side == PlayerType::Bottom ? -1 : 1;
    for (Brick* attacker : Grid()->GetObjectsOfType<Brick>(side)) {
        if (!attacker->CanAttack()) continue;
        GridCell* target = Grid()->GetCell(attacker->Cell()->X(), attacker->Cell()->Y() + ahead);
        if (!target || !target->Taken()) continue;
        ArenaObject* met = target->ArenaObject();
        if (!IsBrick(met->objectType()))
            met->DestroySelf();
        else if (met->Owner() != side)
            Attack(attacker, static_cast<Brick*>(met));
    }
    NextStateAfter(_attacksDelay);
}

// Each loses the other one's life. That is settled at once, and shown when they meet: the delays are only for
// the eye, and must not decide what an explosion among them heals or breaks.
void GameplayStateAttackEnemyBricks::Attack(Brick* attacker, Brick* defender) {
    ExplainFirstFight();
    int attackerLife = attacker->Life();
    attacker->TakeDamage(defender->Life(), nullptr, false);
    defender->TakeDamage(attackerLife, nullptr, false);

    float delay = SharedRandom::Range(minDelay, maxDelay);
    _attacksDelay = std::max(_attacksDelay, delay + timePerAttack);
    Vector3 start = attacker->object->LocalPosition();
    Vector3 way = (defender->object->LocalPosition() - start) * (strikeWay / GridController::CellSize);
    Tween lunge = MoveLocalTo(attacker->object, start + way, strikeTime).After(delay);
    Delay(delay + strikeTime, [this, index = _strikes.size()] { Show(_strikes[index]); });
    _strikes.push_back({attacker, defender, start, lunge});
}

void GameplayStateAttackEnemyBricks::Show(Strike& strike) {
    if (std::exchange(strike.isShown, true)) return;
    strike.lunge.Cancel();
    for (Brick* brick : {strike.attacker.Get(), strike.defender.Get()}) {
        if (brick->IsDestroyed()) continue;  // by an explosion
        brick->UpdateVisuals(nullptr, false);
        if (brick->Life() > 0) brick->AnimateDamageColorEffect();
    }
    if (!strike.attacker->IsDestroyed()) MoveLocalTo(strike.attacker->object, strike.start, strikeTime);
}

// Left early, it must not leave dead bricks in their cells.
void GameplayStateAttackEnemyBricks::OnExit() {
    for (Strike& strike : std::exchange(_strikes, {})) Show(strike);
}

REGISTER(GameplayStateAttackEnemyBricks);
