#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "engine/scenes/asset.h"

class Object;

// What lies in the content folder, by path without extension. None when it is absent; a file that can't be
// read is also logged, with its path.
class Resources {
public:
    static Object* Template(std::string_view path);  // content/templates; copy it to use it
    static Asset* FindAsset(std::string_view path);  // content/assets
    template <class T>
    static T* FindAsset(std::string_view path) {
        return dynamic_cast<T*>(FindAsset(path));
    }
    static bool ReadText(std::string_view path, std::string& text);  // content/texts: .txt or .json
    struct File {
        std::string name, text;
    };
    static std::vector<File> ReadTexts(std::string_view folder);  // all text files of a folder, by name

    // The full path of a file below the content folder. Empty, with an error logged, for a path that leads
    // out.
    static std::string PathOf(std::string_view folder, std::string_view path,
                              std::string_view extension = "");

    static void Clear();  // the program ends
};
