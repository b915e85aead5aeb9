#pragma once
#include <string>
#include <string_view>
#include "base/event.h"

// The player's preferences: small texts and integers that survive restarts. A change reaches the disk with
// Save, or at the end of its frame. A damaged file is replaced by its copy.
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
    static bool Save();      // false, and a logged error, when the disk refuses
    static void EndFrame();  // saves what this frame has changed; it doesn't try again when that fails

    // When the program starts: what is on the disk replaces what is in memory. False, and a logged error,
    // when the file is there and can't be opened. Save then refuses to replace it.
    static bool Load();

    // The program ends, or is hidden, and a phone may end it then without a word.
    static void SaveBeforeLeaving();
    static inline Event<> onLeaving;  // the last moment to set something
};
