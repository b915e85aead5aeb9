/*
 * Turns a text into placed letters and those into textured quads. LayOut reads the markup, shapes
 * and breaks the paragraphs and places the lines in canvas units, then shrinks or cuts off what
 * doesn't fit; it works anew when the text or its settings differ from last time. Measuring, links
 * and HasChanged go through it, while Populate draws the letters that the last layout left.
 * FindPictures fetches the glyphs for the present scale in pixels and keeps them until the scale,
 * the effects or the glyph cache change.
 */
#include "engine/ui/lettering.h"
#include <algorithm>
#include <cmath>
#include <span>
#include "engine/draw/batch.h"
#include "engine/draw/font.h"
#include "engine/draw/glyph_cache.h"
#include "engine/draw/sprite.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

namespace {
constexpr float unitsPerWorldUnit = 100;
constexpr float slack = 0.5f;       // canvas units that a text may be larger than its rect
constexpr float largestSize = 600;  // pixels of an em: larger letters are enlarged pictures
// Pixels: smaller letters sit on quarters of a pixel, larger ones on halves.
constexpr float subpixelSize = 40;
constexpr float iconHeight = 1.15f;  // of a letter's size
constexpr float iconGap = 0.04f;     // beside it

// A scale that is about right for a text that grows or shrinks: few, so that it is not drawn in every size.
float Rounded(float scale) { return std::exp2(std::ceil(std::log2(scale) * 3) / 3); }

// Must agree with AddPictures, which draws the icon one gap further in. An icon of 32 by 16 at
// size 100 takes 100 * (1.15 * 2 + 0.08) = 238.
float IconWidth(const Sprite& icon, float size) {
    return size * (iconHeight * icon.size.x / std::max(icon.size.y, 1.f) + 2 * iconGap);
}

// Canvas units of the object's own space.
float UnitsOf(const Text& text) { return text.object->Rect() ? 1 : unitsPerWorldUnit; }

Vector2 OnWholePixel(Vector2 world, const View& view) {
    // Pixels are counted from the lower left corner of the view along its own axes, so that this
    // also holds for a turned view.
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

float Lettering::NaturalWidth(const Text& text) {
    LayOut(text);
    return _naturalWidth;
}

Lettering::Frame Lettering::FrameOf(const Text& text) {
    const RectTransform* place = text.object->Rect();
    // Without a rect the text stands around its origin: an empty area, and the height in the
    // middle.
    if (!place) return {{}, text.width, int(text.align), int(TextHeight::Middle)};
    const Padding& margins = text.margins;
    Rect area = place->GetRect();
    area = {area.x + margins.left, area.y + margins.bottom, area.width - margins.left - margins.right,
            area.height - margins.bottom - margins.top};
    // A width of 0 means no line breaks, so a wrapping text in a rect without room gets 1 instead.
    return {area, text.wraps ? std::max(area.width, 1.f) : 0, int(text.align), int(text.height)};
}

bool Lettering::LayOut(const Text& text) {
    Frame frame = FrameOf(text);
    if (text.size == _size && frame == _frame && text.minSize == _minSize && text.richText == _isRich &&
        text.ellipsis == _ellipsis && text.GetText() == _text && text.font == _fontName)
        return false;
    // Tells whether the markup has to be read again, and must be asked before the old values are
    // overwritten. _ellipsis is still the old one here: if it was set, CutOff may have left _rich
    // shortened, even when nothing but the rect has changed.
    bool isOther = text.GetText() != _text || text.size != _size || text.richText != _isRich || _ellipsis;
    _text = text.GetText();
    _fontName = text.font;
    _size = text.size;
    _minSize = text.minSize;
    _frame = frame;
    _isRich = text.richText;
    _ellipsis = text.ellipsis;
    _font = Font::Find(_fontName);
    if (isOther) {
        if (_isRich && _text.find('<') != _text.npos) {
            _rich.Read(_text, _size);
        } else {
            // Without markup the text is one plain span.
            _rich.plain = _text;
            _rich.spans.assign(1, {});
            _rich.spans[0].end = _text.size();
        }
    }
    LayOut(1);
    // There is no area to fit into.
    if (!text.object->Rect()) return true;
    float share = Shrink();
    if (_ellipsis) CutOff(share);
    return true;
}

float Lettering::Shrink() {
    // A word broken in the middle counts as not fitting, so that the text shrinks until its words
    // stay whole, if the smallest size allows it.
    auto fits = [&] {
        return !_breaksWords && _extent.x <= _frame.area.width + slack &&
               _extent.y <= _frame.area.height + slack;
    };
    if (_minSize <= 0 || _minSize >= _size || fits()) return 1;
    constexpr int steps = 7;  // of halving: a hundredth of the size
    // Shares of the full size. From 20 to 40 the first try is 0.75, that is 30. The smallest size
    // is taken as fitting without a test.
    float fitting = _minSize / _size, tooLarge = 1;
    for (int i = 0; i < steps; ++i) {
        float share = (fitting + tooLarge) / 2;
        LayOut(share);
        (fits() ? fitting : tooLarge) = share;
    }
    // The last try may have been one that was too large, so the result is laid out again.
    LayOut(fitting);
    return fitting;
}

// Finds the longest beginning that fits with its "…". One line stays, however low the rect is.
void Lettering::CutOff(float share) {
    // Letters also mean that there is a font, which the next line uses.
    if (_letters.empty()) return;
    float height = std::max(_frame.area.height, _font->LineHeight() * _size * share);
    auto fits = [&] {
        // A text that doesn't wrap is judged by its width alone, since cutting letters off would
        // not make it lower.
        return _extent.x <= _frame.area.width + slack && (_frame.width == 0 || _extent.y <= height + slack);
    };
    if (fits()) return;
    const RichText whole = _rich;
    float naturalWidth = _naturalWidth;  // layouts still ask for room for all of it
    // The whole is known to be too long, and nothing but the "…" is taken as fitting. With 10
    // bytes, 5 is tried first, then 2 or 7. Each try shortens the whole anew, as _rich holds the
    // one before.
    size_t fitting = 0, tooLong = whole.plain.size();
    while (tooLong - fitting > 1) {
        size_t length = (fitting + tooLong) / 2;
        _rich = whole.Shortened(length);
        LayOut(share);
        (fits() ? fitting : tooLong) = length;
    }
    _rich = whole.Shortened(fitting);
    LayOut(share);
    _naturalWidth = naturalWidth;
}

void Lettering::LayOut(float share) {
    _letters.clear();
    _links.clear();
    _extent = {};
    _naturalWidth = 0;
    _breaksWords = false;
    _cacheVersion = 0;  // the pictures no longer fit
    if (!_font || _rich.plain.empty() || _size <= 0) return;

    static std::vector<Line> lines;  // kept for its memory
    lines.clear();
    const std::string& plain = _rich.plain;
    // Handed on from paragraph to paragraph, as the spans follow the text in order.
    size_t span = 0;
    // The end itself is allowed as a beginning, so that "a\n" gets a second, empty line.
    for (size_t begin = 0, end; begin <= plain.size(); begin = end + 1) {
        end = std::min(plain.find('\n', begin), plain.size());
        size_t first = _letters.size();
        float length = AddParagraph(begin, end, span, share);
        // The width without line breaks, taken before Break splits the paragraph.
        _naturalWidth = std::max(_naturalWidth, length);
        Break(first, length, lines);
    }
    Place(lines);
}

// Appends the letters between two places of the plain text, side by side, and returns their length.
float Lettering::AddParagraph(size_t begin, size_t end, size_t& span, float share) {
    static std::vector<Font::Letter> shaped;  // kept for its memory
    float pen = 0;
    while (begin < end) {
        while (span + 1 < _rich.spans.size() && _rich.spans[span].end <= begin) ++span;
        const TextSpan& look = _rich.spans[span];
        // A run ends with its span or with the paragraph, whichever comes first.
        size_t to = std::min(look.end, end);
        float size = (look.size > 0 ? look.size : _size) * share;
        if (look.icon) {
            _letters.push_back({_font, look.icon, 0, false, size, int(span), {pen, 0}});
            pen += IconWidth(*look.icon, size);
        } else {
            const Font* font = look.isBold ? Font::Find("bold") : _font;
            std::string_view words(&_rich.plain[begin], to - begin);
            shaped.clear();
            // Shape measures in shares of the letter size, so length and places are multiplied by
            // it.
            float length = font->Shape(words, shaped);
            for (const Font::Letter& letter : shaped)
                _letters.push_back({letter.font,
                                    nullptr,
                                    letter.glyph,
                                    words[letter.byte] == ' ',
                                    size,
                                    int(span),
                                    {pen + letter.x * size, letter.y * size}});
            pen += length * size;
        }
        begin = to;
    }
    return pen;
}

// Splits the letters of a paragraph where the width is exceeded: after a blank, or inside a word that is
// longer than a line.
void Lettering::Break(size_t first, float length, std::vector<Line>& lines) {
    constexpr float rounding = 0.01f;
    float width = _frame.width;
    // The letters keep counting from the beginning of the paragraph. A line notes where it starts
    // there, and Place takes that off.
    Line line{first, first, 0, 0, 0};
    size_t wordBegin = first;  // the last place for a break
    float wordFrom = 0, wordsTo = 0;
    for (size_t i = first; i < _letters.size(); ++i) {
        // A letter reaches to where the next one begins, the last one to the paragraph's end.
        float to = i + 1 < _letters.size() ? _letters[i + 1].at.x : length;
        if (_letters[i].isBlank) {
            // The line would end before this blank, so the blank doesn't count for its width, and
            // a blank itself doesn't start a new line.
            wordsTo = _letters[i].at.x;
            wordBegin = i + 1;
            wordFrom = to;
        } else if (width > 0 && to - line.from > width + rounding && i > line.begin) {
            // With a width of 100, a word to 60, a blank to 70 and a word to 130, the line ends at
            // 60 and the next begins at 70. Without a blank in the line it breaks before the
            // letter that is too much. The condition above leaves at least one letter in the line,
            // however narrow it is.
            bool hasWords = wordBegin > line.begin;
            _breaksWords = _breaksWords || !hasWords;
            line.end = hasWords ? wordBegin : i;
            line.to = hasWords ? wordsTo : _letters[i].at.x;
            lines.push_back(line);
            line.begin = wordBegin = line.end;
            line.from = wordFrom = hasWords ? wordFrom : _letters[i].at.x;
        }
    }
    line.end = _letters.size();
    line.to = length;
    // Only if the paragraph was broken; otherwise the line at the back would belong to another
    // one.
    if (line.begin > first) KeepCompany(lines.back(), line);
    // Also for an empty paragraph, which takes up a line.
    lines.push_back(line);
}

// A last word that would stand alone takes the one before it along, if both together are no longer than the
// line that they leave.
void Lettering::KeepCompany(Line& before, Line& last) const {
    auto back = [&](size_t to, bool overBlanks) {
        while (to > before.begin && _letters[to - 1].isBlank == overBlanks) --to;
        return to;
    };
    // The beginning of the last word in the line before, and the end of what stands ahead of it.
    // From "the quick brown" and "fox" this makes "the quick" and "brown fox".
    const size_t word = back(back(before.end, true), false), gap = back(word, true);
    const float from = _letters[word].at.x;
    // It also stays if the line before would be left empty.
    if (gap == before.begin || last.to - from > before.to - before.from) return;
    // A blank in the last line is taken to mean that the word has company already.
    if (std::ranges::any_of(std::span(_letters).subspan(last.begin), &Letter::isBlank)) return;
    before.end = last.begin = word;
    before.to = _letters[gap].at.x;
    last.from = from;
}

void Lettering::Place(const std::vector<Line>& lines) {
    // A line is as high as its largest letter needs; an empty one takes the text's size.
    auto sizeOf = [&](const Line& line) {
        float size = 0;
        for (size_t i = line.begin; i < line.end; ++i) size = std::max(size, _letters[i].size);
        return size > 0 ? size : _size;
    };
    float height = 0;
    for (const Line& line : lines) height += _font->LineHeight() * sizeOf(line);

    const Rect& area = _frame.area;
    // The point of the area to which lines are aligned: its left edge, middle or right edge for 0,
    // 1 and 2. Below, the same share of a line's length is taken off: in a width of 200 a line of
    // 80 in the middle starts at 100 - 40 = 60.
    float left = area.x + area.width * float(_frame.align) / 2;
    // In the same way 0 puts the block at the upper edge, 1 in the middle and 2 at the lower edge.
    float top = area.y + area.height - (area.height - height) * float(_frame.height) / 2;
    for (const Line& line : lines) {
        float size = sizeOf(line), lineHeight = _font->LineHeight() * size;
        float length = line.to - line.from;
        float start = left - length * float(_frame.align) / 2 - line.from;
        // Capitals and digits have their middle in the middle of the line.
        float baseline = top - lineHeight / 2 - _font->CapitalHeight() / 2 * size;
        for (size_t i = line.begin; i < line.end; ++i) {
            int link = _rich.spans[size_t(_letters[i].span)].link;
            float from = start + _letters[i].at.x;
            if (link >= 0) {
                // The next letter has not been moved yet, so its place still counts from the
                // paragraph's beginning, as start expects. Going backwards would break this.
                float to = start + (i + 1 < line.end ? _letters[i + 1].at.x : line.to);
                _links.push_back({{from, top - lineHeight, to - from, lineHeight}, link});
            }
            _letters[i].at = {from, _letters[i].at.y + baseline};
        }
        _extent.x = std::max(_extent.x, length);
        top -= lineHeight;
    }
    _extent.y = height;
}

std::string Lettering::LinkAt(const Text& text, Vector2 local) {
    LayOut(text);
    // The areas are in canvas units, so the point is brought to these first. Where no link lies,
    // the result is empty.
    for (const LinkArea& link : _links)
        if (link.area.Contains(local * UnitsOf(text))) return _rich.links[size_t(link.link)];
    return {};
}

void Lettering::AddPictures(Part part, Vector2 offset, float outline, float blur, float scale) {
    for (const Letter& letter : _letters) {
        Vector2 pen = (letter.at + offset) * scale;
        if (letter.icon) {
            // Icons have neither rim nor shadow.
            if (part != Part::Letter) continue;
            float height = letter.size * iconHeight * scale;
            // Centres the icon on the capitals: with a capital height of 0.7 at size 100 the
            // middle is at 35, and an icon of 115 begins 22.5 below the baseline.
            float middle = letter.font->CapitalHeight() / 2 * letter.size * scale;
            Vector2 size{height * letter.icon->size.x / std::max(letter.icon->size.y, 1.f), height};
            Vector2 corner = pen + Vector2{iconGap * letter.size * scale, middle - height / 2};
            _pictures.push_back({nullptr, letter.icon, corner, size, part, letter.span});
            continue;
        }
        GlyphStyle style{letter.size * scale, outline * scale, blur * scale, 0};
        float steps = style.size < subpixelSize ? 4 : 2;
        // At 4 steps, 10.3 becomes 10.25: the glyph is drawn with a shift of 0.25 and put at pixel
        // 10. The few steps keep down the number of pictures in the cache.
        float x = std::round(pen.x * steps) / steps;
        style.shift = x - std::floor(x);
        const Glyph* glyph = GlyphCache::Find(*letter.font, letter.glyph, style);
        // A glyph without a texture has nothing to show.
        if (glyph->texture)
            _pictures.push_back({glyph, nullptr, Vector2{std::floor(x), std::round(pen.y)} + glyph->corner,
                                 glyph->size, part, letter.span});
    }
}

void Lettering::FindPictures(const Text& text, float scale) {
    if (_cacheVersion == GlyphCache::Version() && scale == _scale && text.outline == _outline &&
        text.shadow == _shadow && text.shadowBlur == _blur)
        return;
    // Noted before the glyphs are fetched: should fetching change the version, the next call sees
    // the difference and starts over.
    _cacheVersion = GlyphCache::Version();
    _scale = scale;
    _outline = text.outline;
    _shadow = text.shadow;
    _blur = text.shadowBlur;
    _pictures.clear();
    // Later pictures cover earlier ones, so the letters come last.
    if (_shadow != Vector2{}) AddPictures(Part::Shadow, _shadow, _outline, _blur, scale);
    if (_outline > 0) AddPictures(Part::Outline, {}, _outline, 0, scale);
    AddPictures(Part::Letter, {}, 0, 0, scale);
}

bool Lettering::HasChanged(const Text& text, const View& view) {
    // LayOut stands first so that it runs in any case; Populate relies on its letters.
    bool isOther = LayOut(text) || _cacheVersion != GlyphCache::Version() || view.pixel != _lastPixel ||
                   text.outline != _outline || text.shadow != _shadow || text.shadowBlur != _blur ||
                   text.outlineColor != _outlineColor || text.shadowColor != _shadowColor;
    // Under a camera that slides along, the letters may stand between pixels until it rests.
    bool rests = view.center == _seenCenter;
    _seenCenter = view.center;
    // After a slide the first frame at rest draws the text at its new place, still unsettled. The
    // next one draws it again, and as nothing has moved Populate puts it on whole pixels. After
    // that it is left alone.
    return isOther || (rests && (!_isSettled || view.center != _lastCenter));
}

void Lettering::Populate(const Text& text, Quads& quads, Color color, const View& view) {
    _outlineColor = text.outlineColor;
    _shadowColor = text.shadowColor;
    const Matrix& place = text.object->ToWorld();
    float units = UnitsOf(text);
    Vector2 across = place.x, along = place.y;
    // With a view pixel of 0.5 and an unscaled object in a rect, a canvas unit covers 2 pixels.
    float scale = along.Length() / units / view.pixel;  // pixels of a canvas unit
    // These comparisons need the values of the last call, which are overwritten right after.
    bool keepsSize = std::abs(scale - _lastScale) <= scale * 1e-4f;
    bool keepsPlace = keepsSize && _lastPlace == text.object->PlaceVersion() && _lastCenter == view.center;
    _lastScale = scale;
    _lastPixel = view.pixel;
    _lastPlace = text.object->PlaceVersion();
    _lastCenter = view.center;
    _isSettled = keepsPlace;
    if (_letters.empty() || _size * scale < 1) {  // or too small to be seen
        // LayOut has set it to 0; left so, HasChanged would report a change in each frame.
        _cacheVersion = GlyphCache::Version();
        _scale = -1;  // there are no pictures
        return;
    }
    // Then the old scale is passed on exactly, since FindPictures compares with ==.
    bool isStillSharp = std::abs(scale - _scale) < scale * 1e-4f;
    // A steady size gets pictures of its own. A changing one takes the next step upwards, a third
    // of an octave apart: 1.1 becomes 1.26, so that pictures are made smaller rather than larger.
    float pictureScale = isStillSharp ? _scale : keepsSize ? scale : Rounded(scale);
    // Limits the pictures to the largest size: a text of size 100 is drawn at a scale of 6 at
    // most.
    FindPictures(text, std::min(pictureScale, largestSize / _size));

    // A text at rest stands on whole pixels.
    Vector2 shift;  // in the object's own space
    // Just for a text that stands upright in the view, since a turned one has no rows of pixels to
    // line up with.
    if (keepsPlace && Dot(across.Normalized(), view.right) > 0.9999f) {
        // The divisor is the length of one of the object's units in the world, so the way to the
        // whole pixel comes out in the object's space.
        Vector2 moved =
            (OnWholePixel(place.origin, view) - Vector2(place.origin)) / (view.pixel * scale * units);
        shift = {Dot(moved, view.right), Dot(moved, view.Up())};
    }

    Color tint = text.Tint();
    // Rim and shadow lie under the letters, too, and would soil them while a text fades. So they go first.
    const float behind = color.a * color.a * color.a;
    // At half opacity a rim has an eighth of its own. Icons take the tint but not the text's
    // colour, and a span with a colour of its own is tinted, too.
    auto colorOf = [&](const Picture& picture) {
        if (picture.part == Part::Shadow) return text.shadowColor.WithAlpha(text.shadowColor.a * behind);
        if (picture.part == Part::Outline) return text.outlineColor.WithAlpha(text.outlineColor.a * behind);
        if (picture.icon) return Color{tint.r, tint.g, tint.b, color.a};
        const auto& own = _rich.spans[size_t(picture.span)].color;
        return own ? Color{own->r * tint.r, own->g * tint.g, own->b * tint.b, own->a * color.a} : color;
    };
    // Taken from the scale of the pictures, not from that of the text, so that stepped or limited
    // pictures still come out in the right size.
    float unit = 1 / (_scale * units);  // of a pixel, in the object's own space
    for (const Picture& picture : _pictures) {
        const Rect& source = picture.icon ? picture.icon->source : picture.glyph->source;
        Vector2 low = picture.corner * unit + shift, high = low + picture.size * unit;
        Pixel packed = PackColor(colorOf(picture), text.material);
        Quads::Vertex* v = quads.Add(picture.icon ? picture.icon->texture : picture.glyph->texture);
        // The texture's rows run downwards while the object's y runs upwards, so the lower corners
        // take the far edge of the source.
        v[0] = {low, {source.x, source.y + source.height}, packed};
        v[1] = {{high.x, low.y}, {source.x + source.width, source.y + source.height}, packed};
        v[2] = {{low.x, high.y}, {source.x, source.y}, packed};
        v[3] = {high, {source.x + source.width, source.y}, packed};
    }
}
