/*
 * Reads the JSON files of a folder into typed records and stops at the first fault with a
 * ConfigError. Static registrations have to fill the Registry before a Configuration is made. The
 * constructor then reads the sections, after them the registered files, and runs the checks last,
 * so that these can rely on the records.
 */
#include "server/config/configuration.h"
#include <system_error>
#include "base/file.h"
#include "base/json_text.h"
#include "base/text.h"
#include "protocol/config/match_fault.h"
#include "server/strict_json.h"

namespace {
struct Registered {
    std::vector<std::pair<const char*, Type::Getter>> files;
    std::vector<void (*)(const Configuration&)> checks;
};

// Registrations run while the statics of other files are being set up, in no fixed order. A static
// inside the function exists from the first call on.
Registered& Registry() {
    static Registered registered;
    return registered;
}

// Answers the file's text.
std::string ReadInto(const std::string& folder, const std::string& name, const Type& type, void* record) {
    std::string text;
    try {
        text = ReadFile(Concat(folder, "/", name, ".json"));
    } catch (const std::system_error& error) {
        throw ConfigError(name, error.what());
    }
    std::string fault;
    const boost::json::value value = ParseJson(text, fault);
    if (!fault.empty()) throw ConfigError(name, "no JSON: " + fault);
    if (auto misfit = ReadStrictly(value, type, record, Strictness::DataFile))
        throw ConfigError(name, Concat(misfit->place, misfit->place.empty() ? "" : " ", misfit->what));
    return text;
}
}  // namespace

Configuration::Configuration(const std::string& folder) {
    for (const Member& section : static_cast<const ClassType&>(TypeOf<Sections>()).Members()) {
        std::string name(section.name);
        void* record = section.In(static_cast<Sections*>(this));
        _sectionTexts.emplace_back(name, ReadInto(folder, name, section.type(), record));
    }
    for (auto [name, getType] : Registry().files) {
        const Type& type = getType();
        // The pointer carries the type's own destroy, because a void pointer alone couldn't free
        // the record.
        std::shared_ptr<void> record(type.create(), type.destroy);
        ReadInto(folder, name, type, record.get());
        // File finds a record by its type alone, so a second file of that type could not be told
        // from the first.
        if (!_files.emplace(&type, record).second)
            throw ConfigError(name, "another file has the same record");
    }
    if (auto [section, fault] = MatchFault(*this); !fault.empty()) throw ConfigError(section, fault);
    for (auto check : Registry().checks) check(*this);
}

bool Configuration::AddFile(const char* name, Type::Getter record) {
    Registry().files.emplace_back(name, record);
    return true;
}

bool Configuration::AddCheck(void (*check)(const Configuration&)) {
    Registry().checks.push_back(check);
    return true;
}
