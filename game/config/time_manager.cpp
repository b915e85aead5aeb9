/*
 * Gives the backend's time by taking a stored difference from the device's clock. Init asks the
 * server clock, which must have been set by then, and the answer fills in the difference.
 */
#include "config/time_manager.h"
#include "base/log.h"
#include "base/register.h"

namespace {
std::shared_ptr<ServerClock> serverClock;
}

DateTime TimeManager::UtcNow() { return DateTime::UtcNow() - _timeDif; }

void TimeManager::SetServerClock(std::shared_ptr<ServerClock> clock) { serverClock = std::move(clock); }

void TimeManager::Init() {
    if (_isInit) return;
    // The manager may be gone when the answer comes, so the callback holds a Ref and checks it.
    serverClock->AskTime([manager = Ref(this)](std::optional<DateTime> serverTime) {
        if (manager) manager->OnServerTime(serverTime);
    });
}

void TimeManager::OnServerTime(std::optional<DateTime> serverTime) {
    if (!serverTime) {
        LogError("[TimeManager] error retrieving server time.");
        // Asks again after every error, without a limit. Answers come in a later frame, so the
        // calls don't nest.
        Init();
        return;
    }
    LogInfo("[TimeManager] Initialization SUCCESS: ", ToText(*serverTime));
    // A device at 12:05 with a server at 12:00 gives five minutes, which UtcNow subtracts.
    _timeDif = DateTime::UtcNow() - *serverTime;
    _isInit = true;
}

REGISTER(TimeManager);
