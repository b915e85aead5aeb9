#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

// What events and properties of a room can carry.
namespace rooms {

// A value of the game's own, which the server passes on unread.
struct Custom {
    uint8_t type = 0;
    std::string bytes;
    bool operator==(const Custom&) const = default;
};

using None = std::monostate;
using Value = std::variant<None, bool, uint8_t, int32_t, float, std::string, Custom>;
using Properties = std::map<std::string, Value, std::less<>>;

void Apply(Properties& table, const Properties& changes);  // None removes its key

template <class T>
const T* Find(const Properties& table, std::string_view key) {  // none also when it is of another type
    auto found = table.find(key);
    return found == table.end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace rooms
