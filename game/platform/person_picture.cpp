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

// A wall whose right half mirrors the left.
bool IsBrick(const std::string& digest, int x, int y) {
    if (x < 0 || y < 0 || x % cellSize < gap || y % cellSize < gap) return false;
    int column = x / cellSize, row = y / cellSize;
    return column < cells && row < cells &&
           digest[size_t(row * cells + std::min(column, cells - 1 - column))] & 1;
}

const Sprite* Draw(const std::string& digest) {
    const Colors& colors = palettes[uint8_t(digest.back()) % std::size(palettes)];
    Texture* texture = Texture::Create(size, size);
    constexpr float radius = size / 2.f;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            Pixel pixel =
                IsBrick(digest, x - margin + gap / 2, y - margin + gap / 2) ? colors.brick : colors.ground;
            float inside = radius - std::hypot(float(x) + 0.5f - radius, float(y) + 0.5f - radius);
            pixel.a = uint8_t(255 * std::clamp(inside, 0.f, 1.f));
            texture->Write()[size_t(y * size + x)] = pixel;
        }
    texture->Upload();
    return Sprite::From(texture);
}
}  // namespace

const Sprite* PersonPicture(const std::string& personId) {
    static std::map<std::string, const Sprite*> pictures;
    const Sprite*& picture = pictures[personId];
    if (!picture) picture = Draw(Sha256(personId));
    return picture;
}
