/*
 * Runs a match as a loop over a list of states. StartGame builds the grid, has the subclass make
 * the sides and prepares the states; from then on NextState steps through the list and wraps to
 * state 0 for the next player-turn. _enteredState remembers which state still has to be left, so a
 * step, a jump, a restart and the end of the match each leave it once. After EndGame no state is
 * entered until StartGame runs again.
 */
#include "match/gameplay_controller.h"
#include "base/guid.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/time_manager.h"
#include "core/game_state_manager.h"
#include "engine/objects/object.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/objects/arena_object.h"
#include "match/player_controller.h"
#include "match/show/camera_controller.h"
#include "match/skill.h"
#include "profile/items/base_item_set.h"
#include "profile/tutorial_controller.h"

void GameplayController::Awake() { onControllerCreated(this); }

void GameplayController::Start() {
    _grid = Get<GridController>();
    if (_baseItemSet) _baseItemSet->FillWithoutLogin();
}

void GameplayController::StartGame(bool immediateStart) {
    _gameEnded = false;
    _gameStarted = true;
    // The cells exist before Initialize makes the sides. On a restart this also destroys the
    // objects left on the board.
    _grid->CreateGrid(this);
    Initialize();
    _states = _statesContainer->States();
    // A state ignores this call after the first time, so a restart doesn't initialize it twice.
    for (GameplayState* state : _states) state->Initialize(this);
    _startTime = TimeManager::UtcNow();
    onGameStarted(this);
    // Otherwise no state is entered here, and someone else has to call GoToState.
    if (immediateStart) GoToState(0);
}

void GameplayController::Restart() {
    EndAllStates();  // while the sides that it has begun with are still there
    onGameRestart();
    for (PlayerController* player : _players) player->object->DestroyNow();
    _players.clear();
    // The states are used again in the next match, so their events are cleared before it starts.
    for (GameplayState* state : _states) state->ClearEvents();
    _currentWave = _currentTurn = 1;
    StartGame(!IsMission());  // a mission enters its first state itself
}

void GameplayController::QuitToMainMenu() { GameStateManager::GoToState(GameStateType::MainMenu); }

void GameplayController::GenerateSeed() { _random = decltype(_random)(Guid::New().Hash()); }

std::unique_ptr<SkillPVP> GameplayController::CreateAvatarSkill(const PlayerProps&) { return nullptr; }

void GameplayController::SetCurrentPlayer(PlayerController* player) { _currentPlayer = player; }

GameplayState* GameplayController::CurrentState() const {
    return size_t(_currentStateIndex) < _states.size() ? _states[size_t(_currentStateIndex)].Get() : nullptr;
}

// Holds only after EndGame, which sets _endTime.
double GameplayController::Duration() const { return (_endTime - _startTime).TotalSeconds(); }

bool GameplayController::Tutorial() {
    return !MatchMode::inTestMode &&
           !TutorialController::StepCompleted(TutorialController::NewStep::tutorial_end);
}

void GameplayController::GoToState(int stateIndex) {
    // A wrong index changes nothing: the entered state stays at work.
    if (stateIndex < 0 || stateIndex >= int(_states.size())) {
        LogError("Invalid state index: ", stateIndex);
        return;
    }
    // The old state is left before the index moves, so its OnExit still sees itself as the current
    // one.
    LeaveState();
    _currentStateIndex = stateIndex;
    _currentState = _states[size_t(stateIndex)];
    // State 0 opens a player-turn, so each turn draws from a new seed, set before OnEnter can
    // draw.
    if (stateIndex == 0) GenerateSeed();
    // Once the match has ended, the index and current state still move, but OnEnter isn't called
    // and there is nothing to leave later.
    if (_gameEnded) {
        LogInfo("Cannot enter state when game has already ended");
        return;
    }
    // Recorded before OnEnter, because a state may call NextState from inside it and must then be
    // found and left.
    _enteredState = _currentState;
    _currentState->OnEnter();
}

void GameplayController::LeaveState() {
    // The reference is cleared before Leave runs, so a nested call from OnExit can't leave the
    // state twice.
    if (Ref<GameplayState> state = std::exchange(_enteredState, nullptr)) state->Leave();
}

// A skill may also have put a state to work that is not the current one.
void GameplayController::EndAllStates() {
    LeaveState();
    for (GameplayState* state : _states) state->StopRoutines();
}

void GameplayController::NextState() {
    if (!_currentState) {
        LogError("Current state is null");
        return;
    }
    if (_currentStateIndex + 1 < int(_states.size())) {
        GoToState(_currentStateIndex + 1);
        return;
    }
    onTurnChanged(this);
    ++_currentTurn;
    // Compared after onTurnChanged, so a change of side made by its handlers already counts. If
    // the starting player is the only one to play, wave and turn rise together.
    if (_startingPlayer == _currentPlayer) {
        ++_currentWave;
        onNextWaveStarted();
    }
    GoToState(0);
    // State 0 has been entered by now, and may even have led on to a later state.
    onSuddenDeathStateEntered(this);
}

void GameplayController::GoToState(const std::type_info& type) {
    // The class must match exactly: a state of a derived class isn't found. Of several equal ones
    // the first is taken, even if a later one is nearer.
    for (size_t i = 0; i < _states.size(); ++i)
        if (typeid(*_states[i]) == type) return GoToState(int(i));
    LogError("State not found: ", reflect::NameOf(type));
}

GameplayState* GameplayController::GetState(const std::type_info& type) const {
    for (GameplayState* state : _states)
        if (typeid(*state) == type) return state;
    return nullptr;
}

bool GameplayController::HasAhead(const std::type_info& type) const {
    // The current state itself doesn't count. At index 2 of five states, only 3 and 4 are looked
    // at.
    for (size_t i = size_t(_currentStateIndex) + 1; i < _states.size(); ++i)
        if (typeid(*_states[i]) == type) return true;
    return false;
}

void GameplayController::AddToDestroyedList(ArenaObject* object) {
    // An object that is reported twice is listed once.
    if (std::ranges::count(_toBeDestroyed, object, &HeldObject::Get) == 0)
        _toBeDestroyed.emplace_back(object);
}

void GameplayController::DestroyObjectsThatNeedToBeDestroyed() {
    // By index: an explosion can add to the list.
    for (size_t i = 0; i < _toBeDestroyed.size(); ++i)
        if (ArenaObject* doomed = _toBeDestroyed[i].Get()) doomed->DestroySelf();
    _toBeDestroyed.clear();
}

void GameplayController::EndGame() {
    _endTime = TimeManager::UtcNow();
    // The flag is set before the states end, so a GoToState from an OnExit enters nothing.
    _gameEnded = true;
    _gameStarted = false;
    EndAllStates();
    OnGameEnded();
}

void GameplayController::OnGameEnded() { onGameEnded(this); }

PlayerController* GameplayController::CreatePlayer(PlayerType type) {
    Object* model = type == PlayerType::Top ? _playerControllerTopTemplate : _playerControllerBottomTemplate;
    // Its own hooks already ask for its side and its match.
    Object* side = model->CopyAsleep(object);
    auto* player = side->Get<PlayerController>();
    player->Type = type;
    player->SetController(this);
    // The side is already in Players() when its hooks run on waking.
    _players.push_back(player);
    side->Wake();
    return player;
}

REGISTER(GameplayController);
