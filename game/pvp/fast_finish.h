#pragma once
#include "engine/objects/behaviour.h"

class GameplayController;
class PlayerController;

// Once a player is seen without health, nothing in the turn can change the result: what is still to move and
// to shoot in it does so at a run.
class FastFinish : public Behaviour {
public:
    void Awake() override;

private:
    void OnHealthChanged(PlayerController* player, int before, int now);
    Routine Hurry(GameplayController* duel);

    BOOST_DESCRIBE_CLASS(FastFinish, (Behaviour), (), (), ())
};
