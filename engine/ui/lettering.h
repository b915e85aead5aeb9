#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "engine/math/vector.h"

class Batch;
class Font;
class Text;
struct Glyph;

// The letters of a text with their places and pictures. Both are kept until something changes that they
// depend on, so an unchanged text costs only its quads.
class Lettering {
public:
    Vector2 Measure(const Text& text);  // canvas units
    void Draw(const Text& text, Batch& batch);

private:
    enum class Part { Shadow, Outline, Letter };  // drawn in this order
    struct Letter {
        uint32_t glyph;
        Vector2 at;  // canvas units from the text's object
    };
    struct Picture {
        const Glyph* glyph;
        Vector2 corner;  // pixels from the text's object
        Part part;
    };

    // What the places below were found for, and the pictures.
    std::string _text, _fontName;
    float _size = -1, _width = 0;
    int _align = 0;
    float _scale = 0, _outline = 0, _blur = 0;
    Vector2 _shadow;
    uint32_t _cacheVersion = 0;

    const Font* _font = nullptr;
    std::vector<Letter> _letters;
    Vector2 _extent;
    std::vector<Picture> _pictures;

    // As of the last frame: what keeps its size and place is drawn sharpest.
    float _lastScale = 0;
    uint32_t _lastPlace = 0;
    Vector2 _lastCenter;

    void LayOut(const Text& text);
    void FindPictures(const Text& text, float scale);
    void AddPictures(Part part, Vector2 offset, float outline, float blur, float scale);
};
