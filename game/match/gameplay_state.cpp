/*
 * Gives the states their timing. Delay starts work on the side, while NextStateAfter waits for its
 * own time and then for the delays before it calls NextState. Both run as routines of the state,
 * and Leave stops them, so a state that was left can't move the match on later.
 */
#include "match/gameplay_state.h"
#include <algorithm>
#include "base/register.h"
#include "match/gameplay_controller.h"

namespace {
Routine CallAfter(float time, std::function<void()> call) {
    co_await Seconds{time};
    if (call) call();
}
}  // namespace

void GameplayState::Initialize(GameplayController* controller) {
    if (_initialized) return;
    _controller = controller;
    _initialized = true;
    OnInitialize();
}

void GameplayState::Leave() {
    // Routines stop first, so none of them can undo what OnExit cleans up.
    StopRoutines();
    OnExit();
}

PlayerController* GameplayState::CurrentPlayer() const {
    return _controller ? _controller->CurrentPlayer() : nullptr;
}

GridController* GameplayState::Grid() const { return _controller->Grid(); }

void GameplayState::Delay(float time, std::function<void()> call) {
    // Finished delays are dropped here to keep the list short.
    std::erase_if(_delays, [](const RoutineHandle& delay) { return delay.IsDone(); });
    _delays.push_back(StartRoutine(CallAfter(time, std::move(call))));
}

void GameplayState::NextStateAfter(float time) { StartRoutine(GoOnAfter(time)); }

Routine GameplayState::GoOnAfter(float time) {
    co_await Seconds{time};
    // Asked anew in each frame, so delays added during the wait count too. NextStateAfter(1)
    // beside Delay(3) goes on after about three seconds.
    while (std::any_of(_delays.begin(), _delays.end(), std::mem_fn(&RoutineHandle::IsRunning)))
        co_await NextFrame{};
    _controller->NextState();
}

REGISTER(GameplayState);
REGISTER(GameplayStatesContainer);
