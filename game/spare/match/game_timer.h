#pragma once
#include <functional>
#include <memory>
#include <vector>
#include "base/event.h"
#include "spare/core/time/time_providers.h"

// The clock of a match: how long it has run, and what is left of the turn. Its owner calls Update in every
// frame.
class GameTimer {
public:
    Event<> onTurnEnd;                  // once a turn, when its time has run out
    int32_t StartGameInServerTime = 0;  // milliseconds, by this device's clock of the server
    bool ErrorSet = false;

    GameTimer(float timeForTurn, std::shared_ptr<ITimeProvider> timeProvider);  // seconds; starts a turn

    void StartTurn();
    void Update();
    // Calls the action once in every turn, when less than this share of it is left.
    void AddEvent(std::function<void()> action, float fireWhenLeftNormalized01);

    float CurrentTime() const { return _timeProvider->CurrentTime(); }
    float TotalTime() const { return CurrentTime() - _startGameTime; }
    float TimeLeftForTurn() const { return _endTurnTime - CurrentTime(); }
    float TimeLeftForTurn01() const { return TimeLeftForTurn() / _timeForTurn; }

    void SetLastTurnStartedAt(float time);
    void SetTimeProvider(std::shared_ptr<ITimeProvider> provider);
    // Corrects the clock by what both sides know of the match's start. Only the first call counts.
    void AdjustStartTime(int32_t startGameTimeOnServer);

private:
    struct TimeEvent {
        std::function<void()> action;
        float timeLeftNormalized;
        bool fired;
    };
    float _timeForTurn;
    std::shared_ptr<ITimeProvider> _timeProvider;
    float _startGameTime, _endTurnTime = 0;
    bool _fireEventOnTurnEnd = true;
    std::vector<TimeEvent> _events;
};
