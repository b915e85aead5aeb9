#pragma once
#include "match/states/move_objects.h"

// The current side's row advances. A brick that reaches the enemy's edge strikes him with all its life.
class GameplayStateMoveObjectsPVP : public GameplayStateMoveObjects {
public:
    void OnEnter() override;

protected:
    bool NextToEnemy(GridCell* cell, PlayerType attacker) override;
    void OnBrickReachedEnemy(Brick* brick, PlayerController* enemy) override;

    BOOST_DESCRIBE_CLASS(GameplayStateMoveObjectsPVP, (GameplayStateMoveObjects), (), (), ())
};
