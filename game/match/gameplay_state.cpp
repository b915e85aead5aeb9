#include "match/gameplay_state.h"
#include "base/register.h"
#include "match/gameplay_controller.h"

namespace {
Routine CallAfter(float time, std::function<void()> call) {
    co_await Seconds{time};
    call();
}
}  // namespace

void GameplayState::Initialize(GameplayController* controller) {
    if (_initialized) return;
    _controller = controller;
    _initialized = true;
    OnInitialize();
}

PlayerController* GameplayState::CurrentPlayer() const {
    return _controller ? _controller->CurrentPlayer() : nullptr;
}

GridController* GameplayState::Grid() const { return _controller->Grid(); }

void GameplayState::Delay(float time, std::function<void()> call) {
    StartRoutine(CallAfter(time, std::move(call)));
}

void GameplayState::NextStateAfter(float time) {
    Delay(time, [this] { _controller->NextState(); });
}

REGISTER(GameplayState);
REGISTER(GameplayStatesContainer);
