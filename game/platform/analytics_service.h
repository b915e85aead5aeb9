#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>
#include "base/event.h"

// Takes the records of the analytics and the crash log.
class AnalyticsService {
public:
    static AnalyticsService& Instance();  // an AnalyticsFile, unless another was set
    static void SetInstance(std::shared_ptr<AnalyticsService> service);  // none: the usual one again

    using Parameters = std::vector<std::pair<std::string, std::variant<std::string, int64_t, double>>>;
    static constexpr const char* available = "Available";

    Event<const std::string&> onDynamicLinkReceived;  // the address with which the game was opened

    virtual ~AnalyticsService() = default;
    // Answers `available`, or the name of what is wrong. On the main thread, in a later frame.
    virtual void CheckDependencies(std::function<void(std::string status)> answer) = 0;
    virtual void EnableCollection() = 0;  // events, screens and properties are dropped until then

    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetCurrentScreen(const std::string& name, const std::string& screenClass) = 0;
    virtual void LogEvent(const std::string& name, const Parameters& parameters) = 0;

    virtual void SetCrashKey(const std::string& key, const std::string& value) = 0;
    virtual void WriteCrashLog(const std::string& line) = 0;
};
