/*
 * Advances the bricks of the side whose turn it is in a duel, and turns each one that arrives into
 * damage.
 */
#include "pvp/move_objects_pvp.h"
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"

void GameplayStateMoveObjectsPVP::OnEnter() {
    MoveBlocks(CurrentPlayer()->Type, true);
    NextStateAfter(_turnDelay + 0.1f);
}

bool GameplayStateMoveObjectsPVP::NextToEnemy(GridCell* cell, PlayerType attacker) {
    return cell->ContainsBrick() && cell->Y() == Grid()->GetMaxLineIndex(Opponent(attacker));
}

void GameplayStateMoveObjectsPVP::OnBrickReachedEnemy(Brick* brick, PlayerController* enemy) {
    // The brick's life is the damage, so it has to be read and dealt before the brick destroys
    // itself.
    Brick::onAnyArrived(brick, enemy->DealDamage(brick->Life(), DamageSourceType::Brick, true));
    brick->DestroySelf();
}

REGISTER(GameplayStateMoveObjectsPVP);
