#pragma once
#include <string>
#include <typeinfo>
#include <vector>
#include "base/date_time.h"
#include "base/event.h"
#include "base/random.h"
#include "config/arena_set.h"
#include "match/gameplay_state.h"
#include "match/objects/held_object.h"
#include "match/player_type.h"

class ArenaObject;
class BaseItemSet;
class CameraController;
class InitData;
class SkillPVP;
struct PlayerProps;

// Runs a match: a cycle of turn states. Wrapping past the last one ends a player-turn.
class GameplayController : public Behaviour {
public:
    enum class GameMode { Basic, SuddenDeath };

    static inline Event<GameplayController*> onControllerCreated;
    static inline Event<GameplayController*> onGameStarted;  // before state 0 is entered
    static inline Event<> onGameRestart;
    static inline Event<> onNextWaveStarted;
    static inline Event<GameplayController*> onTurnChanged;  // before the counters advance
    static inline Event<GameplayController*> onGameEnded;
    // After every turn; ask CurrentGameMode.
    static inline Event<GameplayController*> onSuddenDeathStateEntered;

    virtual std::string GameId() const { return _gameId; }
    void OnDestroy() override {}
    void Start() override;
    void Awake() override;
    virtual void StartGame(bool immediateStart);
    virtual bool IsMission() const { return false; }  // against a level instead of an opponent
    void Restart();
    virtual void QuitToMainMenu();
    virtual void GenerateSeed();
    virtual Vector3 GetAvatarPosition() const { return {}; }
    virtual std::unique_ptr<SkillPVP> CreateAvatarSkill(const PlayerProps& props);  // only duels have them

    PlayerController* CurrentPlayer() const { return _currentPlayer; }
    void SetCurrentPlayer(PlayerController* player);
    PlayerController* StartingPlayer() const { return _startingPlayer; }
    PlayerController* LocalPlayerController() const { return _localPlayerController; }
    const std::vector<Ref<PlayerController>>& Players() const { return _players; }
    // Of the current player-turn; both sides of a duel draw alike.
    class Random& Random() {
        return _random;
    }
    GridController* Grid() const { return _grid; }
    class BaseItemSet* BaseItemSet() const {
        return _baseItemSet;
    }
    class ArenaSet* ArenaSet() const {
        return _arenaSet;
    }
    class InitData* InitData() const {
        return _initData;
    }
    int CurrentWave() const { return _currentWave; }
    int CurrentTurn() const { return _currentTurn; }
    GameplayState* CurrentState() const;
    virtual GameMode CurrentGameMode() const { return GameMode::Basic; }
    double Duration() const;                          // seconds
    virtual bool IsDecided() const { return false; }  // its end only waits for that of the turn
    bool HasEnded() const { return _gameEnded; }
    static bool Tutorial();

    void GoToState(int stateIndex);
    template <class T>
    void GoToState() {
        GoToState(typeid(T));
    }
    void NextState();
    // The first state of exactly this class.
    template <class T>
    T* GetState() const {
        return static_cast<T*>(GetState(typeid(T)));
    }

    // Whether this turn still leads to such a state.
    template <class T>
    bool HasAhead() const {
        return HasAhead(typeid(T));
    }

    void AddToDestroyedList(ArenaObject* object);  // destroyed after the shot
    void DestroyObjectsThatNeedToBeDestroyed();
    void ClearToBeDestroyed() { _toBeDestroyed.clear(); }
    void EndGame();
    // Spare from here on: no caller in the game yet.
    CameraController* GameCamera() const { return _gameplayCamera; }
    int CurrentStateIndex() const { return _currentStateIndex; }

protected:
    virtual void OnGameEnded();
    virtual void Initialize() = 0;  // makes the sides, says who starts, who is local
    PlayerController* CreatePlayer(PlayerType type);
    void EndAllStates();

    Ref<GameplayStatesContainer> _statesContainer;
    Ref<class BaseItemSet> _baseItemSet;
    Ref<class ArenaSet> _arenaSet;
    Ref<class InitData> _initData;
    Ref<CameraController> _gameplayCamera;
    std::vector<Ref<GameplayState>> _states;
    Ref<GameplayState> _currentState;
    Ref<GridController> _grid;
    Ref<PlayerController> _startingPlayer, _localPlayerController, _currentPlayer;
    std::vector<HeldObject> _toBeDestroyed;
    int _currentWave = 1, _currentTurn = 1;
    bool _gameEnded = false, _gameStarted = false;
    DateTime _startTime, _endTime;
    class Random _random {
        0
    };
    std::string _gameId;

private:
    Ref<Object> _playerControllerBottomTemplate, _playerControllerTopTemplate;
    std::vector<Ref<PlayerController>> _players;
    int _currentStateIndex = 0;
    Ref<GameplayState> _enteredState;  // the current one, until it is left

    void LeaveState();
    void GoToState(const std::type_info& type);
    GameplayState* GetState(const std::type_info& type) const;
    bool HasAhead(const std::type_info& type) const;

    BOOST_DESCRIBE_CLASS(GameplayController, (Behaviour), (),
                         (_statesContainer, _baseItemSet, _arenaSet, _initData, _gameplayCamera),
                         (_playerControllerBottomTemplate, _playerControllerTopTemplate))
};
