#pragma once
#include "base/date_time.h"
#include "core/singleton.h"

// Reloads the game for a player who comes back after a long time in the background.
class PauseManager : public Behaviour, public IInitializable {
public:
    double LastPauseTime() const;  // seconds; a clock that was put back counts too
    void ResetPauseTime() { _pauseStart = _pauseEnd = DateTime::UtcNow(); }

    bool IsInit() const override { return false; }  // nobody waits for it
    void Init() override { ResetPauseTime(); }
    void DeInit() override {}
    void OnPause(bool isPaused) override;

private:
    // In universal time, for local time leaps by an hour when summer time begins or ends.
    DateTime _pauseStart = DateTime::UtcNow(), _pauseEnd = _pauseStart;

    BOOST_DESCRIBE_CLASS(PauseManager, (Behaviour), (), (), ())
};
