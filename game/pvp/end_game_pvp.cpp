/*
 * Judges the duel whenever this state is entered: a fallen player or an exhausted sudden death
 * ends it, otherwise the next state follows. Online the verdict is handed to the OnlineDuel as a
 * claim, while offline it goes straight to the controller's EndWith. Console commands registered
 * here can end a duel by hand.
 */
#include "pvp/end_game_pvp.h"
#include "base/register.h"
#include "core/debug_console.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/online_duel.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
constexpr std::pair<const char*, MatchResult> resultCommands[] = {
    {"win", MatchResult::Win}, {"lose", MatchResult::Lose}, {"draw", MatchResult::Draw}};
}

void GameplayStateEndGamePVP::OnInitialize() {
    Ref duel = static_cast<GameplayControllerPVP*>(_controller.Get());
    for (auto [name, result] : resultCommands)
        DebugConsole::RegisterCommand(name, [duel, result](const DebugConsole::Arguments&) {
            // Before the duel has begun, or after its end, this changes nothing, though the
            // command still returns true.
            duel->DisconnectAndEndGame(result, PlayerQuitReason::Disconnected);
            return true;
        });
    DebugConsole::RegisterCommand("endGame", [duel](const DebugConsole::Arguments&) {
        duel->EndWith(MatchResult::Lose);
        if (duel->Online()) duel->Online()->Client().Surrender(true);
        return true;
    });
}

void GameplayStateEndGamePVP::OnDestroy() {
    for (auto [name, result] : resultCommands) DebugConsole::UnRegisterCommand(name);
}

void GameplayStateEndGamePVP::OnEnter() {
    PlayerController* current = CurrentPlayer();
    // If both fall at once, the current side has won.
    if (PlayerLost(*current->Enemy))
        EndGame(current);
    else if (PlayerLost(*current))
        EndGame(current->Enemy);
    else if (PlayersDraw())
        EndGame(nullptr);
    else
        _controller->NextState();
}

void GameplayStateEndGamePVP::EndGame(PlayerController* winner) {
    auto& duel = static_cast<GameplayControllerPVP&>(*_controller);
    if (duel.Online()) return duel.Online()->Claim(winner ? winner->Type : PlayerType::None);
    // A tutorial that runs out of turns counts as won.
    if (!winner) return duel.EndWith(GameplayController::Tutorial() ? MatchResult::Win : MatchResult::Draw);
    // Both flags are set before EndWith, because the controller's OnGameEnded reads IsWinner.
    winner->Enemy->Info->SetIsWinner(false);
    winner->Info->SetIsWinner(true);
    duel.EndWith(winner == duel.LocalPlayerController() ? MatchResult::Win : MatchResult::Lose);
}

bool GameplayStateEndGamePVP::PlayerLost(const PlayerController& player) const {
    return player.Health() <= 0;
}

bool GameplayStateEndGamePVP::PlayersDraw() const {
    if (PlayerLost(*CurrentPlayer()->Enemy) || PlayerLost(*CurrentPlayer())) return false;
    ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
    // With 10 basic turns and 5 of sudden death, turn 14 gives 4 and goes on, and turn 15 gives 5
    // and is a draw.
    return _controller->CurrentTurn() - arena->BaseGameplayMaxTurns() >= arena->SuddenDeathMaxTurns();
}

REGISTER(GameplayStateEndGamePVP);
