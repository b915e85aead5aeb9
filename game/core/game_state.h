#pragma once
#include <string>
#include <vector>
#include "base/event.h"
#include "engine/objects/behaviour.h"

enum class GameStateType { None, Initializing, MainMenu, GamePVP, GamePVE };
BOOST_DESCRIBE_ENUM(GameStateType, None, Initializing, MainMenu, GamePVP, GamePVE)

class IGameState {
public:
    virtual ~IGameState() = default;
    virtual void Enter() = 0;
    virtual void Exit() = 0;
};

// One of the few coarse states of the app. Its object is active only while it is the current one. Author it
// active all the same: else Awake first runs inside Enter, and switches it off. The source is in game/app.
class GameState : public Behaviour, public IGameState {
public:
    GameStateType Type = GameStateType::None;
    Event<> callOnceAfterEnter;

    static inline Event<> OnBackButtonPressed;  // the back key, outside the tutorial

    bool IsActive() const { return _isActive; }
    void Enter() override;
    void Exit() override;
    virtual void CallAfterEnter();

    void Awake() override { DisableState(); }
    void Update() override;

protected:
    virtual void RegisterEvents() {}
    virtual void UnregisterEvents() {}
    virtual void OnBackButtonPress();  // twice in quick succession quits
    virtual void EnableState();
    virtual void DisableState();

private:
    friend class GameStateManager;
    static double _backButtonTime;
    bool _isActive = false;

    BOOST_DESCRIBE_CLASS(GameState, (Behaviour), (Type), (), ())
};

// A state with scenes of its own. They come in the order of the list and go in the opposite one.
class AsyncGameState : public GameState {
public:
    virtual void ForceLoad();  // at once
    virtual Routine LoadState();
    virtual Routine UnloadState();

protected:
    virtual std::vector<std::string> SceneNames() const { return {}; }

    BOOST_DESCRIBE_CLASS(AsyncGameState, (GameState), (), (), ())
};
