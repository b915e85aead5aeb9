#include "social/challenge_starter.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/time/delayed_job.h"
#include "engine/scenes/scene.h"
#include "profile/user_profile.h"
#include "pvp/duel_books.h"
#include "pvp/duel_entry.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_manager.h"
#include "social/engagement.h"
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
    GameplayController::onControllerCreated.Add(this, [this](GameplayController* match) {
        auto* duel = dynamic_cast<GameplayControllerPVP*>(match);
        if (duel && _startMatchConfig)
            duel->Network()->StartMatchConfig = std::exchange(_startMatchConfig, std::nullopt);
    });
    NetworkGameController::onFriendMissed.Add(this, Challenges::TellHeCantPlay);
    Engagement::onNoAnswer.Add(this, &ChallengeStarter::OnRefused);
}

void ChallengeStarter::Begin(const std::string& roomName, UIFriendItem& opponent,
                             const std::string& arenaId) {
    opponent.SetCanChallenge(true);
    if (!CheckEntry(opponent.PlayFabId, arenaId)) return;
    Engagement::Instance()->GoToRoomOf(opponent.PlayFabId);
    if (PopUpQueue* popups = PopUpQueue::Instance()) popups->GiveWayToDuel(opponent.PlayFabId);
    StartRoutine(Enter({roomName, opponent, arenaId}));
}

Routine ChallengeStarter::Enter(StartMatchConfig config) {
    co_await AwaitState();
    while (GameStateManager::CurrentType() != GameStateType::MainMenu) {
        co_await LeaveMatch();
        co_await NextFrame{};
        co_await AwaitState();
    }
    // Again, for the fee of the duel that he has left may have been booked meanwhile.
    if (!CheckEntry(config.RemotePlayer.PlayfabId, config.ArenaId)) {
        Engagement::Instance()->StayHere();
        if (PopUpQueue* popups = PopUpQueue::Instance()) popups->ShowNext();
        co_return;
    }
    LogInfo("ProcessChallengeAccept");
    UIPopupGroup::CloseAll();
    NetworkManager::Instance()->ArenaSet()->SelectArena(config.ArenaId);
    _startMatchConfig = std::move(config);
    GameStateManager::GoToState(GameStateType::GamePVP);
    co_await AwaitState();
    _startMatchConfig.reset();
}

// At once, unless the player goes to his room: a later word of his takes the place of a notice that stands.
void ChallengeStarter::OnRefused(const std::string& playerId) {
    if (!Engagement::IsWith(playerId)) return Challenges::TellHeCantPlay(playerId);
    StartRoutine(EndWait(playerId));
}

Routine ChallengeStarter::EndWait(std::string playerId) {
    while (Engagement::IsFetched()) co_await NextFrame{};  // the player is still on the way to the room
    co_await AwaitState();
    auto* duel = Scenes::FindFirst<GameplayControllerPVP>();
    if (!duel || !duel->Network()->StopWaitingFor(playerId)) Challenges::TellHeCantPlay(playerId);
}

// Without a match the game is still starting, and comes to the menu by itself.
Routine ChallengeStarter::LeaveMatch() {
    Ref match = Scenes::FindFirst<GameplayController>();
    auto* duel = dynamic_cast<GameplayControllerPVP*>(match.Get());
    if (duel && NetworkGameController::IsOnline()) duel->Surrender();
    auto isUnbooked = [match] {
        auto* books = match ? match->Get<DuelBooks>() : nullptr;
        return books && match->HasEnded() && books->AreOpen();
    };
    while (isUnbooked()) co_await NextFrame{};
    if (!match || GameStateManager::IsChanging()) co_return;
    if (match->IsMission()) DelayedJob::AbortAll();
    match->QuitToMainMenu();
}

REGISTER(ChallengeStarter);
