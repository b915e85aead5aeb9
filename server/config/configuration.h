#pragma once
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>
#include "base/register.h"
#include "protocol/config/sections.h"

// Stops the start: throw ConfigError("Store", "Items[3].ItemId is not in the catalogue").
struct ConfigError : std::runtime_error {
    ConfigError(const std::string& file, const std::string& what) : runtime_error(file + ".json: " + what) {}
};

// All of content/data, read and checked once, when the server starts.
class Configuration : public Sections {
public:
    explicit Configuration(const std::string& folder);  // throws ConfigError

    // A file that is no section; see REGISTER_DATA_FILE.
    template <class Record>
    const Record& File() const {
        return *static_cast<const Record*>(_files.at(&TypeOf<Record>()).get());
    }
    // The sections as they travel, by name.
    const std::vector<std::pair<std::string, std::string>>& SectionTexts() const { return _sectionTexts; }

    static bool AddFile(const char* name, Type::Getter record);
    static bool AddCheck(void (*check)(const Configuration&));

private:
    std::map<const Type*, std::shared_ptr<void>> _files;
    std::vector<std::pair<std::string, std::string>> _sectionTexts;
};

// Has content/data/NAME.json read into a record, which is then at File<Record>(). One file to a record type.
#define REGISTER_DATA_FILE(Record, name)                                      \
    [[maybe_unused]] static const bool REGISTER_NAME(dataFile, __COUNTER__) = \
        Configuration::AddFile(name, &TypeOf<Record>)

// void Check(const Configuration&) runs once all files are read, and throws ConfigError.
#define REGISTER_CONFIG_CHECK(Check)                                             \
    [[maybe_unused]] static const bool REGISTER_NAME(configCheck, __COUNTER__) = \
        Configuration::AddCheck(Check)
