#pragma once
#include <vector>
#include "match/gameplay_state.h"
#include "match/player_type.h"

struct PVPFormation;

// Lays out the bricks that both sides begin a duel with.
class GameplayStateCreateFormation : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override {}

private:
    const PVPFormation* DrawFormation();
    Routine LayOutBoth(std::vector<int> bottom, std::vector<int> top);
    Routine LayOut(std::vector<int> formation, PlayerType side);

    BOOST_DESCRIBE_CLASS(GameplayStateCreateFormation, (GameplayState), (), (), ())
};
