/*
 * Prints a line, then passes it to the handlers of onLogLine.
 */
#include "engine/log.h"
#include <cstdio>
#include <mutex>
#include "engine/log_event.h"

Event<const LogLine&> onLogLine;

void WriteLog(LogLevel level, std::string text) {
    const char* names[] = {"", "warning: ", "error: "};
    {
        // Held only while printing, so a handler may itself log without waiting for this lock
        // forever.
        static std::mutex writing;
        std::lock_guard lock(writing);
        std::fprintf(level == LogLevel::Info ? stdout : stderr, "%s%s\n", names[int(level)], text.c_str());
    }
    onLogLine({level, std::move(text)});
}

void event_detail::LogHandlerError(const char* what) { LogError("An event handler failed: ", what); }
