#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class Database;

// The members of the social network. A person's id is public; only his key, the access token, proves him.
namespace Persons {
struct Issued {
    int64_t row;
    std::string id, key;
};

Issued Create(Database& db, std::string_view name);
std::optional<int64_t> FindByKey(Database& db, std::string_view key);
std::optional<std::string> CheckedId(const std::string& text);  // as it is stored; none for what can be no id
}  // namespace Persons
