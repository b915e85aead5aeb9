#pragma once
#include <cstdint>
#include "base/math/vector.h"

class Font;
class Texture;

// How a letter is drawn, in pixels of the screen.
struct GlyphStyle {
    float size;         // of the em
    float outline = 0;  // thickness around the letter, which it then fills too
    float blur = 0;     // of its edge, for shadows
    float shift = 0;    // to the right, below 1: letters sit between whole pixels
};

struct Glyph {
    const Texture* texture;  // none for a blank
    Rect source;
    Vector2 corner, size;  // pixels, from the pen position to the lower left
};

// Pictures of letters, drawn when first needed. They stay valid until the version changes, which it does only
// between two frames.
class GlyphCache {
public:
    static const Glyph* Find(const Font& font, uint32_t glyph, const GlyphStyle& style);
    static uint32_t Version();
    static void BeginFrame();  // starts afresh when too much has gathered
};
