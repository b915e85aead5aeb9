#pragma once
#include "config/arena_set.h"
#include "match/gameplay_state.h"
#include "match/player_type.h"

// After the usual number of turns a duel is pressed to its end: every turn costs health, and bricks become
// tanks.
class GameplayStateSuddenDeath : public GameplayState {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override {}

private:
    ArenaPointer _arena;

    void DropHealth();
    void ReplaceAllBricks(PlayerType owner);

    BOOST_DESCRIBE_CLASS(GameplayStateSuddenDeath, (GameplayState), (), (), ())
};
