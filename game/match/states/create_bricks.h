#pragma once
#include <vector>
#include "match/gameplay_state.h"
#include "match/objects/arena_object_model.h"

// Puts the generated row on the board, in front of the current side's edge row.
class GameplayStateCreateBricks : public GameplayState {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override {}

private:
    int _initialBrickHealth = 0, _brickHealthIncrement = 0;  // more life with every wave

    std::vector<ArenaObjectModelPtr> GenerateRow(std::vector<ObjectType> kinds);

    BOOST_DESCRIBE_CLASS(GameplayStateCreateBricks, (GameplayState), (), (), ())
};
