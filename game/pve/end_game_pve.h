#pragma once
#include "core/debug_console.h"
#include "match/states/end_game.h"

class GameplayControllerPVE;

// After a mission's turn: it is won when no brick is left or to come, and failed when one has reached the
// player. He may then buy a revive or leave; until he does, the mission stays in this state.
class GameplayStateEndGamePVE : public GameplayStateEndGame {
public:
    void OnDestroy() override;
    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override { _awaitsChoice = false; }

    GameplayControllerPVE* Controller() const;
    void EndGame(bool win);
    bool WinLevel(const DebugConsole::Arguments& args);  // "win STARS"
    void Fail();
    void OnLeaveGame();

private:
    bool _awaitsChoice = false;
    bool _callbackRecieved = true;  // no revive is being asked for

    void OnContinue(int price);
    void ShowWin();
    bool TryReportAITest(bool win);

    BOOST_DESCRIBE_CLASS(GameplayStateEndGamePVE, (GameplayStateEndGame), (), (), ())
};
