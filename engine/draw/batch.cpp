#include "engine/draw/batch.h"
#include <algorithm>
#include <cmath>
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"

namespace {
constexpr float unitsPerWorldUnit = 100;
constexpr size_t usualQuads = 8192;  // more than a busy frame has, so that its list needn't grow

uint8_t ToByte(float share) { return uint8_t(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

struct Cut {
    float place, source;
};

// Where the three parts of a sliced picture begin and end along one axis. When there is no room for the
// borders, they shrink.
void Slice(Cut (&cuts)[4], float from, float length, float sourceFrom, float sourceLength, float borderFrom,
           float borderTo, float size) {
    float direction = length < 0 ? -1.0f : 1.0f;
    float borders = (borderFrom + borderTo) / unitsPerWorldUnit;
    float fit = borders > std::abs(length) ? std::abs(length) / borders : 1;
    float scale = direction * fit / unitsPerWorldUnit;
    cuts[0] = {from, sourceFrom};
    cuts[1] = {from + borderFrom * scale, sourceFrom + sourceLength * borderFrom / size};
    cuts[2] = {from + length - borderTo * scale, sourceFrom + sourceLength * (1 - borderTo / size)};
    cuts[3] = {from + length, sourceFrom + sourceLength};
}
}  // namespace

Pixel PackColor(Color color, const Material* material) {
    float alpha = std::clamp(color.a, 0.0f, 1.0f);
    bool adds = material && material->blend == BlendMode::Add;
    return {ToByte(color.r * alpha), ToByte(color.g * alpha), ToByte(color.b * alpha),
            adds ? uint8_t(0) : ToByte(alpha)};
}

void Batch::Begin(const View& view) {
    _view = view;
    _vertices.clear();
    _vertices.reserve(usualQuads * 4);
    _runs.clear();
    Vector2 across = view.right * view.halfSize.x, along = view.Up() * view.halfSize.y;
    Vector2 reach{std::abs(across.x) + std::abs(along.x), std::abs(across.y) + std::abs(along.y)};
    _lowest = view.center - reach;
    _highest = view.center + reach;
}

Batch::Vertex* Batch::Add(const Texture* texture, size_t quads) {
    size_t first = _vertices.size();
    if (_runs.empty() || _runs.back().texture != texture) _runs.push_back({texture, first / 4});
    _vertices.resize(first + quads * 4);
    return &_vertices[first];
}

void Batch::AddSprite(const Sprite& sprite, const Matrix& space, Rect area, Color color,
                      const Material* material, bool sliced) {
    Vector2 across = Vector2(space.x) * area.width, along = Vector2(space.y) * area.height;
    Vector2 corner = space.Point({area.x, area.y});
    Vector2 corners[4] = {corner, corner + across, corner + along, corner + across + along};
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    if (color.a <= 0 || !Sees({left, bottom}, {right, top})) return;

    Pixel packed = PackColor(color, material);
    const Rect& source = sprite.source;
    const auto& border = sprite.border;
    sliced = sliced && border.left + border.bottom + border.right + border.top > 0;
    if (!sliced) {
        Vertex* v = Add(sprite.texture);
        float sourceRight = source.x + source.width, sourceBottom = source.y + source.height;
        v[0] = {corners[0], {source.x, sourceBottom}, packed};
        v[1] = {corners[1], {sourceRight, sourceBottom}, packed};
        v[2] = {corners[2], {source.x, source.y}, packed};
        v[3] = {corners[3], {sourceRight, source.y}, packed};
        return;
    }
    Cut columns[4], rows[4];
    Slice(columns, area.x, area.width, source.x, source.width, border.left, border.right, sprite.size.x);
    Slice(rows, area.y, area.height, source.y + source.height, -source.height, border.bottom, border.top,
          sprite.size.y);
    Vertex* v = Add(sprite.texture, 9);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            for (int i = 0; i < 4; ++i) {
                const Cut &x = columns[column + i % 2], &y = rows[row + i / 2];
                *v++ = {space.Point({x.place, y.place}), {x.source, y.source}, packed};
            }
}
