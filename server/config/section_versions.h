#pragma once
#include <map>
#include <string>

class Configuration;
class Database;

// A number for each section, which rises whenever its text has changed. By them games know what to fetch.
namespace SectionVersions {
void Update(Database& db, const Configuration& config);  // at every start
std::map<std::string, int> Read(Database& db);
}  // namespace SectionVersions
