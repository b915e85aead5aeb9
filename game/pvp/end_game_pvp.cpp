#include "pvp/end_game_pvp.h"
#include <boost/describe/enum_to_string.hpp>
#include "base/register.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "pvp/gameplay_controller_pvp.h"

void GameplayStateEndGamePVP::OnEnter() {
    PlayerController* current = CurrentPlayer();
    // If both fall at once, the current side has won.
    if (current->Enemy->Health() <= 0)
        EndGame(current->Enemy);
    else if (current->Health() <= 0)
        EndGame(current);
    else if (IsDraw())
        EndGame(GameplayController::Tutorial() ? MatchResult::Win : MatchResult::Draw);
    else
        _controller->NextState();
}

void GameplayStateEndGamePVP::EndGame(PlayerController* loser) {
    loser->Info->SetIsWinner(false);
    loser->Enemy->Info->SetIsWinner(true);
    EndGame(loser == _controller->LocalPlayerController() ? MatchResult::Lose : MatchResult::Win);
}

bool GameplayStateEndGamePVP::IsDraw() const {
    ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
    return _controller->CurrentTurn() - arena->BaseGameplayMaxTurns() >= arena->SuddenDeathMaxTurns();
}

void GameplayStateEndGamePVP::EndGame(MatchResult result) {
    LogInfo("END GAME! Result: ", boost::describe::enum_to_string(result, ""));
    static_cast<GameplayControllerPVP*>(_controller.Get())->PvpGameInfo()->LocalPlayerMatchResult = result;
    _controller->EndGame();
}

REGISTER(GameplayStateEndGamePVP);
