/*
 * Moves the turn through the controller's list of players, and in a second state gives whoever is
 * current one energy.
 */
#include "match/states/change_player.h"
#include <algorithm>
#include "base/register.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/tutorial_events.h"

void GameplayStateChangePlayer::OnEnter() {
    const std::vector<Ref<PlayerController>>& players = _controller->Players();
    auto current = std::find(players.begin(), players.end(), CurrentPlayer());
    // The end test comes first, as current + 1 is invalid there. A player not in the list leads to
    // the first.
    bool wraps = current == players.end() || current + 1 == players.end();
    _controller->SetCurrentPlayer(wraps ? players.front() : *(current + 1));
    if (!TutorialEvents::TutorialPhaseEnded) OnPlayerChanged(_controller);
    NextStateAfter(0.1f);
}

void GameplayStateRegainEnergy::OnEnter() {
    CurrentPlayer()->AddEnergy(1);
    _controller->NextState();
}

REGISTER(GameplayStateChangePlayer);
REGISTER(GameplayStateRegainEnergy);
