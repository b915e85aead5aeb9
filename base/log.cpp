#include "base/log.h"
#include <atomic>
#include <cstdio>
#include <mutex>
#include "base/log_event.h"

Event<const LogLine&> onLogLine;

namespace {
thread_local LogPlace* place = nullptr;
std::atomic<int> errorCount = 0;
}  // namespace

int ErrorCount() { return errorCount; }

LogPlace::LogPlace(std::function<std::string()> tell) : _tell(std::move(tell)), _outer(place) {
    place = this;
}
LogPlace::~LogPlace() { place = _outer; }

void WriteLog(LogLevel level, std::string text) {
    if (level == LogLevel::Error) ++errorCount;
    if (place && level != LogLevel::Info) text = place->_tell() + text;
    const char* names[] = {"", "warning: ", "error: "};
    {
        static std::mutex writing;
        std::lock_guard lock(writing);
        std::fprintf(level == LogLevel::Info ? stdout : stderr, "%s%s\n", names[int(level)], text.c_str());
    }
    onLogLine({level, std::move(text)});
}

void event_detail::LogHandlerError(const char* what) { LogError("An event handler failed: ", what); }
