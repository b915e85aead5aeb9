/*
 * Holds the preferences as one JSON object in memory and writes it whole to a guarded file. The
 * setters touch only memory and raise flags; Save, called directly or by EndFrame, then brings the
 * object to the disk. Load belongs before the first change, since it drops whatever memory holds.
 * Without a data folder nothing is read or written, and that counts as success.
 */
#include "engine/app/prefs.h"
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <filesystem>
#include "base/guarded_file.h"
#include "base/log.h"
#include "engine/app/app.h"

namespace json = boost::json;

namespace {
json::object values;
// Stays set when a save fails, so that a later change or a direct Save writes everything, while
// isDue is dropped to keep EndFrame from trying again in each frame.
bool changed;
bool isDue;     // no save has been tried since a value became another
bool isUnread;  // the disk holds more than is known here

// Not directly in the data folder, where the game deletes all files at times.
std::filesystem::path File() {
    return std::filesystem::path(App::DataFolder()) / "preferences" / "preferences.json";
}

// Null for what is no JSON.
json::value Parse(std::string_view text) {
    json::parse_options options;
    options.allow_invalid_utf8 = true;  // what was written must always be read again
    boost::system::error_code problem;
    return json::parse(text, problem, {}, options);
}

void Set(std::string_view key, json::value value) {
    // An absent key appears here as null, which differs from any text or number, so a new key is
    // due even when set to 0. Setting the same value again is not.
    json::value& kept = values[key];
    isDue |= kept != value;
    kept = std::move(value);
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

void Prefs::Delete(std::string_view key) {
    if (values.erase(key) > 0) changed = isDue = true;
}

void Prefs::DeleteAll() {
    values.clear();
    changed = isDue = true;
}

void Prefs::EndFrame() {
    if (isDue) Save();
}

bool Prefs::Save() {
    isDue = false;
    if (!changed || App::DataFolder().empty()) return true;
    try {
        // Thrown inside the try, so that this refusal is logged and answered with false like a
        // failed write.
        if (isUnread) throw std::runtime_error("they would replace those that could not be read");
        WriteGuardedFile(File(), json::serialize(values));
        changed = false;
        return true;
    } catch (const std::exception& error) {
        LogError("The preferences are not saved: ", error.what());
        return false;
    }
}

bool Prefs::Load() {
    values.clear();
    changed = isDue = isUnread = false;
    if (App::DataFolder().empty()) return true;
    try {
        auto text = ReadGuardedFile(File(), [](std::string_view text) { return Parse(text).is_object(); });
        // When no text comes back, the empty object leaves every key to its fallback.
        json::value stored = Parse(text.value_or("{}"));
        for (const auto& [key, value] : stored.as_object())
            if (value.is_string() || value.is_int64()) values[key] = value;
    } catch (const std::system_error& error) {
        LogError("The preferences can't be read: ", error.what());
        isUnread = true;
    }
    return !isUnread;
}

void Prefs::SaveBeforeLeaving() {
    // Listeners may still set values, so they run before the save.
    onLeaving();
    Save();
}
