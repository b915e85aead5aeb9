#pragma once
#include <map>
#include <string>

// The settings that the server has not confirmed yet. Each is kept in the preferences, for its server and
// account, until that has answered: neither a dead line nor the program's end undoes what the player chose.
class UnsentSettings {
public:
    // `replaced` is what the setting was before.
    static void Send(const std::string& key, const std::string& value, const std::string& replaced);
    // At a login, when these have come from the server. What it still lacks is put in, and sent again. One
    // that has been changed elsewhere since stays as it is.
    static void MakeUp(std::map<std::string, std::string>& settings);
};
