#include "engine/ui/lettering.h"
#include <algorithm>
#include <cmath>
#include "engine/draw/batch.h"
#include "engine/draw/font.h"
#include "engine/draw/glyph_cache.h"
#include "engine/object.h"
#include "engine/ui/text.h"

namespace {
constexpr float unitsPerWorldUnit = 100;
constexpr float largestSize = 600;  // pixels of an em: larger letters are enlarged pictures
constexpr float subpixelSize =
    40;  // pixels: smaller letters sit on quarters of a pixel, larger ones on halves

struct Line {
    size_t begin, end;  // of the letters
    float from, to;     // ems
};

// Splits the letters of a paragraph where the width (ems) is exceeded: after a blank, or inside a word that
// is longer than a line.
void Break(std::string_view paragraph, const std::vector<Font::Letter>& letters, size_t first, float length,
           float width, std::vector<Line>& lines) {
    Line line{first, first, 0, 0};
    size_t wordBegin = first;  // the last place for a break
    float wordFrom = 0, wordsTo = 0;
    for (size_t i = first; i < letters.size(); ++i) {
        float to = i + 1 < letters.size() ? letters[i + 1].x : length;
        if (paragraph[letters[i].byte] == ' ') {
            wordsTo = letters[i].x;
            wordBegin = i + 1;
            wordFrom = to;
        } else if (width > 0 && to - line.from > width && i > line.begin) {
            bool hasWords = wordBegin > line.begin;
            line.end = hasWords ? wordBegin : i;
            line.to = hasWords ? wordsTo : letters[i].x;
            lines.push_back(line);
            line.begin = wordBegin = line.end;
            line.from = wordFrom = hasWords ? wordFrom : letters[i].x;
        }
    }
    line.end = letters.size();
    line.to = length;
    lines.push_back(line);
}

// A scale that is about right for a text that grows or shrinks: few, so that it is not drawn in every size.
float Rounded(float scale) { return std::exp2(std::ceil(std::log2(scale) * 3) / 3); }

Vector2 OnWholePixel(Vector2 world, const View& view) {
    Vector2 corner = view.center - view.right * view.halfSize.x - view.Up() * view.halfSize.y;
    Vector2 offset = (world - corner) / view.pixel;
    return corner + (view.right * std::round(Dot(offset, view.right)) +
                     view.Up() * std::round(Dot(offset, view.Up()))) *
                        view.pixel;
}
}  // namespace

Vector2 Lettering::Measure(const Text& text) {
    LayOut(text);
    return _extent;
}

void Lettering::LayOut(const Text& text) {
    if (text.size == _size && text.width == _width && int(text.align) == _align && text.GetText() == _text &&
        text.font == _fontName)
        return;
    _text = text.GetText();
    _fontName = text.font;
    _size = text.size;
    _width = text.width;
    _align = int(text.align);
    _font = Font::Find(_fontName);
    _letters.clear();
    _extent = {};
    _cacheVersion = 0;  // the pictures no longer fit
    if (!_font || _text.empty() || _size <= 0) return;

    static std::vector<Font::Letter> letters;  // both kept for their memory
    static std::vector<Line> lines;
    letters.clear();
    lines.clear();
    for (size_t begin = 0, end; begin <= _text.size(); begin = end + 1) {
        end = std::min(_text.find('\n', begin), _text.size());
        std::string_view paragraph(_text.data() + begin, end - begin);
        size_t first = letters.size();
        float length = _font->Shape(paragraph, letters);
        Break(paragraph, letters, first, length, _width / _size, lines);
    }

    // Capitals and digits have their middle in the middle of the line.
    float lineHeight = _font->LineHeight() * _size;
    float baseline = (float(lines.size()) - 1) / 2 * lineHeight - _font->CapitalHeight() / 2 * _size;
    for (const Line& line : lines) {
        float length = (line.to - line.from) * _size;
        float start = -length * float(_align) / 2 - line.from * _size;
        for (size_t i = line.begin; i < line.end; ++i)
            _letters.push_back(
                {letters[i].glyph, {start + letters[i].x * _size, baseline + letters[i].y * _size}});
        _extent.x = std::max(_extent.x, length);
        baseline -= lineHeight;
    }
    _extent.y = float(lines.size()) * lineHeight;
}

void Lettering::AddPictures(Part part, Vector2 offset, float outline, float blur, float scale) {
    GlyphStyle style{_size * scale, outline * scale, blur * scale, 0};
    float steps = style.size < subpixelSize ? 4 : 2;
    for (const Letter& letter : _letters) {
        Vector2 pen = (letter.at + offset) * scale;
        float x = std::round(pen.x * steps) / steps;
        style.shift = x - std::floor(x);
        const Glyph* glyph = GlyphCache::Find(*_font, letter.glyph, style);
        if (glyph->texture)
            _pictures.push_back({glyph, Vector2{std::floor(x), std::round(pen.y)} + glyph->corner, part});
    }
}

void Lettering::FindPictures(const Text& text, float scale) {
    if (_cacheVersion == GlyphCache::Version() && scale == _scale && text.outline == _outline &&
        text.shadow == _shadow && text.shadowBlur == _blur)
        return;
    _cacheVersion = GlyphCache::Version();
    _scale = scale;
    _outline = text.outline;
    _shadow = text.shadow;
    _blur = text.shadowBlur;
    _pictures.clear();
    if (_shadow != Vector2{}) AddPictures(Part::Shadow, _shadow, _outline, _blur, scale);
    if (_outline > 0) AddPictures(Part::Outline, {}, _outline, 0, scale);
    AddPictures(Part::Letter, {}, 0, 0, scale);
}

void Lettering::Draw(const Text& text, Batch& batch) {
    LayOut(text);
    if (_letters.empty() || text.Alpha() <= 0) return;
    const View& view = batch.GetView();
    const Matrix& place = text.object->ToWorld();
    Vector2 origin = place.origin;
    Vector2 across = place.x, along = place.y;
    float reach = (_extent.x + _extent.y) / unitsPerWorldUnit * std::max(across.Length(), along.Length());
    if (!batch.Sees(origin - Vector2{reach, reach}, origin + Vector2{reach, reach})) return;

    float scale = along.Length() / unitsPerWorldUnit / view.pixel;  // pixels of a canvas unit
    if (_size * scale < 1) return;                                  // too small to be seen
    bool keepsSize = std::abs(scale - _lastScale) < scale * 1e-4f;
    bool keepsPlace = keepsSize && _lastPlace == text.object->PlaceVersion() && _lastCenter == view.center;
    _lastScale = scale;
    _lastPlace = text.object->PlaceVersion();
    _lastCenter = view.center;
    bool isStillSharp = std::abs(scale - _scale) < scale * 1e-4f;
    float pictureScale = isStillSharp ? _scale : keepsSize ? scale : Rounded(scale);
    FindPictures(text, std::min(pictureScale, largestSize / _size));

    // A text at rest stands on whole pixels.
    if (keepsPlace && Dot(across.Normalized(), view.right) > 0.9999f) origin = OnWholePixel(origin, view);

    across = across / (unitsPerWorldUnit * _scale);
    along = along / (unitsPerWorldUnit * _scale);
    Color color = text.GetColor();
    Pixel colors[] = {PackColor(text.shadowColor.WithAlpha(text.shadowColor.a * color.a)),
                      PackColor(text.outlineColor.WithAlpha(text.outlineColor.a * color.a)),
                      PackColor(color)};
    for (const Picture& picture : _pictures) {
        const Rect& source = picture.glyph->source;
        Vector2 corner = origin + across * picture.corner.x + along * picture.corner.y;
        Vector2 right = across * picture.glyph->size.x, up = along * picture.glyph->size.y;
        Pixel tint = colors[int(picture.part)];
        Batch::Vertex* v = batch.Add(picture.glyph->texture);
        v[0] = {corner, {source.x, source.y + source.height}, tint};
        v[1] = {corner + right, {source.x + source.width, source.y + source.height}, tint};
        v[2] = {corner + up, {source.x, source.y}, tint};
        v[3] = {corner + right + up, {source.x + source.width, source.y}, tint};
    }
}
