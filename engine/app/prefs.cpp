#include "engine/app/prefs.h"
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <filesystem>
#include "engine/app/app.h"
#include "base/file.h"
#include "base/log.h"

namespace json = boost::json;

namespace {
json::object values;
bool changed;

// Not directly in the data folder, where the game deletes all files at times.
std::filesystem::path File() {
    return std::filesystem::path(App::DataFolder()) / "preferences" / "preferences.json";
}

void Set(std::string_view key, json::value value) {
    values[key] = std::move(value);
    changed = true;
}
}  // namespace

std::string Prefs::GetString(std::string_view key, std::string_view fallback) {
    const json::value* value = values.if_contains(key);
    return std::string(value && value->is_string() ? std::string_view(value->get_string()) : fallback);
}

int Prefs::GetInt(std::string_view key, int fallback) {
    const json::value* value = values.if_contains(key);
    return value && value->is_int64() ? int(value->get_int64()) : fallback;
}

void Prefs::SetString(std::string_view key, std::string_view value) { Set(key, json::string(value)); }
void Prefs::SetInt(std::string_view key, int value) { Set(key, value); }
bool Prefs::Has(std::string_view key) { return values.contains(key); }
void Prefs::Delete(std::string_view key) { changed |= values.erase(key) > 0; }

void Prefs::DeleteAll() {
    values.clear();
    changed = true;
}

bool Prefs::Save() {
    if (!changed || App::DataFolder().empty()) return true;
    try {
        std::filesystem::create_directories(File().parent_path());
        WriteFile(File(), json::serialize(values));
        changed = false;
        return true;
    } catch (const std::exception& error) {
        LogError("The preferences are not saved: ", error.what());
        return false;
    }
}

void Prefs::Load() {
    values.clear();
    changed = false;
    if (App::DataFolder().empty() || !std::filesystem::exists(File())) return;
    try {
        json::parse_options options;
        options.allow_invalid_utf8 = true;  // what was written must always be read again
        values = json::parse(ReadFile(File()), {}, options).as_object();
    } catch (const std::exception& error) {
        LogError("The preferences start empty: ", error.what());
    }
}
