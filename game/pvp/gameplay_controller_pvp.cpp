/*
 * Leads a duel from the found opponent to its reported result and on to a rematch. A completed
 * search passes through a delay and the fee in DuelBooks to OnPlayersReadyForGame, where the match
 * itself begins; at the end OnGameEnded reports the result before the base class finishes. Against
 * a person an OnlineDuel is attached, and its presence changes the states, the seed, the starting
 * side and the way a rematch is agreed. A start can be cancelled until the game has started, and
 * _isLeaving then stops answers that come late.
 */
#include "pvp/gameplay_controller_pvp.h"
#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include <limits>
#include "base/codec/digest.h"
#include "base/random.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/extensions/utils.h"
#include "core/game_state_manager.h"
#include "core/time/delayed_job.h"
#include "engine/app/time.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "match/show/camera_controller.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"
#include "pvp/duel_books.h"
#include "pvp/lineup.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/game_chat.h"
#include "pvp/online/online_duel.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
constexpr float victoryLineTime = 3;  // seconds

// Also when the backend has refused its end: nobody plays it twice.
void EndTutorialMatch(const PlayerController& teacher) {
    if (UserProfile* profile = UserProfile::Current()) profile->Settings->SetPVPTutorialEnded(1);
    TutorialController::CompleteTutorialStep(TutorialStep::match_end);
    // A drawn tutorial is booked as a win too, but the victory line is said only if the teacher
    // has really fallen.
    if (teacher.Health() <= 0) TutorialEvents::Say(true, "TUTORIAL_BUBBLE_VICTORY", victoryLineTime);
}
}  // namespace

void GameplayControllerPVP::Start() {
    GameplayController::Start();
    _lastPVPGameInfo.reset();
    NetworkGameController::onSearchForGameCompleted.Add(this,
                                                        &GameplayControllerPVP::OnSearchForGameCompleted);
    onSurrender.Add(this, &GameplayControllerPVP::Surrender);
    if (GameStateManager* states = GameStateManager::Instance())
        states->onStateChange.Add(this, [this](GameStateType from, GameStateType to) {
            // Leaving for another state gives up a start that is still pending; a match under way
            // isn't touched.
            if (to != from) CancelStart();
        });
    // Connecting comes last, so that the handlers above are in place before a search can complete.
    _networkGameController->Connect();
}

void GameplayControllerPVP::OnSearchForGameCompleted(std::shared_ptr<PVPGameInfo> info) {
    _pvpGameInfo = info;
    if (!info->BotGame) {
        _online = GetOrAdd<OnlineDuel>();
        _online->Attach(this, _networkGameController->Client());
        _statesContainer = _onlineStatesContainer;
    }
    if (UserProfile::Current())
        StartRoutine(StartAfterDelay());
    else
        StartGame(true);  // the scene by itself: nobody was searched for
}

Routine GameplayControllerPVP::StartAfterDelay() {
    co_await Seconds{delayBeforeStart};
    if (IsRematch())
        Restart();
    else
        StartGame(true);
}

// The match doesn't start here, and the argument is ignored. This override first asks for the fee;
// the base StartGame runs from OnPlayersReadyForGame, once the duel may begin.
void GameplayControllerPVP::StartGame(bool) {
    GetOrAdd<GameChat>()->Initialize(_networkGameController->Client().get());
    StartRoutine(SendStartGameRequest());
}

Routine GameplayControllerPVP::SendStartGameRequest() {
    while (_online && !_online->MayPay()) co_await NextFrame{};  // no fee for a room that may be lost
    _isPaying = true;
    GetOrAdd<DuelBooks>()->ReportStart(_pvpGameInfo, [this](bool mayBegin) {
        _isPaying = false;
        // CancelStart stops the routines but not this callback, so the answer may come after the
        // player has left. Without this check the duel would go on to begin.
        if (_isLeaving) return;
        if (!mayBegin) return QuitToMainMenu();
        if (!_online) return OnPlayersReadyForGame();
        // The fee is booked by now; the match still waits until the online duel reports ready.
        _online->AwaitReady([this] { OnPlayersReadyForGame(); });
    });
}

void GameplayControllerPVP::QuitToMainMenu() {
    CancelStart();
    GameplayController::QuitToMainMenu();
}

// The scene lives on while the screen fades, or shows the results.
void GameplayControllerPVP::CancelStart() {
    if (_gameStarted) return;
    _isLeaving = true;
    // Ends the waits in StartAfterDelay and SendStartGameRequest, so a fee not yet asked for isn't
    // asked for after leaving.
    StopRoutines();
    if (_online) _online->SetEnabled(false);
    _networkGameController->Disconnect();
}

void GameplayControllerPVP::OnPlayersReadyForGame() {
    _lastPVPGameInfo = _pvpGameInfo;
    // The info may be the one of the last duel. An IsUndecided left standing would make
    // OnGameEnded quit to the menu when no answer comes, instead of finishing normally.
    _pvpGameInfo->PlayerQuit = _pvpGameInfo->IsUndecided = false;  // of the duel before
    // Offline nobody can be absent, so both count as there.
    GetOrAdd<DuelBooks>()->OnBegun(!_online || !_online->IsInterrupted());
    GameplayController::StartGame(true);
    Brick::onAnyDamaged.Add(this, &GameplayControllerPVP::OnBrickDamaged);
}

void GameplayControllerPVP::Initialize() {
    _topPlayer = CreatePlayer(PlayerType::Top);
    _bottomPlayer = CreatePlayer(PlayerType::Bottom);
    // What a set-up does to bricks charges nobody's skill.
    DelayedJob::AddJob(1, [top = _topPlayer, bottom = _bottomPlayer] {
        if (top) top->SetDamageDone(0);
        if (bottom) bottom->SetDamageDone(0);
    });
    // Online the start alternates without a message: bottom begins the first duel (count 0), top
    // the first rematch (1), bottom the second (2). Offline it is a coin toss, except that bottom
    // begins the tutorial.
    const bool bottomStarts = _online ? _rematchesCount % 2 == 0 : Tutorial() || SharedRandom::Value() < 0.5f;
    _startingPlayer = bottomStarts ? _bottomPlayer : _topPlayer;
    _topPlayer->Enemy = _bottomPlayer;
    _bottomPlayer->Enemy = _topPlayer;
    _currentPlayer = _startingPlayer;
    // OnBallSelected ignores the player while this is set, so it must be cleared for the next
    // rematch.
    _agreedToRematch = false;
    if (_online)
        _online->Sync().Reset();
    else
        ConfigureOfflineGame();
    // Seating follows ConfigureOfflineGame, because a lineup may change the very props that are
    // handed to the players here.
    SeatPlayers();
}

void GameplayControllerPVP::ConfigureOfflineGame() {
    if (Tutorial()) _statesContainer = _tutorialStatesContainer;
    if (Lineup::local) Lineup::local->ApplyTo(_pvpGameInfo->LocalPlayer, *_initData);
    if (Lineup::opponent) Lineup::opponent->ApplyTo(_pvpGameInfo->RemotePlayer, *_initData);
}

// The player of this device sits at the bottom, or sees the board turned over.
void GameplayControllerPVP::SeatPlayers() {
    _localPlayerController = MatchMode::isRotated ? _topPlayer : _bottomPlayer;
    _remotePlayerController = _localPlayerController->Enemy;
    _localPlayerController->SetIsLocal(true);
    _localPlayerController->SetPlayerProps(_pvpGameInfo->LocalPlayer);
    _remotePlayerController->SetPlayerProps(_pvpGameInfo->RemotePlayer);
    _gameplayCamera->SetIsRotated(MatchMode::isRotated);
    if (MatchMode::isRotated)
        for (PlayerController* player : Players()) player->RotateTexts();
}

GameplayController::GameMode GameplayControllerPVP::CurrentGameMode() const {
    ArenaPointer arena = _arenaSet->SelectedArena();
    // With 10 basic turns, turn 10 is still basic and turn 11 is sudden death. Without a selected
    // arena the mode is basic.
    return arena && _currentTurn > arena->BaseGameplayMaxTurns() ? GameMode::SuddenDeath : GameMode::Basic;
}

// Whoever fells the enemy in his own turn has won, whatever else strikes in it.
bool GameplayControllerPVP::IsDecided() const {
    // A current player who has fallen himself decides nothing yet: his enemy may still fall in the
    // same turn, and then he wins.
    return _currentPlayer && _currentPlayer->Enemy->Health() <= 0;
}

// Both players find the seed of a turn by themselves, from the name of their room.
void GameplayControllerPVP::GenerateSeed() {
    if (!_online) return GameplayController::GenerateSeed();
    const int32_t roomHash = Utils::GetHashInt(Sha256(_online->Client().cachedRoomName));
    // Added as unsigned, because the sum may overflow, which is undefined for signed numbers.
    SharedRandom::Seed(int32_t(uint32_t(roomHash) + uint32_t(_rematchesCount)));
    int32_t seed = 0;
    // The generator is seeded afresh above, so the result depends on room, rematch, wave and side,
    // not on earlier draws. Each wave adds two draws: in wave 3 a side takes its own type's number
    // plus 4.
    for (int draws = int(_currentPlayer->Type) + 2 * _currentWave - 2; draws > 0; --draws)
        seed = SharedRandom::Range(std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max());
    _random = decltype(_random)(seed);
}

void GameplayControllerPVP::ForceWave(int turn, int wave, PlayerType currentPlayerType) {
    _currentTurn = turn;
    _currentWave = wave;
    ClearToBeDestroyed();
    // Any type but Top selects the bottom player.
    _currentPlayer = currentPlayerType == PlayerType::Top ? _topPlayer : _bottomPlayer;
}

std::string GameplayControllerPVP::GameId() const {
    // The room name and the rematch count identify an online duel, so the second rematch ends in
    // "_2". Offline the player's id and the start time in milliseconds do it.
    if (_online) return Concat(_online->Client().cachedRoomName, "_", _rematchesCount);
    TimeSpan sinceEpoch = _startTime - DateTime::UnixEpoch();
    return Concat(_pvpGameInfo->LocalPlayer.PlayfabId, "_", int64_t(sinceEpoch.TotalMilliseconds()));
}

Skill::Factory<SkillDataPVP> GameplayControllerPVP::SkillFactory() const {
    return Skill::Factory<SkillDataPVP>(_initData->SkillsPVP.SkillsPVP);
}

std::unique_ptr<SkillPVP> GameplayControllerPVP::CreateAvatarSkill(const PlayerProps& props) {
    return SkillFactory().GetSkill(props.SkillId, this, props.AvatarLevel);
}

// The interface turns with the view, so a panel goes by who holds the device, not by the side.
Vector3 GameplayControllerPVP::GetAvatarPosition() const {
    if (!_currentPlayer) return {};
    Object* avatar = _currentPlayer == _localPlayerController ? _localAvatar : _remoteAvatar;
    return avatar ? avatar->Position() : Vector3{};
}

// Once for each: a skill may hit one that is broken already.
void GameplayControllerPVP::OnBrickDamaged(Brick* brick, Ball*, int life, int lostLife) {
    // The sum is the life before the hit. A hit of 3 on a brick with 2 left gives -1, and -1 + 3 =
    // 2 counts; a further hit of 1 gives -2, and -2 + 1 = -1 doesn't.
    const bool breaks = life <= 0 && life + lostLife > 0;
    if (breaks && brick->Owner() == _localPlayerController->Enemy->Type)
        ++_localPlayerController->Info->BlocksDestroyed;
}

void GameplayControllerPVP::Surrender() {
    // The popup of a lost line offers it also before the duel has begun.
    if (_online && !_gameStarted && _online->IsInterrupted()) return QuitToMainMenu();
    // The surrender goes out first, since the next call disconnects from the room.
    if (_online && _gameStarted) _online->Surrender();
    DisconnectAndEndGame(MatchResult::Lose, PlayerQuitReason::Surrendered);
}

void GameplayControllerPVP::EndWith(MatchResult result) {
    LogInfo("END GAME! Result: ", boost::describe::enum_to_string(result, ""));
    // Written before EndGame, because OnGameEnded passes this info to the books. Unlike
    // DisconnectAndEndGame, this way neither marks the player as having quit nor leaves the room.
    _pvpGameInfo->LocalPlayerMatchResult = result;
    EndGame();
}

void GameplayControllerPVP::DisconnectAndEndGame(MatchResult result, PlayerQuitReason reason) {
    // The first result stands: a surrender or a lost line after the end can't overwrite it.
    if (_gameEnded || !_gameStarted) return;
    _pvpGameInfo->LocalPlayerMatchResult = result;
    _pvpGameInfo->PlayerQuit = true;
    _pvpGameInfo->PlayerQuitReason = reason;
    for (PlayerController* player : Players()) player->Reset();
    EndGame();
    _networkGameController->Disconnect();
}

void GameplayControllerPVP::OnGameEnded() {
    LogInfo("[", Time::Now(), "] Gameplay Controller PVP: OnGameEnded");
    if (_online) _online->OnMatchEnded();
    OnEndGameRequestCall(this);
    const PlayerInfo& player = *_localPlayerController->Info;
    LogInfo("SendEndGameRequest, matchResult:", player.IsWinner(), ", pluses:", player.PlusesCollected,
            ", blocks:", player.BlocksDestroyed);
    GetOrAdd<DuelBooks>()->ReportEnd(_pvpGameInfo, player.BlocksDestroyed, [this](bool answered) {
        // He has given up on an absent player, who may still come back and win. His books will tell it.
        if (!answered && _pvpGameInfo->IsUndecided) return QuitToMainMenu();
        if (answered && Tutorial()) EndTutorialMatch(*_topPlayer);
        // The base class finishes only after the books have called back, so the info already holds
        // what the backend answered, if it did.
        GameplayController::OnGameEnded();
        Brick::onAnyDamaged.Remove(this, &GameplayControllerPVP::OnBrickDamaged);
    });
}

void GameplayControllerPVP::OnBallSelected() {
    // A second tap, a player on his way out or a missing opponent must not ask for another
    // rematch.
    if (_agreedToRematch || _isLeaving || _networkGameController->IsOpponentMissing()) return;
    _agreedToRematch = true;
    _networkGameController->RefreshProps();
    if (_online)
        _online->AskForRematch([this] { OnRematch(); });
    else
        OnRematch();
}

void GameplayControllerPVP::OnRematch() {
    if (!_online) {  // a person tells his trophies anew
        int& trophies = _pvpGameInfo->RemotePlayer.Trophies;
        // Never below zero: a bot with 5 trophies that loses 8 is left with 0.
        trophies = std::max(0, trophies + _pvpGameInfo->TrophiesForOpponent());
    }
    // Counted before the restart, because the next duel takes its starting side, seed and id from
    // this number when online.
    ++_rematchesCount;
    onRematch();
    StartRoutine(StartAfterDelay());
}

void GameplayControllerPVP::DisconnectFromRoom() {
    std::shared_ptr client = _networkGameController->Client();  // a copy: a handler may end it
    // A client that is already disconnected is left alone, so its handlers aren't told again.
    if (!client || client->GetState() == RoomClient::State::Disconnected) return;
    client->Disconnect();
    client->onDisconnect(RoomClient::Status::Disconnect);
}

REGISTER(GameplayControllerPVP);
