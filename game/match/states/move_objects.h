#pragma once
#include "match/gameplay_state.h"
#include "match/player_type.h"

class ArenaObject;
class Brick;
class GridCell;

// Moves a side's objects one row on. The board changes at once, the pictures follow one after the other.
class GameplayStateMoveObjects : public GameplayState {
public:
    void OnEnter() override {}
    void OnExit() override {}

    virtual void MoveBlocks(PlayerType objectsOwner, bool forward);

protected:
    // Does the object that now stands in this cell strike the attacker's enemy?
    virtual bool NextToEnemy(GridCell*, PlayerType /*attacker*/) { return false; }
    virtual void OnBrickReachedEnemy(Brick*, PlayerController* /*enemy*/) {}

    float _movementAnimationTime = 0.2f;  // seconds
    float _turnDelay = 0;                 // seconds until the last object has set out

private:
    float _delayPerObject = 0.035f;  // seconds

    void OnArrival(ArenaObject* object, std::function<void()> call);

    BOOST_DESCRIBE_CLASS(GameplayStateMoveObjects, (GameplayState), (), (_movementAnimationTime),
                         (_delayPerObject))
};
