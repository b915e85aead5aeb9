/*
 * Draws a round picture for a person from the digest of his id, so the same id gives the same
 * picture in every run. PersonPicture looks in the map first and draws only what is missing; Draw
 * picks the colours, lays the bricks and cuts out the disc.
 */
#include "platform/person_picture.h"
#include <algorithm>
#include <cmath>
#include <map>
#include "base/codec/digest.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"

namespace {
constexpr int size = 200, cellSize = 28, gap = 3;  // pixels
constexpr int cells = 5;                           // across and down
constexpr int margin = (size - cells * cellSize) / 2;

struct Colors {
    Pixel ground, brick;
};
constexpr Colors palettes[] = {{{20, 82, 184}, {169, 226, 255}}, {{173, 28, 66}, {255, 194, 179}},
                               {{201, 106, 8}, {255, 246, 184}}, {{21, 128, 56}, {220, 255, 176}},
                               {{85, 32, 168}, {236, 201, 255}}, {{12, 120, 132}, {176, 255, 240}}};

std::map<std::string, const Sprite*> pictures;  // by id

// The alpha of each pixel. It is the same for all, and dearer than the rest of a picture.
std::vector<uint8_t> Disc() {
    constexpr float radius = size / 2.f;
    std::vector<uint8_t> alphas;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Distance from the pixel's centre to the circle's edge, positive inside. Clamping it
            // to 0..1 softens the edge over one pixel: 0.5 inside gives an alpha of 127.
            float inside = radius - std::hypot(float(x) + 0.5f - radius, float(y) + 0.5f - radius);
            alphas.push_back(uint8_t(255 * std::clamp(inside, 0.f, 1.f)));
        }
    return alphas;
}

// A wall whose right half mirrors the left.
const Sprite* Draw(const std::string& digest) {
    static const std::vector<uint8_t> disc = Disc();
    // The margin is 30, so start is 30 + 3 - 1 = 32 and a brick is 25 wide. The last one begins at
    // 32 + 4 * 28 = 144 and ends before 169, which leaves 32 pixels on one side and 31 on the
    // other.
    constexpr int start = margin + gap - gap / 2, brickSize = cellSize - gap;
    const Colors& colors = palettes[uint8_t(digest.back()) % std::size(palettes)];
    Texture* texture = Texture::Create(size, size);
    std::span<Pixel> pixels = texture->Write();
    std::ranges::fill(pixels, colors.ground);
    for (int row = 0; row < cells; ++row)
        for (int column = 0; column < cells; ++column) {
            // Columns 0 to 4 read offsets 0, 1, 2, 1, 0, which makes the mirror. The highest index
            // is 4 * 5 + 2 = 22, so the digest needs at least 23 characters.
            if (!(digest[size_t(row * cells + std::min(column, cells - 1 - column))] & 1)) continue;
            const int left = start + column * cellSize, top = start + row * cellSize;
            for (int y = top; y < top + brickSize; ++y)
                std::fill_n(pixels.begin() + y * size + left, brickSize, colors.brick);
        }
    // Last, because the fills above overwrite whole pixels, alpha included.
    for (size_t i = 0; i < pixels.size(); ++i) pixels[i].a = disc[i];
    texture->Upload();
    return Sprite::From(texture);
}
}  // namespace

const Sprite* PersonPicture(const std::string& personId) {
    // A reference into the map: a new id gets a null entry, which the next line fills in place.
    const Sprite*& picture = pictures[personId];
    if (!picture) picture = Draw(Sha256(personId));
    return picture;
}

bool IsPersonPictureDrawn(const std::string& personId) { return pictures.contains(personId); }
