#pragma once
#include <map>
#include "base/math/vector.h"
#include "platform/analytics_service.h"

// Analytics that stay on the player's machine: a line of JSON for each record, in the data folder. A full
// file is set aside as records.old.jsonl, in place of the one before.
class AnalyticsFile : public AnalyticsService {
public:
    static constexpr size_t sizeLimit = 512 * 1024;  // bytes
    static std::string Path();                       // empty without a data folder

    // One mission has hundreds, so they have a file of their own, heatmap.jsonl, with the same limit.
    static void AddHeatmapPoint(const std::string& name, Vector3 position, double time,
                                const Parameters& parameters);

    void CheckDependencies(std::function<void(std::string)> answer) override;
    void EnableCollection() override { _isCollecting = true; }

    void SetUserId(const std::string& id) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    void SetCurrentScreen(const std::string& name, const std::string& screenClass) override;
    void LogEvent(const std::string& name, const Parameters& parameters) override;

    void SetCrashKey(const std::string& key, const std::string& value) override { _crashKeys[key] = value; }
    void WriteCrashLog(const std::string& line) override;

private:
    bool _isCollecting = false;
    std::map<std::string, std::string> _crashKeys;  // go with every line of the crash log
};
