#pragma once
#include <functional>
#include <vector>
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class GameplayController;
class GridController;
class PlayerController;

// One step of a turn. It does its work when it is entered, and leads to exactly one NextState of the
// controller, at once or later. Whatever it has begun ends when it is left: its delays and routines by
// themselves, all else in OnExit.
class GameplayState : public Behaviour {
public:
    void OnDestroy() override { ClearEvents(); }
    virtual void OnInitialize() {}  // once in its life, before the first use
    virtual void OnEnter() = 0;
    virtual void OnExit() = 0;  // once for each entry; also when the match ends in it, or jumps out of it
    virtual void ClearEvents() {}
    virtual bool HidesOwnBricks() const { return false; }  // also those that the current side gets meanwhile

    void Initialize(GameplayController* controller);
    void Leave();

    PlayerController* CurrentPlayer() const;
    GridController* Grid() const;

protected:
    Ref<GameplayController> _controller;
    void Delay(float time, std::function<void()> call);  // seconds of game time
    void NextStateAfter(float time);                     // and after all its delays

private:
    bool _initialized = false;
    std::vector<RoutineHandle> _delays;

    Routine GoOnAfter(float time);

    BOOST_DESCRIBE_CLASS(GameplayState, (Behaviour), (), (), ())
};

// The states of one kind of match, in the order of a turn.
class GameplayStatesContainer : public Behaviour {
public:
    virtual const std::vector<Ref<GameplayState>>& States() const { return _states; }

private:
    std::vector<Ref<GameplayState>> _states;
    BOOST_DESCRIBE_CLASS(GameplayStatesContainer, (Behaviour), (), (), (_states))
};
