#pragma once
#include <string>
#include <string_view>

// What the command line asks of the level editor, which reads it when its scene starts.
struct EditorRequest {
    static inline std::string level;       // to open
    static inline std::string importFile;  // none when empty

    // It becomes a file's name, so it can't lead to another folder.
    static bool IsLevelName(std::string_view name) {
        constexpr std::string_view allowed =
            "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-";
        return !name.empty() && name.find_first_not_of(allowed) == name.npos;
    }
};
