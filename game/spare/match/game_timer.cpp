/*
 * Runs a match and its turns on a replaceable time provider. A turn is kept as the moment it ends,
 * so the time left follows from the provider's clock whenever it is asked for. StartTurn moves
 * that moment and rearms the turn's end and the timed actions; Update then fires what has come
 * due.
 */
#include "spare/match/game_timer.h"
#include <cmath>

namespace {
constexpr float longestCorrection = 20;  // seconds; a larger one is a wrong clock
constexpr float replaceableFor = 3;      // seconds of a match in which its clock may change
}  // namespace

// CurrentTime reads _timeProvider, so that field must stay declared before _startGameTime.
GameTimer::GameTimer(float timeForTurn, std::shared_ptr<ITimeProvider> timeProvider)
    : _timeForTurn(timeForTurn), _timeProvider(std::move(timeProvider)), _startGameTime(CurrentTime()) {
    StartTurn();
}

void GameTimer::StartTurn() {
    SetLastTurnStartedAt(CurrentTime());
    for (TimeEvent& event : _events) event.fired = false;
}

void GameTimer::Update() {
    if (_fireEventOnTurnEnd && TimeLeftForTurn() <= 0) {
        _fireEventOnTurnEnd = false;  // first: a listener may start the next turn
        onTurnEnd();
    }
    // Read after onTurnEnd, so that a turn started by a listener is measured here, not the old
    // one.
    float left = TimeLeftForTurn01();
    for (size_t i = 0; i < _events.size(); ++i) {  // an action may add events
        if (_events[i].fired || _events[i].timeLeftNormalized <= left) continue;
        _events[i].fired = true;
        // Runs a copy: an action that adds events may move the vector's storage and destroy the
        // function being run.
        if (auto action = _events[i].action) action();
    }
}

void GameTimer::AddEvent(std::function<void()> action, float fireWhenLeftNormalized01) {
    _events.push_back({std::move(action), fireWhenLeftNormalized01, false});
}

void GameTimer::SetLastTurnStartedAt(float time) {
    _endTurnTime = time + _timeForTurn;
    _fireEventOnTurnEnd = true;
}

void GameTimer::SetTimeProvider(std::shared_ptr<ITimeProvider> provider) {
    if (TotalTime() > replaceableFor) LogError("Time Provider can't be changed in middle of game");
    _timeProvider = std::move(provider);
    _startGameTime = CurrentTime();
}

void GameTimer::AdjustStartTime(int32_t startGameTimeOnServer) {
    if (ErrorSet) return;
    // In seconds: 5000 here against 3000 on the server gives 2. The 64-bit difference can't
    // overflow.
    float error = float(int64_t(StartGameInServerTime) - startGameTimeOnServer) * 0.001f;
    if (std::fabs(error) > longestCorrection) {
        LogWarning("DIFF is to Big canceling it: ", error);
        error = 0;
    }
    _timeProvider->SetError(error);
    ErrorSet = true;
}
