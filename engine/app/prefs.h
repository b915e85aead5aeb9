#pragma once
#include <string>
#include <string_view>

// The player's preferences: small texts and integers that survive restarts. A change reaches the disk with
// Save, or when the program ends in order.
class Prefs {
public:
    // What is absent, or of the other kind, gives the fallback.
    static std::string GetString(std::string_view key, std::string_view fallback = "");
    static int GetInt(std::string_view key, int fallback = 0);
    static void SetString(std::string_view key, std::string_view value);
    static void SetInt(std::string_view key, int value);
    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();
    static bool Save();  // false, and a logged error, when the disk refuses

    static void Load();  // when the program starts: what is on the disk replaces what is in memory
};
