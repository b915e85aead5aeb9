#pragma once
#include "match/gameplay_state.h"
#include "match/player_type.h"

// Asks after a turn whether the match is over.
class GameplayStateEndGame : public GameplayState {
public:
    void OnEnter() override {}
    void OnExit() override {}

    bool EnemyBlocksReachedPlayer(PlayerType player) const;

    BOOST_DESCRIBE_CLASS(GameplayStateEndGame, (GameplayState), (), (), ())
};
