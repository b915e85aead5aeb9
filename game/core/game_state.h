#pragma once
#include <string>
#include <vector>
#include "base/event.h"
#include "engine/objects/behaviour.h"

enum class GameStateType { None, Initializing, MainMenu, GamePVP, GamePVE };
BOOST_DESCRIBE_ENUM(GameStateType, None, Initializing, MainMenu, GamePVP, GamePVE)

// One of the few coarse states of the app. Its object is active only while it is the current one. Author it
// active all the same: else Awake first runs inside Enter, and switches it off. The source is in game/app.
class GameState : public Behaviour {
public:
    GameStateType Type = GameStateType::None;
    Event<> callOnceAfterEnter;

    static Event<> OnBackButtonPressed;  // the back key, outside the tutorial

    bool IsActive() const { return _isActive; }
    virtual void Enter();
    virtual void Exit();
    void CallAfterEnter();

    void Awake() override { SetEntered(false); }
    void Update() override;

protected:
    virtual void RegisterEvents() {}
    virtual void UnregisterEvents() {}
    virtual void OnBackButtonPress();  // twice in quick succession quits

private:
    friend class GameStateManager;
    static float _backButtonTime;
    bool _isActive = false;

    void SetEntered(bool isEntered);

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
