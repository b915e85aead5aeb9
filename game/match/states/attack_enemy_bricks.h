#pragma once
#include "match/gameplay_state.h"

class Brick;

// Every brick of the current side strikes what stands right in front of it.
class GameplayStateAttackEnemyBricks : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override {}

private:
    float _attacksDelay = 0;  // seconds until the last strike is over

    void Attack(Brick* attacker, Brick* defender);

    BOOST_DESCRIBE_CLASS(GameplayStateAttackEnemyBricks, (GameplayState), (), (), ())
};
