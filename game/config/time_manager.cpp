#include "config/time_manager.h"
#include "engine/app/app.h"
#include "base/log.h"
#include "base/register.h"

namespace {
class DeviceClock : public ServerClock {
    void AskTime(std::function<void(std::optional<DateTime>)> answer) override {
        App::Post([answer] { answer(DateTime::UtcNow()); });
    }
};

std::shared_ptr<ServerClock> serverClock = std::make_shared<DeviceClock>();
}  // namespace

TimeSpan TimeManager::_timeDif;

DateTime TimeManager::UtcNow() { return DateTime::UtcNow() - _timeDif; }

void TimeManager::SetServerClock(std::shared_ptr<ServerClock> clock) { serverClock = std::move(clock); }

void TimeManager::Init() {
    if (_isInit) return;
    serverClock->AskTime([manager = Ref(this)](std::optional<DateTime> serverTime) {
        if (manager) manager->OnServerTime(serverTime);
    });
}

void TimeManager::OnServerTime(std::optional<DateTime> serverTime) {
    if (!serverTime) {
        LogError("[TimeManager] error retrieving server time.");
        Init();
        return;
    }
    LogInfo("[TimeManager] Initialization SUCCESS: ", ToText(*serverTime));
    _timeDif = DateTime::UtcNow() - *serverTime;
    _isInit = true;
}

REGISTER(TimeManager);
