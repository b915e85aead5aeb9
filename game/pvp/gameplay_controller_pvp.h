#pragma once
#include <memory>
#include "engine/app/per_run.h"
#include "match/gameplay_controller.h"
#include "pvp/pvp_game_info.h"
#include "skills/skill_factory.h"

class Ball;
class Brick;
class NetworkGameController;
class OnlineDuel;

// A duel against a person, or against the bot when nobody was found; and the rematches that follow it.
class GameplayControllerPVP : public GameplayController {
public:
    static constexpr float delayBeforeStart = 3;  // seconds, also of a rematch

    static inline Event<> onRematch;    // a moment before it begins
    static inline Event<> onSurrender;  // the screen raises it, and the duel answers
    // The result stands, but is not booked yet.
    static inline Event<GameplayController*> OnEndGameRequestCall;

    void Start() override;
    void StartGame(bool immediateStart) override;
    void QuitToMainMenu() override;
    void GenerateSeed() override;
    GameMode CurrentGameMode() const override;
    bool IsDecided() const override;
    std::string GameId() const override;

    Skill::Factory<SkillDataPVP> SkillFactory() const;
    std::unique_ptr<SkillPVP> CreateAvatarSkill(const PlayerProps& props) override;
    Vector3 GetAvatarPosition() const override;  // of the current player; the middle without his panel
    void SetAvatarAnchor(bool isLocal, Object* avatar) { (isLocal ? _localAvatar : _remoteAvatar) = avatar; }

    PVPGameInfo* PvpGameInfo() const { return _pvpGameInfo.get(); }
    const std::shared_ptr<PVPGameInfo>& SharedPvpGameInfo() const { return _pvpGameInfo; }
    static PVPGameInfo* LastPVPGameInfo() { return _lastPVPGameInfo.get(); }              // that has begun
    PlayerController* RemotePlayerController() const { return _remotePlayerController; }  // or the bot
    PlayerController* TopPlayer() const { return _topPlayer; }
    PlayerController* BottomPlayer() const { return _bottomPlayer; }
    NetworkGameController* Network() const { return _networkGameController; }
    OnlineDuel* Online() const { return _online; }  // none against the bot
    int RematchesCount() const { return _rematchesCount; }
    bool IsRematch() const { return _rematchesCount > 0; }
    bool IsRunning() const { return _gameStarted; }
    bool IsPaying() const { return _isPaying; }  // the server is asked to start it, and has not answered

    void OnBallSelected();  // the player wants another duel
    void CancelStart();     // unless it runs: no duel may begin any more, and no fee be paid
    void ForceWave(int turn, int wave, PlayerType currentPlayerType);
    void Surrender();
    void EndWith(MatchResult result);
    void DisconnectAndEndGame(MatchResult result, PlayerQuitReason reason);
    // Spare from here on: no caller in the game yet.
    void DisconnectFromRoom();  // as a lost line does: a duel that runs goes back to its room

protected:
    void Initialize() override;
    void OnGameEnded() override;

private:
    static inline PerRun<std::shared_ptr<PVPGameInfo>> _lastPVPGameInfo{};
    Ref<NetworkGameController> _networkGameController;
    Ref<GameplayStatesContainer> _onlineStatesContainer, _tutorialStatesContainer;
    Ref<OnlineDuel> _online;
    std::shared_ptr<PVPGameInfo> _pvpGameInfo;
    Ref<PlayerController> _remotePlayerController, _topPlayer, _bottomPlayer;
    Ref<Object> _localAvatar, _remoteAvatar;  // their pictures on the panels
    int _rematchesCount = 0;
    bool _agreedToRematch = false, _isPaying = false, _isLeaving = false;

    void OnSearchForGameCompleted(std::shared_ptr<PVPGameInfo> info);
    Routine StartAfterDelay();
    Routine SendStartGameRequest();
    void OnPlayersReadyForGame();
    void ConfigureOfflineGame();
    void SeatPlayers();
    void OnBrickDamaged(Brick* brick, Ball* ball, int life, int lostLife);
    void OnRematch();

    BOOST_DESCRIBE_CLASS(GameplayControllerPVP, (GameplayController), (DisconnectFromRoom), (),
                         (_networkGameController, _onlineStatesContainer, _tutorialStatesContainer))
};
