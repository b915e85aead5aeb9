#pragma once
#include <functional>
#include <memory>
#include <optional>
#include "base/date_time.h"
#include "core/singleton.h"
#include "engine/app/per_run.h"

// Who knows the time that all players share.
class ServerClock {
public:
    virtual ~ServerClock() = default;
    // Answers in a later frame, never inside the call; with none after an error.
    virtual void AskTime(std::function<void(std::optional<DateTime>)> answer) = 0;
};

// The time of the backend, whatever the device's clock says. All countdowns use it.
class TimeManager : public Behaviour, public IInitializable {
public:
    static DateTime UtcNow();  // the device's time until the backend has answered for the first time

    static void SetServerClock(std::shared_ptr<ServerClock> clock);  // before Init

    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override { _isInit = false; }
    void OnDestroy() override { DeInit(); }

private:
    static inline PerRun<TimeSpan> _timeDif{};  // how far the device is ahead; survives a reload of the game
    bool _isInit = false;

    void OnServerTime(std::optional<DateTime> serverTime);

    BOOST_DESCRIBE_CLASS(TimeManager, (Behaviour), (), (), ())
};
