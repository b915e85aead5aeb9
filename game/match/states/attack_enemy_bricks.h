#pragma once
#include "engine/motion/tween.h"
#include "match/gameplay_state.h"

class Brick;

// Every brick of the current side strikes what stands right in front of it.
class GameplayStateAttackEnemyBricks : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override;

private:
    struct Strike {
        Ref<Brick> attacker, defender;
        Vector3 start;  // of the attacker
        Tween lunge;
        bool isShown = false;
    };
    std::vector<Strike> _strikes;
    float _attacksDelay = 0;  // seconds until the last strike is over

    void Attack(Brick* attacker, Brick* defender);
    static void Show(Strike& strike);

    BOOST_DESCRIBE_CLASS(GameplayStateAttackEnemyBricks, (GameplayState), (), (), ())
};
