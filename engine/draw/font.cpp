/*
 * Loads fonts by name and lets HarfBuzz turn lines of text into glyphs with positions in ems. Find
 * keeps one entry for each name, failures included. Shape cuts a line into runs for this font or
 * its fallback, and ShapeRun appends the letters of a run and passes the pen on to the next. Both
 * reuse static buffers, so lines have to be shaped one at a time.
 */
#include "engine/draw/font.h"
#include <hb-ot.h>
#include <hb.h>
#include <filesystem>
#include <map>
#include "base/log.h"
#include "engine/app/app.h"

namespace {
constexpr std::string_view usualFont = "bold";
// Never freed: texts may outlive any order of destruction.
auto& fonts = *new std::map<std::string, const Font*, std::less<>>;
}  // namespace

const Font* Font::Find(std::string_view name) {
    if (auto at = fonts.find(name); at != fonts.end()) return at->second;
    std::string file = App::ContentFolder() + "/fonts/" + std::string(name) + ".ttf";
    if (std::filesystem::exists(file)) return fonts.emplace(name, new Font(file)).first->second;
    LogError("There is no font ", file);
    const Font* standIn = name == usualFont ? nullptr : Find(usualFont);
    fonts.emplace(name, standIn);
    return standIn;
}

Font::Font(std::string file) : _file(std::move(file)) {
    hb_blob_t* blob = hb_blob_create_from_file(_file.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    _font = hb_font_create(face);
    // A new HarfBuzz font is scaled to its units per em, so dividing by them gives ems: an advance
    // of 500 of 1000 units is 0.5.
    _em = float(hb_face_get_upem(face));
    // The font holds on to the face, and the face to the blob, so our own references can go.
    hb_face_destroy(face);
    hb_blob_destroy(blob);

    hb_font_extents_t extents{};
    hb_font_get_h_extents(_font, &extents);
    // The descender is negative: 900, -200 and a gap of 0 at 1000 units make 1.1.
    _lineHeight = float(extents.ascender - extents.descender + extents.line_gap) / _em;
    hb_position_t capital = 0;
    if (!hb_ot_metrics_get_position(_font, HB_OT_METRICS_TAG_CAP_HEIGHT, &capital))
        capital = extents.ascender * 7 / 10;
    _capitalHeight = float(capital) / _em;

    std::string fallback = std::filesystem::path(_file).replace_extension().string() + "_fallback.ttf";
    if (std::filesystem::exists(fallback)) _fallback = new Font(fallback);
}

bool Font::Has(uint32_t codePoint) const {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(_font, codePoint, &glyph);
}

float Font::Shape(std::string_view line, std::vector<Letter>& letters) const {
    static hb_buffer_t* decoded = hb_buffer_create();
    // This buffer is decoded but not shaped, so its infos still hold code points, and their
    // clusters are byte offsets in the line.
    hb_buffer_clear_contents(decoded);
    hb_buffer_add_utf8(decoded, line.data(), int(line.size()), 0, int(line.size()));
    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(decoded, &count);

    const Font* font = this;
    size_t begin = 0;
    float pen = 0;
    for (unsigned i = 0; _fallback && i < count; ++i) {
        // A foreign word stays in one font, also where this one has a few of its letters.
        uint32_t codePoint = infos[i].codepoint;
        bool isForeign = codePoint > 0x7f && (font != this || !Has(codePoint)) && _fallback->Has(codePoint);
        const Font* next = isForeign ? _fallback : this;
        if (next == font) continue;
        // With a fallback for Cyrillic, "a Ж b" becomes the bytes 0 to 2, 2 to 4 and 4 to 6: the
        // space is ASCII and leads back to this font. A line that starts with a foreign letter
        // first shapes an empty run, which adds nothing.
        pen = font->ShapeRun(line, begin, infos[i].cluster, pen, letters);
        begin = infos[i].cluster;
        font = next;
    }
    return font->ShapeRun(line, begin, line.size(), pen, letters);
}

// Returns where the pen stands afterwards.
float Font::ShapeRun(std::string_view line, size_t begin, size_t end, float pen,
                     std::vector<Letter>& letters) const {
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole line as context and shapes the part from begin to end. The clusters
    // thus count from the start of the line, as Letter::byte needs.
    hb_buffer_add_utf8(buffer, line.data(), int(line.size()), unsigned(begin), int(end - begin));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(_font, buffer, nullptr, 0);
    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    hb_position_t way = 0;
    for (unsigned i = 0; i < count; ++i) {
        letters.push_back({this, infos[i].codepoint, infos[i].cluster,
                           pen + float(way + positions[i].x_offset) / _em,
                           float(positions[i].y_offset) / _em});
        // The offsets move a single letter; the pen follows the advances alone.
        way += positions[i].x_advance;
    }
    return pen + float(way) / _em;
}
