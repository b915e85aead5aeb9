#pragma once
#include "core/game_state.h"
#include "core/singleton.h"

// Moves the app from state to state, behind the loading screen, and reloads it. It outlives a reload.
//
// Everybody asks it, so it is declared down here. Its source is in game/app.
class GameStateManager : public Singleton<GameStateManager> {
public:
    Event<GameStateType, GameStateType> onStateChange;  // the current one and the one asked for
    Event<GameStateType> onStateChanged;

    // Transitions are not queued: a second one runs beside the first. A forced one has no fades, loads at
    // once, and may enter the current state anew. Nothing happens during a reload, or without a state
    // machine.
    static void GoToState(GameStateType type, bool force = false);
    static bool IsChanging() { return Instance() && Instance()->_isChanging; }  // until onStateChanged

    // Destroys the root and starts again from "Main". One reload runs at a time.
    static void ReloadGame();
    static void RefreshGame();  // the same when nobody has asked for it, and perhaps nobody is there
    static bool WasRefreshed() { return Instance() && Instance()->_wasRefreshed; }  // by the last reload
    static bool IsReloading() { return Instance() && Instance()->_isReloading; }

    static GameState* Current() { return Instance() ? Instance()->_current.Get() : nullptr; }
    static GameState* Previous() { return Instance() ? Instance()->_previous.Get() : nullptr; }
    static GameStateType CurrentType() { return Current() ? Current()->Type : GameStateType::None; }
    template <class T>
    static T* GetState();  // the current one if it is a T, else the first that is

    // Last until the loading screen has come or gone, in so many seconds.
    Routine ShowLoadingScreen(float animationTime) { return RunLoadingScreen(true, animationTime); }
    Routine HideLoadingScreen(float animationTime) { return RunLoadingScreen(false, animationTime); }
    static Routine RunLoadingScreen(bool isShown, float animationTime);

    void Awake() override;
    void Start() override { GoToState(GameStateType::Initializing); }
    // Spare from here on: no caller in the game yet.
    // Now, when that state is the current one. Not at all when the owner is gone by then.
    static void CallOnceAfterEnterState(Referable* owner, std::function<void()> toExecute,
                                        GameStateType state);

private:
    Ref<Object> _gameStatesRoot;
    std::vector<Ref<GameState>> _states;
    Ref<GameState> _current, _previous;
    bool _isReloading = false, _wasRefreshed = false, _isChanging = false;

    GameState* Find(GameStateType type) const;
    Routine ChangeState(GameStateType type, bool force);
    Routine Reload();

    BOOST_DESCRIBE_CLASS(GameStateManager, (Singleton<GameStateManager>), (), (), (_gameStatesRoot))
};

template <class T>
T* GameStateManager::GetState() {
    if (auto* current = dynamic_cast<T*>(Current())) return current;
    if (Instance())
        for (GameState* state : Instance()->_states)
            if (auto* found = dynamic_cast<T*>(state)) return found;
    return nullptr;
}
