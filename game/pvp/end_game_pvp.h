#pragma once
#include "match/states/end_game.h"
#include "pvp/pvp_game_info.h"

// Decides after every turn whether the duel is won, lost or drawn.
class GameplayStateEndGamePVP : public GameplayStateEndGame {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnDestroy() override;

private:
    bool IsDraw() const;                     // sudden death has lasted long enough
    void EndGame(PlayerController* winner);  // none for a draw

    BOOST_DESCRIBE_CLASS(GameplayStateEndGamePVP, (GameplayStateEndGame), (), (), ())
};
