/*
 * Keeps analytics as lines of JSON in the data folder, and holds the service that the game records
 * through. The recording methods pack their arguments into an object and hand it to Append, which
 * adds the time and the kind, sets a full file aside and writes the line. User ids, properties,
 * screens and events are dropped until EnableCollection; crash lines and heatmap points are
 * written regardless.
 */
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
std::shared_ptr<AnalyticsService> analytics;

std::string PathOf(const char* file) {
    return App::DataFolder().empty() ? "" : App::DataFolder() + "/analytics/" + file + ".jsonl";
}

boost::json::object ToObject(const AnalyticsService::Parameters& parameters) {
    boost::json::object values;
    for (const auto& [key, value] : parameters) {
        const double* number = std::get_if<double>(&value);
        if (number && !std::isfinite(*number))
            values[key] = nullptr;  // JSON has no such numbers
        else
            std::visit([&](const auto& plain) { values[key] = plain; }, value);
    }
    return values;
}

// A disk that refuses loses the record without a word: an error line would be one more record.
void Append(const char* kind, const boost::json::object& members, const char* file = "records") {
    namespace fs = std::filesystem;
    fs::path path = PathOf(file);
    if (path.empty()) return;
    boost::json::object record{{"time", ToISOString(DateTime::UtcNow())}, {"kind", kind}};
    // insert skips keys that are already there, so a member called "time" or "kind" would be lost.
    // A heatmap point brings its own time as "at" and so keeps both.
    record.insert(members.begin(), members.end());
    std::string line = boost::json::serialize(record) + "\n";

    std::error_code error;
    // A missing file gives an error here, which create_directories clears once the folder exists.
    // An error that remains, also one from the rename, skips the write. The limit is 524288 bytes:
    // a file of 524200 and a line of 100 make 524300, so the file is renamed first and the line
    // starts a new one.
    uintmax_t size = fs::file_size(path, error);
    if (error)
        fs::create_directories(path.parent_path(), error);
    else if (size + line.size() > AnalyticsFile::sizeLimit)
        fs::rename(path, fs::path(path).replace_extension(".old.jsonl"), error);
    if (!error) std::ofstream(path, std::ios::app) << line;
}
}  // namespace

AnalyticsService& AnalyticsService::Instance() {
    // Made at the first use, and again after SetInstance(nullptr); the new one starts with
    // collection off. The reference that is returned doesn't keep the service alive.
    if (!analytics) analytics = std::make_shared<AnalyticsFile>();
    return *analytics;
}

void AnalyticsService::SetInstance(std::shared_ptr<AnalyticsService> service) {
    analytics = std::move(service);
}

std::string AnalyticsFile::Path() { return PathOf("records"); }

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
    if (_isCollecting) Append("event", {{"name", name}, {"parameters", ToObject(parameters)}});
}

void AnalyticsFile::WriteCrashLog(const std::string& line) {
    boost::json::object keys;
    for (const auto& [key, value] : _crashKeys) keys[key] = value;
    Append("crash_log", {{"line", line}, {"keys", std::move(keys)}});
}

void AnalyticsFile::AddHeatmapPoint(const std::string& name, Vector3 position, double time,
                                    const Parameters& parameters) {
    Append("point",
           {{"name", name},
            {"position", boost::json::array{position.x, position.y, position.z}},
            {"at", time},
            {"parameters", ToObject(parameters)}},
           "heatmap");
}
