/*
 * Destroys the brick when OnBlocksStartMoving is raised; BeforeDestroy unsubscribes it, so a
 * pooled brick no longer listens.
 */
#include "match/objects/defense_brick.h"
#include "base/register.h"
#include "match/states/move_objects_pve.h"

void DefenseBrick::OnCreated() {
    SpecialBrick::OnCreated();
    GameplayStateMoveObjectsPVE::OnBlocksStartMoving.Add(this, &DefenseBrick::DestroySelf);
}

void DefenseBrick::BeforeDestroy() {
    GameplayStateMoveObjectsPVE::OnBlocksStartMoving.Remove(this, &DefenseBrick::DestroySelf);
}

REGISTER(DefenseBrick);
