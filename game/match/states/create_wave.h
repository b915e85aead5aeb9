#pragma once
#include "match/gameplay_state.h"

// Puts the next wave of a mission's level on the board.
class GameplayStateCreateWave : public GameplayState {
public:
    static inline bool skipsNextWave = false;  // it is lost, not postponed; an empty one does not count

    void OnEnter() override;
    void OnExit() override {}
    // Spare from here on: no caller in the game yet.
    static void PrepareForHeatmap();  // for a picture of the whole level

    BOOST_DESCRIBE_CLASS(GameplayStateCreateWave, (GameplayState), (), (), ())
};
