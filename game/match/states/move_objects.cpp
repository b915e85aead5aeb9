/*
 * Shifts one side's objects by a row on the grid at once, then lets their pictures follow one by
 * one. Each object that moves adds to _turnDelay, so the same number is the start time of its
 * animation, the base for its arrival call and, after the loop, the time a derived state can wait
 * for. What a strike is and does is left to two virtual hooks, which do nothing here.
 */
#include "match/states/move_objects.h"
#include <algorithm>
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"

namespace {
bool EndsAtLastRow(ObjectType kind) {
    switch (kind) {
        case ObjectType::Skull:
        case ObjectType::PlusBonus:
        case ObjectType::Minus:
        case ObjectType::Shield:
        case ObjectType::VerticalBonus:
        case ObjectType::HorizontalBonus: return true;
        default: return false;
    }
}
}  // namespace

void GameplayStateMoveObjects::MoveBlocks(PlayerType objectsOwner, bool forward) {
    _turnDelay = 0;
    std::vector<ArenaObject*> objects = Grid()->GetObjects(objectsOwner);
    if (objects.empty()) return;

    // For Bottom moving forward the comparison is true == true, so the step is -1; Top moving
    // forward gets 1, and going back turns both around.
    int step = (objectsOwner == PlayerType::Bottom) == forward ? -1 : 1;
    // Those ahead make room for those behind them.
    if (step > 0) std::reverse(objects.begin(), objects.end());

    PlayerType attacker = CurrentPlayer()->Type;
    Ref<PlayerController> enemy = CurrentPlayer()->Enemy;
    for (ArenaObject* object : objects) {
        if (!object->CanMove()) continue;
        GridCell* cell = object->Cell();
        GridCell* target = Grid()->GetCell(cell->X(), cell->Y() + step);
        // Beyond the edge there is no cell: going forward empties the object's own cell, going
        // back leaves it where it stands.
        if (!target) {
            if (forward) cell->Empty(true);
            continue;
        }
        if (target->Taken() && target->ArenaObject()->objectType() != ObjectType::DefenseBrick) continue;
        cell->Swap(target);

        for (GridCell* changed : {target, cell})  // a defense brick comes back the other way
            if (changed->Taken())
                changed->ArenaObject()->AnimateMovement(Grid()->GetWorldPosition(changed),
                                                        _movementAnimationTime, {}, _turnDelay);
        // The cast gives null for an object that is no Brick, so an override must expect that.
        if (NextToEnemy(target, attacker))
            OnArrival(object, [=, this] { OnBrickReachedEnemy(dynamic_cast<Brick*>(object), enemy); });
        else if (target->Y() == Grid()->Height() - 1 && EndsAtLastRow(object->objectType()))
            OnArrival(object, [object] { object->DestroySelf(); });
        _turnDelay += _delayPerObject;
    }
    PlaySound(SoundId::gameplay_blocks_advance);
}

// Of the object that sets out now, unless something takes it off the board on its way.
void GameplayStateMoveObjects::OnArrival(ArenaObject* object, std::function<void()> call) {
    // With the default times the third object to move sets out at 0.07 s and arrives at 0.27 s.
    Delay(_turnDelay + _movementAnimationTime, [object = HeldObject(object), call] {
        if (object.Get()) call();
    });
}

REGISTER(GameplayStateMoveObjects);
