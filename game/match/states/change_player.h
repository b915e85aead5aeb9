#pragma once
#include "base/event.h"
#include "match/gameplay_state.h"

// Gives the turn to the next side.
class GameplayStateChangePlayer : public GameplayState {
public:
    static inline Event<GameplayController*> OnPlayerChanged;

    void OnEnter() override;
    void OnExit() override {}

    BOOST_DESCRIBE_CLASS(GameplayStateChangePlayer, (GameplayState), (), (), ())
};

// A little energy for the current side.
class GameplayStateRegainEnergy : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override {}

    BOOST_DESCRIBE_CLASS(GameplayStateRegainEnergy, (GameplayState), (), (), ())
};
