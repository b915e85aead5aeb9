#pragma once
#include "match/gameplay_state.h"

class OnlineDuel;

// After each turn the one who has played it publishes the board, and the other waits for that.
class GameplayStateSync : public GameplayState {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override {}

protected:
    Ref<OnlineDuel> _online;

private:
    Routine WaitForSync();

    BOOST_DESCRIBE_CLASS(GameplayStateSync, (GameplayState), (), (), ())
};
