/*
 * Moves the game from one state to the next behind a loading screen, and takes everything down for
 * a reload. GoToState runs ChangeState as a routine: the old state exits and its scenes go, then
 * the next one enters, its scenes load and the screen hides. Reload leaves the current state
 * through the same ChangeState before it loads Main again.
 */
#include "core/game_state_manager.h"
#include "base/register.h"
#include "core/global_manager.h"
#include "engine/motion/tween.h"
#include "engine/scenes/scene.h"
#include "engine/ui/event_system.h"
#include "ui/framework/loading_screen.h"

namespace {
constexpr float fadeTime = 0.1f;  // seconds, of the loading screen
}

void GameStateManager::Awake() {
    Singleton::Awake();
    // A double collects no states and leaves the shared back key time alone.
    if (Instance() != this) return;
    for (GameState* state : _gameStatesRoot->FindAllInChildren<GameState>(true)) _states.push_back(state);
    GameState::_backButtonTime = 0;
}

GameState* GameStateManager::Find(GameStateType type) const {
    for (GameState* state : _states)
        if (state && state->Type == type) return state;
    return nullptr;
}

void GameStateManager::GoToState(GameStateType type, bool force) {
    if (Instance() && !IsReloading()) Instance()->StartRoutine(Instance()->ChangeState(type, force));
}

Routine GameStateManager::RunLoadingScreen(bool isShown, float animationTime) {
    isShown ? LoadingScreen::Show(animationTime) : LoadingScreen::Hide(animationTime);
    if (animationTime > 0) co_await Seconds{animationTime};
}

Routine GameStateManager::ChangeState(GameStateType type, bool force) {
    const bool stays = _current && _current->Type == type && !force;
    // Or-ed in, so that a request for the current state can't clear the flag of a change still
    // under way.
    _isChanging |= !stays;
    if (Ref<GameState> old = _current) {
        onStateChange(old->Type, type);
        if (stays) co_return;
        old->Exit();
        co_await ShowLoadingScreen(force ? 0 : fadeTime);
        if (auto* withScenes = dynamic_cast<AsyncGameState*>(old.Get())) co_await withScenes->UnloadState();
    }
    _previous = _current;
    Ref<GameState> next = _current = Find(type);
    // Without a state of this type, _current stays empty and the loading screen is not hidden
    // here.
    if (!next) {
        _isChanging = false;
        onStateChanged(type);
        co_return;
    }

    next->Enter();
    if (auto* withScenes = dynamic_cast<AsyncGameState*>(next.Get())) {
        if (force)
            withScenes->ForceLoad();
        else
            co_await withScenes->LoadState();
    }
    co_await HideLoadingScreen(force ? 0 : fadeTime);
    _isChanging = false;
    onStateChanged(type);
    // Last of all, so that the waiting calls find the scenes loaded and _isChanging down.
    next->CallAfterEnter();
}

void GameStateManager::ReloadGame() {
    GameStateManager* self = Instance();
    if (!self || self->_isReloading) return;
    LogInfo("Reloading game...");
    self->_isReloading = true;
    self->_wasRefreshed = false;
    // Cuts off a change that is half done. Reload has to start after this, or it would be stopped
    // too.
    self->StopRoutines();
    EventSystem::isDeaf = true;  // the loading screen goes first, and with it what buttons count on
    EventSystem::Select(nullptr);
    self->StartRoutine(self->Reload());
}

Routine GameStateManager::Reload() {
    co_await Scenes::Unload("UICommon");
    co_await ChangeState(GameStateType::None, false);
    // The old root must be gone before the new one wakes, or that takes itself for a double.
    if (auto* root = GlobalManager::Instance()) root->object->DestroyNow();
    Tweens::Clear();
    Scenes::UnloadAll();
    // Cleared before Main loads: GoToState does nothing during a reload, and GlobalManager::Start
    // needs it for the first state.
    _isReloading = EventSystem::isDeaf = false;
    Scenes::Load("Main");
}

void GameStateManager::RefreshGame() {
    if (!Instance() || IsReloading()) return;
    ReloadGame();
    // Set after the call, since ReloadGame clears it.
    Instance()->_wasRefreshed = true;
}

void GameStateManager::CallOnceAfterEnterState(Referable* owner, std::function<void()> toExecute,
                                               GameStateType state) {
    if (Current() && Current()->Type == state) return toExecute();
    GameState* later = Instance() ? Instance()->Find(state) : nullptr;
    if (!later) return LogError("There is no app state ", int(state), " to wait for");
    // Runs once, at the end of the next entry into that state, for CallAfterEnter empties the list
    // as it calls it.
    later->callOnceAfterEnter.Add(owner, std::move(toExecute));
}

REGISTER(GameStateManager);
