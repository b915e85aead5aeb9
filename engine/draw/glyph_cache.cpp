/*
 * Draws letters with FreeType, packs them into texture pages and remembers where they lie. Find
 * looks up the key; for a new one it takes the mask from the previous generation or draws it, and
 * Place copies it onto a shelf of a page. BeginFrame throws all places away once too many pages
 * are in use and raises the version. Pointers from Find hold until then, since an unordered_map
 * doesn't move its elements when it grows.
 */
#include "engine/draw/glyph_cache.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>
#include "base/log.h"
#include "engine/app/input.h"
#include "engine/draw/font.h"
#include "engine/draw/texture.h"

namespace {
constexpr int pageSize = 512;  // a new page of 1024 holds up a frame
constexpr size_t fewestPages = 8;
constexpr size_t mostScreens = 4;  // a larger window has larger letters, and keeps so many times its pixels
constexpr int gap = 1;             // pixels between letters
constexpr int shelfStep = 8;

struct Key {
    const Font* font;
    uint32_t glyph;
    uint16_t size, outline, blur, shift;  // in 64ths of a pixel
    bool operator==(const Key&) const = default;
};
struct Hash {
    size_t operator()(const Key& key) const {
        size_t hash = std::hash<const Font*>()(key.font) ^ key.glyph;
        // Multiplying between the parts keeps an outline of 64 without blur apart from a blur of
        // 64 without outline.
        for (size_t part : {key.size, key.outline, key.blur, key.shift}) hash = hash * 1000003 ^ part;
        return hash;
    }
};

// Letters of similar height stand side by side.
struct Shelf {
    Texture* page;
    // The height includes the gap and is rounded up; end is where the next letter starts.
    int y, height, end;
};

std::unordered_map<Key, Glyph, Hash> glyphs;
std::vector<Texture*> pages;
std::vector<Shelf> shelves;
// Pages outlive a fresh start, so this may be less than pages.size().
size_t usedPages;
int pageEnd;  // where the next shelf of the last page begins
uint32_t version = 1;

// Sizes that round to the same 64th share a picture: 12.3 pixels become 787. Negative values
// become 0, and anything from about 1024 pixels up becomes 65535.
uint16_t In64ths(float pixels) { return uint16_t(std::clamp(pixels * 64 + 0.5f, 0.0f, 65535.0f)); }

FT_Face FindFace(const Font& font) {
    static FT_Library library = [] {
        FT_Library created = nullptr;
        if (FT_Init_FreeType(&created) != 0) LogError("Letters can't be drawn");
        return created;
    }();
    static std::map<std::string, FT_Face> faces;
    // A file that fails leaves a null face here, so it is tried and logged once.
    auto [at, isNew] = faces.try_emplace(font.File());
    if (isNew && FT_New_Face(library, font.File().c_str(), 0, &at->second) != 0)
        LogError("The font ", font.File(), " can't be used");
    return at->second;
}

// A letter's coverage, 0 to 255.
struct Mask {
    // The upper left corner as seen from the pen position, with top counting upwards, while the
    // rows of coverage run downwards.
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<uint8_t> coverage;
};

// Drawing all letters of a screen again would hold up a frame, so their masks outlast the pages once.
std::unordered_map<Key, Mask, Hash> masks, olderMasks;

Mask ToMask(FT_Glyph letter, const Key& key) {
    FT_Vector shift{key.shift, 0};
    Mask mask;
    // This leaves the caller's glyph alone and points the local `letter` to a new bitmap glyph,
    // which is the one freed below.
    if (FT_Glyph_To_Bitmap(&letter, FT_RENDER_MODE_NORMAL, &shift, false) != 0) return mask;
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(letter);
    const FT_Bitmap& bitmap = drawn->bitmap;
    mask = {drawn->left, drawn->top, int(bitmap.width), int(bitmap.rows), {}};
    for (int y = 0; y < mask.height; ++y) {
        // A row in the bitmap may be longer than its width, so rows are copied one by one.
        const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
        mask.coverage.insert(mask.coverage.end(), row, row + mask.width);
    }
    FT_Done_Glyph(letter);
    return mask;
}

Mask DrawBorder(FT_Glyph letter, const Key& key, int thickness, bool isInside) {
    FT_Stroker stroker;
    FT_Stroker_New(letter->library, &stroker);
    FT_Stroker_Set(stroker, thickness, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    Mask mask;
    // One border, filled, is the letter grown by the thickness, or shrunk by it when inside. If
    // this fails, `letter` is still the caller's and must not be freed here.
    if (FT_Glyph_StrokeBorder(&letter, stroker, isInside, false) == 0) {
        mask = ToMask(letter, key);
        FT_Done_Glyph(letter);
    }
    FT_Stroker_Done(stroker);
    return mask;
}

void Subtract(Mask& from, const Mask& mask) {
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x) {
            // Both masks are lined up by the pen position: with left at -2 in `from` and 1 in
            // `mask`, column 0 falls on column 3.
            int toX = mask.left + x - from.left, toY = from.top - mask.top + y;
            if (toX < 0 || toY < 0 || toX >= from.width || toY >= from.height) continue;
            uint8_t& coverage = from.coverage[size_t(toY * from.width + toX)];
            coverage = uint8_t(coverage - std::min(coverage, mask.coverage[size_t(y * mask.width + x)]));
        }
}

Mask DrawLetter(const Key& key) {
    FT_Face face = FindFace(*key.font);
    if (!face) return {};
    // A resolution of 0 means 72 dpi, where a point is a pixel, so 20 pixels are passed as 1280.
    FT_Set_Char_Size(face, 0, key.size, 0, 0);
    FT_Glyph letter;
    // The number is a glyph index, as HarfBuzz gives it, not a code point. Embedded bitmaps are
    // refused because the stroker needs an outline.
    if (FT_Load_Glyph(face, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(face->glyph, &letter) != 0)
        return {};
    Mask mask;
    if (!key.outline) {
        mask = ToMask(letter, key);
    } else {
        mask = DrawBorder(letter, key, key.outline, false);
        // Nothing lies under the letter itself, where it would darken a text that fades. The rims overlap by
        // a pixel, so that no light comes through between them.
        if (!key.blur) Subtract(mask, DrawBorder(letter, key, 64, true));
    }
    FT_Done_Glyph(letter);
    return mask;
}

// Three averages over a neighbourhood come close to a soft round blur.
void Blur(Mask& mask, float pixels) {
    // Each of the three passes spreads the coverage by `reach`, so the margin holds all of it. A
    // blur of 4 pixels gives a reach of 2, averages over 5 pixels and a margin of 6. The mask must
    // not be empty.
    int reach = std::max(1, int(std::lround(pixels / 2))), margin = reach * 3;
    Mask soft{mask.left - margin, mask.top + margin, mask.width + 2 * margin, mask.height + 2 * margin, {}};
    soft.coverage.resize(size_t(soft.width) * size_t(soft.height));
    for (int y = 0; y < mask.height; ++y)
        std::copy_n(&mask.coverage[size_t(y * mask.width)], mask.width,
                    &soft.coverage[size_t((y + margin) * soft.width + margin)]);
    std::vector<uint8_t> line(size_t(std::max(soft.width, soft.height)));
    auto average = [&](uint8_t* first, int count, int step) {
        // The results overwrite the row or column, so the sums read from a copy.
        for (int i = 0; i < count; ++i) line[size_t(i)] = first[i * step];
        int sum = 0;
        // A running sum: with a reach of 1, step -1 adds pixel 0, step 0 adds pixel 1 and writes
        // the first result, and step 2 adds pixel 3 and drops pixel 0. What lies beyond the ends
        // counts as 0.
        for (int i = -reach; i < count; ++i) {
            if (i + reach < count) sum += line[size_t(i + reach)];
            if (i - reach - 1 >= 0) sum -= line[size_t(i - reach - 1)];
            if (i >= 0) first[i * step] = uint8_t(sum / (2 * reach + 1));
        }
    };
    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < soft.height; ++y) average(&soft.coverage[size_t(y * soft.width)], soft.width, 1);
        for (int x = 0; x < soft.width; ++x) average(&soft.coverage[size_t(x)], soft.height, soft.width);
    }
    mask = std::move(soft);
}

Shelf* FindShelf(int width, int height) {
    // Adds the gap and rounds up to a multiple of 8: 15 becomes 16, and 16 becomes 24. Few
    // distinct heights let more letters share a shelf.
    height = (height + gap + shelfStep - 1) / shelfStep * shelfStep;
    width += gap;
    if (width > pageSize || height > pageSize) return nullptr;
    for (Shelf& shelf : shelves)
        if (shelf.height == height && shelf.end + width <= pageSize) return &shelf;
    // New shelves go on the last used page alone. Pages left from before a fresh start are taken
    // again before another is created.
    if (usedPages == 0 || pageEnd + height > pageSize) {
        if (usedPages == pages.size()) pages.push_back(Texture::CreateLettering(pageSize, pageSize));
        ++usedPages;
        pageEnd = 0;
    }
    shelves.push_back({pages[usedPages - 1], pageEnd, height, 0});
    pageEnd += height;
    // The pointer holds until the next shelf is added, so it must be used at once.
    return &shelves.back();
}

Glyph Place(const Mask& mask) {
    // A blank, a failed letter and one too large for a page get a glyph without a texture, which
    // is remembered like the others.
    Shelf* shelf = mask.coverage.empty() ? nullptr : FindShelf(mask.width, mask.height);
    if (!shelf) return {};
    for (int y = 0; y < mask.height; ++y) {
        Pixel* to = &shelf->page->Write()[size_t((shelf->y + y) * pageSize + shelf->end)];
        for (int x = 0; x < mask.width; ++x)
            to[x] = {255, 255, 255, mask.coverage[size_t(y * mask.width + x)]};
    }
    shelf->page->Upload(shelf->y, shelf->y + shelf->height);
    Vector2 size{float(mask.width), float(mask.height)};
    // The source counts in shares of the page: pixel 128 of 512 is 0.25. The corner is the lower
    // left: a top of 9 and a height of 12 put it 3 pixels below the baseline.
    Glyph glyph{
        shelf->page,
        {float(shelf->end) / pageSize, float(shelf->y) / pageSize, size.x / pageSize, size.y / pageSize},
        {float(mask.left), float(mask.top - mask.height)},
        size};
    shelf->end += mask.width + gap;
    return glyph;
}
}  // namespace

const Glyph* GlyphCache::Find(const Font& font, uint32_t glyph, const GlyphStyle& style) {
    Key key{
        &font, glyph, In64ths(style.size), In64ths(style.outline), In64ths(style.blur), In64ths(style.shift)};
    auto [at, isNew] = glyphs.try_emplace(key);
    if (isNew) {
        Mask& mask = masks[key];
        // A mask still in use moves to the present generation; the rest are dropped at the next
        // fresh start.
        if (auto older = olderMasks.extract(key)) {
            mask = std::move(older.mapped());
        } else {
            mask = DrawLetter(key);
            if (key.blur && !mask.coverage.empty()) Blur(mask, style.blur);
        }
        at->second = Place(mask);
    }
    return &at->second;
}

uint32_t GlyphCache::Version() { return version; }

void GlyphCache::BeginFrame() {
    const size_t screen = size_t(Input::ScreenWidth()) * size_t(Input::ScreenHeight());
    // A screen of 1920 by 1080 allows 31 pages, and one of 800 by 600 comes to 7, so the minimum
    // of 8 holds.
    if (usedPages < std::max(fewestPages, mostScreens * screen / (pageSize * pageSize))) return;
    // Otherwise old letters would show in the gaps between the new ones.
    for (Texture* page : pages) std::fill(page->Write().begin(), page->Write().end(), Pixel());
    olderMasks = std::exchange(masks, {});
    glyphs.clear();
    shelves.clear();
    usedPages = 0;
    ++version;
}
