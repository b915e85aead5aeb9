#pragma once
#include <map>
#include <optional>
#include <string>

// What the device keeps of one server's configuration. What is missing or damaged reads as none.
namespace InitDataCache {
using Sections = std::map<std::string, std::string>;  // the JSON text of each, by its key

std::optional<Sections> ReadSections();
void WriteSections(const Sections& sections);

// The server's object of versions, as JSON. Write it only after the sections that it stands for.
std::string ReadVersions();
void WriteVersions(const std::string& versions);
void ForgetVersions();
}  // namespace InitDataCache
