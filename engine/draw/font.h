#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>
#include "base/math/vector.h"

struct hb_font_t;

// The measures of a font, without its pictures: enough to lay out a text, also headless. Everything counts in
// ems: multiply with a text's size.
class Font {
public:
    // content/fonts/<name>.ttf. Fonts live until the program ends. A missing one is logged, and another takes
    // its place; none when there is none at all.
    static const Font* Find(std::string_view name);

    const std::string& File() const { return _file; }
    float LineHeight() const { return _lineHeight; }
    float CapitalHeight() const { return _capitalHeight; }

    struct Letter {
        const Font* font;  // this one, or its fallback
        uint32_t glyph;
        uint32_t byte;  // of the text that it shows
        float x, y;     // of its pen position
    };
    // Appends the letters of one line and returns the line's length. What this font lacks, such as Cyrillic
    // and Greek, comes from content/fonts/<name>_fallback.ttf.
    float Shape(std::string_view line, std::vector<Letter>& letters) const;

private:
    explicit Font(std::string file);
    std::string _file;
    const Font* _fallback = nullptr;
    hb_font_t* _font = nullptr;
    float _lineHeight = 0, _capitalHeight = 0, _em = 1;

    bool Has(uint32_t codePoint) const;
    float ShapeRun(std::string_view line, size_t begin, size_t end, float pen,
                   std::vector<Letter>& letters) const;
};
