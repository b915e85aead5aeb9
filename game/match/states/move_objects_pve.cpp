/*
 * Advances the Top side's objects on entry and waits only until the last has set out, not until it
 * has arrived, before the next state.
 */
#include "match/states/move_objects_pve.h"
#include "base/register.h"

void GameplayStateMoveObjectsPVE::OnEnter() {
    MoveBlocks(PlayerType::Top, true);
    NextStateAfter(_turnDelay);
}

// The event of the direction comes before any cell changes, even when there is nothing to move.
void GameplayStateMoveObjectsPVE::MoveBlocks(PlayerType objectsOwner, bool forward) {
    (forward ? OnBlocksStartMoving : OnBlocksStartMovingBackward)();
    GameplayStateMoveObjects::MoveBlocks(objectsOwner, forward);
}

float GameplayStateMoveObjectsPVE::SkillStepBack() {
    MoveBlocks(PlayerType::Top, false);
    return _turnDelay;
}

REGISTER(GameplayStateMoveObjectsPVE);
