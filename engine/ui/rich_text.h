#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "base/math/vector.h"

struct Sprite;

// A part of a text that looks the same throughout.
struct TextSpan {
    size_t end = 0;  // of its letters in the plain text
    bool isBold = false;
    float size = 0;  // canvas units; 0 is the text's own
    std::optional<Color> color;
    const Sprite* icon = nullptr;  // stands in place of a letter
    int link = -1;                 // index of the link's name
};

struct RichText {
    std::string plain;
    std::vector<TextSpan> spans;
    std::vector<std::string> links;

    // Takes the tags out. What is no tag stays as it is.
    void Read(std::string_view text, float size);
    // At most so many bytes of it, in whole letters, and "…".
    RichText Shortened(size_t length) const;
};
