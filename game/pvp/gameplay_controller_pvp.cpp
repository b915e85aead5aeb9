#include "pvp/gameplay_controller_pvp.h"
#include <algorithm>
#include "core/delayed_job.h"
#include "engine/app/time.h"
#include "base/random.h"
#include "base/register.h"
#include "config/init_data.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "match/show/camera_controller.h"
#include "pvp/duel_books.h"
#include "pvp/lineup.h"
#include "pvp/network_game_controller.h"

namespace {
constexpr float delayBeforeRematch = 3;  // seconds
}

Event<> GameplayControllerPVP::onRematch;
std::shared_ptr<PVPGameInfo> GameplayControllerPVP::_lastPVPGameInfo;

void GameplayControllerPVP::Start() {
    GameplayController::Start();
    NetworkGameController::onSearchForGameCompleted.Add(this,
                                                        &GameplayControllerPVP::OnSearchForGameCompleted);
    onSurrender.Add(this, &GameplayControllerPVP::Surrender);
    onTurnChanged.Add(this, &GameplayControllerPVP::AlertPlayers);
    _networkGameController->Connect();
}

void GameplayControllerPVP::OnSearchForGameCompleted(std::shared_ptr<PVPGameInfo> info) {
    _pvpGameInfo = _lastPVPGameInfo = info;
    StartGame(true);
}

void GameplayControllerPVP::StartGame(bool) {
    GetOrAdd<DuelBooks>()->ReportStart(_pvpGameInfo, [this](bool answered) {
        if (!answered) return QuitToMainMenu();
        OnPlayersReadyForGame();
    });
}

void GameplayControllerPVP::OnPlayersReadyForGame() {
    _pvpGameInfo->PlayerQuit = false;  // of the duel before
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
    _startingPlayer = Tutorial() || SharedRandom::Value() < 0.5f ? _bottomPlayer : _topPlayer;
    _topPlayer->Enemy = _bottomPlayer;
    _bottomPlayer->Enemy = _topPlayer;
    _currentPlayer = _startingPlayer;
    ConfigureOfflineGame();
}

void GameplayControllerPVP::ConfigureOfflineGame() {
    _agreedToRematch = false;
    if (Lineup::local) Lineup::local->ApplyTo(_pvpGameInfo->LocalPlayer, *_initData);
    if (Lineup::opponent) Lineup::opponent->ApplyTo(_pvpGameInfo->RemotePlayer, *_initData);
    SeatPlayers();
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
    return arena && _currentTurn > arena->BaseGameplayMaxTurns() ? GameMode::SuddenDeath : GameMode::Basic;
}

std::string GameplayControllerPVP::GameId() const {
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

void GameplayControllerPVP::OnBrickDamaged(Brick* brick, Ball*, int life, int) {
    if (life <= 0 && brick->Owner() == _localPlayerController->Enemy->Type)
        ++_localPlayerController->Info->BlocksDestroyed;
}

// A side is in danger while a brick of the other one stands one step before its edge.
void GameplayControllerPVP::AlertPlayers(GameplayController*) {
    for (PlayerController* player : Players()) {
        int edge = Grid()->GetMaxLineIndex(player->Type);
        auto isNear = [edge](Brick* brick) { return std::abs(brick->Cell()->Y() - edge) == 1; };
        player->SetIsAlerted(!_gameEnded && std::ranges::any_of(Grid()->GetObjectsOfType<Brick>(player->Enemy->Type), isNear));
    }
}

void GameplayControllerPVP::Surrender() {
    DisconnectAndEndGame(MatchResult::Lose, PlayerQuitReason::Surrendered);
}

void GameplayControllerPVP::DisconnectAndEndGame(MatchResult result, PlayerQuitReason reason) {
    if (_gameEnded || !_gameStarted) return;
    _pvpGameInfo->LocalPlayerMatchResult = result;
    _pvpGameInfo->PlayerQuit = true;
    _pvpGameInfo->PlayerQuitReason = reason;
    for (PlayerController* player : Players()) player->Reset();
    EndGame();
}

void GameplayControllerPVP::OnGameEnded() {
    LogInfo("[", Time::Now(), "] Gameplay Controller PVP: OnGameEnded");
    AlertPlayers(this);
    OnEndGameRequestCall(this);
    const PlayerInfo& player = *_localPlayerController->Info;
    LogInfo("SendEndGameRequest, matchResult:", player.IsWinner(), ", pluses:", player.PlusesCollected, ", blocks:", player.BlocksDestroyed);
    GetOrAdd<DuelBooks>()->ReportEnd(_pvpGameInfo, player.BlocksDestroyed, [this](bool) {
        GameplayController::OnGameEnded();
        Brick::onAnyDamaged.Remove(this, &GameplayControllerPVP::OnBrickDamaged);
    });
}

void GameplayControllerPVP::OnBallSelected() {
    if (_agreedToRematch) return;
    _agreedToRematch = true;
    _networkGameController->RefreshProps();
    StartRoutine(OnRematch());
}

Routine GameplayControllerPVP::OnRematch() {
    ++_rematchesCount;
    onRematch();
    co_await Seconds{delayBeforeRematch};
    Restart();
}

REGISTER(GameplayControllerPVP);
