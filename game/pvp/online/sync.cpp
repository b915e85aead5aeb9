/*
 * Passes the board from the device of the current player to the other one. Where that player is
 * local, the board is published and the match goes on at once. Elsewhere a routine polls in each
 * frame and corrects the own board before it goes on.
 */
#include "pvp/online/sync.h"
#include "base/register.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/online_duel.h"

void GameplayStateSync::OnInitialize() {
    _online = static_cast<GameplayControllerPVP&>(*_controller).Online();
}

void GameplayStateSync::OnEnter() {
    if (!CurrentPlayer()->IsLocal()) {
        StartRoutine(WaitForSync());
        return;
    }
    if (!_online->IsInterrupted()) {
        LogInfo("SendSync");
        _online->Sync().SaveBoardToProperties();
    }
    _controller->NextState();
}

Routine GameplayStateSync::WaitForSync() {
    LogInfo("WaitForSync");
    _online->BeginWait();
    // An interruption ends the wait too, since no board need come after it.
    while (!_online->IsInterrupted() && !_online->Sync().SyncRecieved()) {
        _online->WaitForOpponent();
        co_await NextFrame{};
    }
    if (_online->IsInterrupted())
        LogInfo("Skip wait for sync");
    else
        _online->Sync().CorrectBoard();
    _controller->NextState();
}

REGISTER(GameplayStateSync);
