#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>
#include "base/math/vector.h"
#include "engine/ui/rich_text.h"

class Font;
class Text;
struct Glyph;
struct Quads;
struct View;

// The letters of a text with their places and pictures. Both are kept until something changes that they
// depend on.
class Lettering {
public:
    Vector2 Measure(const Text& text);  // canvas units
    float NaturalWidth(const Text& text);
    std::string LinkAt(const Text& text, Vector2 local);

    bool HasChanged(const Text& text, const View& view);
    void Populate(const Text& text, Quads& quads, Color color, const View& view);

private:
    enum class Part { Shadow, Outline, Letter };  // drawn in this order
    struct Letter {
        const Font* font;
        const Sprite* icon;  // instead of a glyph
        uint32_t glyph;
        bool isBlank;
        float size;
        int span;
        Vector2 at;  // canvas units from the text's object
    };
    struct Line {
        size_t begin, end;  // of the letters
        float from, to;     // along the paragraph
        float size;         // of its largest letter
    };
    struct Picture {
        const Glyph* glyph;
        const Sprite* icon;
        Vector2 corner, size;  // pixels from the text's object
        Part part;
        int span;
    };
    struct LinkArea {
        Rect area;
        int link;
    };
    struct Frame {  // where the text stands, in canvas units around its object
        Rect area;
        float width = 0;  // of the longest line; 0 is without end
        int align = 0, height = 1;
        bool operator==(const Frame&) const = default;
    };

    // What the places below were found for.
    std::string _text, _fontName;
    float _size = -1, _minSize = 0;
    Frame _frame;
    bool _isRich = false, _ellipsis = false;

    RichText _rich;
    const Font* _font = nullptr;
    std::vector<Letter> _letters;
    std::vector<LinkArea> _links;
    Vector2 _extent;
    float _naturalWidth = 0;
    bool _breaksWords = false;

    // And the pictures.
    std::vector<Picture> _pictures;
    float _scale = 0, _outline = 0, _blur = 0;
    Vector2 _shadow;
    uint32_t _cacheVersion = 0;

    // What was drawn last. A text at rest is drawn sharpest.
    float _lastScale = 0, _lastPixel = 0;
    uint32_t _lastPlace = 0;
    Vector2 _lastCenter, _seenCenter;
    Color _outlineColor, _shadowColor;
    bool _isSettled = false;

    static Frame FrameOf(const Text& text);
    bool LayOut(const Text& text);
    void LayOut(float share);  // of the sizes that are wanted
    float Shrink();            // returns that share
    void CutOff(float share);
    float AddParagraph(size_t begin, size_t end, size_t& span, float share);
    void Break(size_t first, float length, std::vector<Line>& lines);
    void KeepCompany(Line& before, Line& last) const;
    void Place(const std::vector<Line>& lines);
    void FindPictures(const Text& text, float scale);
    void AddPictures(Part part, Vector2 offset, float outline, float blur, float scale);
};
