#include "platform/analytics_file.h"
#include <boost/json/object.hpp>
#include <boost/json/serialize.hpp>
#include <boost/json/value.hpp>
#include <cmath>
#include <filesystem>
#include <fstream>
#include "base/date_conversions.h"
#include "engine/app/app.h"

namespace {
std::shared_ptr<AnalyticsService> current;
}

AnalyticsService& AnalyticsService::Instance() {
    if (!current) current = std::make_shared<AnalyticsFile>();
    return *current;
}

void AnalyticsService::SetInstance(std::shared_ptr<AnalyticsService> service) {
    current = std::move(service);
}

std::string AnalyticsFile::Path() {
    return App::DataFolder().empty() ? "" : App::DataFolder() + "/analytics/records.jsonl";
}

void AnalyticsFile::CheckDependencies(std::function<void(std::string)> answer) {
    App::Post([answer = std::move(answer)] { answer(available); });
}

void AnalyticsFile::SetUserId(const std::string& id) {
    if (_isCollecting) Append("user", {{"id", id}});
}

void AnalyticsFile::SetUserProperty(const std::string& name, const std::string& value) {
    if (_isCollecting) Append("property", {{"name", name}, {"value", value}});
}

void AnalyticsFile::SetCurrentScreen(const std::string& name, const std::string& screenClass) {
    if (_isCollecting) Append("screen", {{"name", name}, {"class", screenClass}});
}

void AnalyticsFile::LogEvent(const std::string& name, const Parameters& parameters) {
    if (!_isCollecting) return;
    boost::json::object values;
    for (const auto& [key, value] : parameters) {
        const double* number = std::get_if<double>(&value);
        if (number && !std::isfinite(*number))
            values[key] = nullptr;  // JSON has no such numbers
        else
            std::visit([&](const auto& plain) { values[key] = plain; }, value);
    }
    Append("event", {{"name", name}, {"parameters", std::move(values)}});
}

void AnalyticsFile::WriteCrashLog(const std::string& line) {
    boost::json::object keys;
    for (const auto& [key, value] : _crashKeys) keys[key] = value;
    Append("crash_log", {{"line", line}, {"keys", std::move(keys)}});
}

// A disk that refuses loses the record without a word: an error line would be one more record.
void AnalyticsFile::Append(const char* kind, const boost::json::object& members) {
    namespace fs = std::filesystem;
    fs::path path = Path();
    if (path.empty()) return;
    boost::json::object record{{"time", ToISOString(DateTime::UtcNow())}, {"kind", kind}};
    record.insert(members.begin(), members.end());
    std::string line = boost::json::serialize(record) + "\n";

    std::error_code error;
    uintmax_t size = fs::file_size(path, error);
    if (error)
        fs::create_directories(path.parent_path(), error);
    else if (size + line.size() > sizeLimit)
        fs::rename(path, path.parent_path() / "records.old.jsonl", error);
    if (!error) std::ofstream(path, std::ios::app) << line;
}
