#include "pvp/end_game_pvp.h"
#include "base/register.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/online_duel.h"

void GameplayStateEndGamePVP::OnEnter() {
    PlayerController* current = CurrentPlayer();
    // If both fall at once, the current side has won.
    if (current->Enemy->Health() <= 0)
        EndGame(current);
    else if (current->Health() <= 0)
        EndGame(current->Enemy);
    else if (IsDraw())
        EndGame(nullptr);
    else
        _controller->NextState();
}

void GameplayStateEndGamePVP::EndGame(PlayerController* winner) {
    auto& duel = static_cast<GameplayControllerPVP&>(*_controller);
    if (duel.Online()) return duel.Online()->Claim(winner ? winner->Type : PlayerType::None);
    if (!winner) return duel.EndWith(GameplayController::Tutorial() ? MatchResult::Win : MatchResult::Draw);
    winner->Enemy->Info->SetIsWinner(false);
    winner->Info->SetIsWinner(true);
    duel.EndWith(winner == duel.LocalPlayerController() ? MatchResult::Win : MatchResult::Lose);
}

bool GameplayStateEndGamePVP::IsDraw() const {
    ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
    return _controller->CurrentTurn() - arena->BaseGameplayMaxTurns() >= arena->SuddenDeathMaxTurns();
}

REGISTER(GameplayStateEndGamePVP);
