#pragma once
#include "match/states/end_game.h"
#include "pvp/pvp_game_info.h"

// Decides after every turn whether the duel is won, lost or drawn.
class GameplayStateEndGamePVP : public GameplayStateEndGame {
public:
    void OnInitialize() override;
    void OnEnter() override;
    void OnDestroy() override;
    bool PlayerLost(const PlayerController& player) const;
    bool PlayersDraw() const;  // both still stand, and sudden death has lasted long enough

private:
    void EndGame(PlayerController* winner);  // none for a draw

    BOOST_DESCRIBE_CLASS(GameplayStateEndGamePVP, (GameplayStateEndGame), (), (), ())
};
