#include "engine/draw/font.h"
#include <hb-ot.h>
#include <hb.h>
#include <filesystem>
#include <map>
#include "engine/app/app.h"
#include "base/log.h"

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
    _em = float(hb_face_get_upem(face));
    hb_face_destroy(face);
    hb_blob_destroy(blob);

    hb_font_extents_t extents{};
    hb_font_get_h_extents(_font, &extents);
    _lineHeight = float(extents.ascender - extents.descender + extents.line_gap) / _em;
    hb_position_t capital = 0;
    if (!hb_ot_metrics_get_position(_font, HB_OT_METRICS_TAG_CAP_HEIGHT, &capital))
        capital = extents.ascender * 7 / 10;
    _capitalHeight = float(capital) / _em;
}

float Font::Shape(std::string_view line, std::vector<Letter>& letters) const {
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf8(buffer, line.data(), int(line.size()), 0, int(line.size()));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(_font, buffer, nullptr, 0);
    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    hb_position_t pen = 0;
    for (unsigned i = 0; i < count; ++i) {
        letters.push_back({infos[i].codepoint, infos[i].cluster, float(pen + positions[i].x_offset) / _em,
                           float(positions[i].y_offset) / _em});
        pen += positions[i].x_advance;
    }
    return float(pen) / _em;
}
