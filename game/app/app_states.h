#pragma once
#include "core/game_state.h"
#include "core/singleton.h"

// The start, behind the login screen.
class InitializingGameState : public GameState {
public:
    void Enter() override;
    void Exit() override;

    BOOST_DESCRIBE_CLASS(InitializingGameState, (GameState), (), (), ())
};

class MainMenuGameState : public AsyncGameState {
public:
    void Enter() override;

protected:
    std::vector<std::string> SceneNames() const override { return {"UITivaneMenu", "UIOutgame"}; }

private:
    Routine ReportMatches();

    BOOST_DESCRIBE_CLASS(MainMenuGameState, (AsyncGameState), (), (), ())
};

// A mission.
class GamePVEGameState : public AsyncGameState {
protected:
    std::vector<std::string> SceneNames() const override { return {"UIGameplayPVE", "GameplayPVE"}; }

    BOOST_DESCRIBE_CLASS(GamePVEGameState, (AsyncGameState), (), (), ())
};

struct GameStateItem {
    GameStateType Type = GameStateType::None;
    Ref<GameState> State;

    BOOST_DESCRIBE_CLASS(GameStateItem, (), (Type, State), (), ())
};

// A list of states that a scene writes down, apart from the state machine's own.
class GameStates : public Singleton<GameStates> {
public:
    std::vector<GameStateItem> stateItems;

    const GameStateItem* GetGameStateItem(GameStateType type) const;  // the first, or none
    const GameStateItem* GetGameStateItem(const GameState* state) const;

    BOOST_DESCRIBE_CLASS(GameStates, (Singleton<GameStates>), (stateItems), (), ())
};
