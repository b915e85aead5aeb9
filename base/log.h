#pragma once
#include <functional>
#include <string>
#include <string_view>
#include "base/text.h"

enum class LogLevel { Info, Warning, Error };

struct LogLine {
    LogLevel level;
    std::string text;
};

// Any thread. Where the line goes: base/log_output.h; who hears of it: base/log_event.h.
void WriteLog(LogLevel level, std::string text);

int ErrorCount();  // errors logged so far

// While one lives, the errors and warnings of this thread begin with the place that it tells.
class LogPlace {
public:
    explicit LogPlace(std::function<std::string()> tell);
    ~LogPlace();
    LogPlace(const LogPlace&) = delete;

private:
    friend void WriteLog(LogLevel level, std::string text);
    std::function<std::string()> _tell;
    LogPlace* _outer;
};

template <class... Parts>
void LogInfo(const Parts&... parts) {
    WriteLog(LogLevel::Info, Concat(parts...));
}
template <class... Parts>
void LogWarning(const Parts&... parts) {
    WriteLog(LogLevel::Warning, Concat(parts...));
}
template <class... Parts>
void LogError(const Parts&... parts) {
    WriteLog(LogLevel::Error, Concat(parts...));
}
