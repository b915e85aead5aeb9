#include "social/challenge_starter.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/time/delayed_job.h"
#include "profile/user_profile.h"
#include "pvp/duel_entry.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_manager.h"
#include "social/friend_item.h"
#include "social/friends_client.h"
#include "social/popup_queue.h"
#include "ui/framework/ui_popup.h"

namespace {
// The app's states take one change at a time.
Routine AwaitState() {
    while (GameStateManager::IsChanging()) co_await NextFrame{};
}

// He may have spent his coins or his balls since he gave his word. Both are told then.
bool CheckEntry(const std::string& opponentId, const std::string& arenaId) {
    auto arena = Challenges::VisibleArena(arenaId);
    if (arena && CheckDuelEntry(*Ref(UserProfile::Current()), *arena)) return true;
    Ref(NetworkManager::FriendsClient())->CantPlayRightNow(opponentId);
    return false;
}
}  // namespace

void ChallengeStarter::Start() {
    GameplayController::onControllerCreated.Add(this, &ChallengeStarter::OnGameControllerCreated);
    GameplayControllerPVP::OnEndGameRequestCall.Add(
        this, [this](GameplayController* duel) { _unbookedDuel = duel; });
    GameplayController::onGameEnded.Add(this, [this](GameplayController*) { _unbookedDuel = nullptr; });
    NetworkGameController::onFriendMissed.Add(this, Challenges::TellHeCantPlay);
}

void ChallengeStarter::Begin(const std::string& roomName, UIFriendItem& opponent,
                             const std::string& arenaId) {
    opponent.SetCanChallenge(true);
    if (!CheckEntry(opponent.PlayFabId, arenaId)) return;
    _opponentId = opponent.PlayFabId;
    if (PopUpQueue* popups = PopUpQueue::Instance()) popups->GiveWayToDuel(_opponentId);
    StartMatchConfig config{roomName, arenaId};
    config.RemotePlayer.PlayfabId = _opponentId;
    config.RemotePlayer.Name = opponent.FirstName();
    config.RemotePlayer.Trophies = opponent.RankingPoints();
    StartRoutine(Enter(std::move(config)));
}

Routine ChallengeStarter::Enter(StartMatchConfig config) {
    co_await AwaitState();
    while (GameStateManager::CurrentType() != GameStateType::MainMenu) {
        co_await LeaveMatch();
        co_await NextFrame{};
        co_await AwaitState();
    }
    // Again, for the fee of the duel that he has left may have been booked meanwhile.
    if (!CheckEntry(_opponentId, config.ArenaId)) {
        _opponentId.clear();
        if (PopUpQueue* popups = PopUpQueue::Instance()) popups->ShowNext();
        co_return;
    }
    LogInfo("ProcessChallengeAccept");
    UIPopupGroup::CloseAll();
    NetworkManager::Instance()->ArenaSet()->SelectArena(config.ArenaId);
    NetworkGameController::IsChallengeMatch = true;
    _startMatchConfig = std::move(config);
    GameStateManager::GoToState(GameStateType::GamePVP);
    co_await AwaitState();
    _startMatchConfig.reset();
    _opponentId.clear();
}

void ChallengeStarter::OnRefused(const std::string& playerId) { StartRoutine(EndWait(playerId)); }

Routine ChallengeStarter::EndWait(std::string playerId) {
    while (Opponent() == playerId) co_await NextFrame{};  // he is still on the way to the room
    auto* duel = dynamic_cast<GameplayControllerPVP*>(_match.Get());
    if (!duel || !duel->Network()->StopWaitingFor(playerId)) Challenges::TellHeCantPlay(playerId);
}

// Without a match the game is still starting, and comes to the menu by itself.
Routine ChallengeStarter::LeaveMatch() {
    auto* duel = dynamic_cast<GameplayControllerPVP*>(_match.Get());
    if (duel && NetworkGameController::IsOnline()) duel->Surrender();
    while (_unbookedDuel) co_await NextFrame{};
    if (!_match || GameStateManager::IsChanging()) co_return;
    if (_match->IsMission()) DelayedJob::AbortAll();
    _match->QuitToMainMenu();
}

void ChallengeStarter::OnGameControllerCreated(GameplayController* controller) {
    _match = controller;
    auto* duel = dynamic_cast<GameplayControllerPVP*>(controller);
    if (duel && _startMatchConfig) duel->Network()->StartMatchConfig = std::exchange(_startMatchConfig, {});
}

REGISTER(ChallengeStarter);
