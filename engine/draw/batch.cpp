/*
 * Gathers sprites and ready-made quads into one list of vertices for a view, noting in runs where
 * the texture or material changes and in clippings where the clip box does. Begin has to come
 * first, as it empties the list and sets the box that Sees tests against. AddSprite drops what
 * lies outside that box and adds one quad, or nine cut by Slice. Runs and clippings count in
 * quads, so vertices have to come in fours.
 */
#include "engine/draw/batch.h"
#include <algorithm>
#include <cmath>
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"

namespace {
constexpr float unitsPerWorldUnit = 100;
constexpr size_t usualQuads = 8192;  // more than a busy frame has, so that its list needn't grow

uint8_t ToByte(float share) { return uint8_t(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

}  // namespace

// Borders keep their size and the middle takes the rest. A length of 3 with borders of 20 at 100
// units per unit puts the cuts at 0, 0.2, 2.8 and 3. With a length of 0.2 the borders are halved,
// so both inner cuts meet at 0.1. A negative length mirrors the picture.
void Slice(Cut (&cuts)[4], float from, float length, float sourceFrom, float sourceLength, float borderFrom,
           float borderTo, float size, float unitsPerUnit) {
    float direction = length < 0 ? -1.0f : 1.0f;
    float borders = (borderFrom + borderTo) / unitsPerUnit;
    float fit = borders > std::abs(length) ? std::abs(length) / borders : 1;
    float scale = direction * fit / unitsPerUnit;
    cuts[0] = {from, sourceFrom};
    cuts[1] = {from + borderFrom * scale, sourceFrom + sourceLength * borderFrom / size};
    cuts[2] = {from + length - borderTo * scale, sourceFrom + sourceLength * (1 - borderTo / size)};
    cuts[3] = {from + length, sourceFrom + sourceLength};
}

// Null lets the others share a run with sprites that have no material. Their blend mode isn't
// lost, as PackColor gets the material itself.
const Material* WithShader(const Material* material) {
    return material && !material->shader.empty() ? material : nullptr;
}

// The colour is multiplied by its alpha: {1, 0.5, 0, 0.5} becomes 128, 64, 0, 128, or 128, 64, 0,
// 0 when it adds.
Pixel PackColor(Color color, const Material* material) {
    float alpha = std::clamp(color.a, 0.0f, 1.0f);
    bool adds = material && material->blend == BlendMode::Add;
    return {ToByte(color.r * alpha), ToByte(color.g * alpha), ToByte(color.b * alpha),
            adds ? uint8_t(0) : ToByte(alpha)};
}

void Batch::Begin(const View& view) {
    _view = view;
    _quads.Clear();
    _quads.vertices.reserve(usualQuads * 4);
    _clippings.clear();
    FindCorners({0, 0, 2 * view.halfSize.x / view.pixel, 2 * view.halfSize.y / view.pixel});
}

void Batch::FindCorners(const Rect& pixels) {
    Vector2 half = Vector2{pixels.width, pixels.height} * (_view.pixel / 2);
    Vector2 offset = pixels.Center() * _view.pixel - _view.halfSize;
    Vector2 center = _view.center + _view.right * offset.x + _view.Up() * offset.y;
    Vector2 across = _view.right * half.x, along = _view.Up() * half.y;
    Vector2 reach{std::abs(across.x) + std::abs(along.x), std::abs(across.y) + std::abs(along.y)};
    _lowest = center - reach;
    _highest = center + reach;
}

// Replaces the clipping before it and doesn't nest within it. Quads already added keep theirs, as
// this one counts from the present end of the list.
void Batch::Clip(const Rect* pixels) {
    Rect whole{0, 0, 2 * _view.halfSize.x / _view.pixel, 2 * _view.halfSize.y / _view.pixel};
    _clippings.push_back({pixels ? *pixels : whole, _quads.vertices.size() / 4, pixels != nullptr});
    FindCorners(_clippings.back().pixels);
}

Vector2 Batch::ToPixels(Vector2 world) const {
    Vector2 offset = world - _view.center;
    return (Vector2{Dot(offset, _view.right), Dot(offset, _view.Up())} + _view.halfSize) / _view.pixel;
}

Batch::Vertex* Batch::Add(const Texture* texture, size_t quads, const Material* material) {
    return _quads.Add(texture, quads, material);
}

void Batch::Add(const Quads& quads) {
    size_t first = _quads.vertices.size();
    // A run lasts until the next one begins, so one that goes on with the same texture and
    // material is left out and its quads join the last run.
    for (const Run& run : quads.runs)
        if (_quads.runs.empty() || _quads.runs.back().texture != run.texture ||
            _quads.runs.back().material != run.material)
            _quads.runs.push_back({run.texture, first / 4 + run.firstQuad, run.material});
    if (!quads.second.empty()) {
        // Pads for earlier vertices without a second place, so that the new places line up with
        // their own vertices.
        _quads.second.resize(first);
        _quads.second.insert(_quads.second.end(), quads.second.begin(), quads.second.end());
    }
    _quads.vertices.insert(_quads.vertices.end(), quads.vertices.begin(), quads.vertices.end());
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
        Vertex* v = Add(sprite.texture, 1, WithShader(material));
        float sourceRight = source.x + source.width, sourceBottom = source.y + source.height;
        v[0] = {corners[0], {source.x, sourceBottom}, packed};
        v[1] = {corners[1], {sourceRight, sourceBottom}, packed};
        v[2] = {corners[2], {source.x, source.y}, packed};
        v[3] = {corners[3], {sourceRight, source.y}, packed};
        return;
    }
    Cut columns[4], rows[4];
    Slice(columns, area.x, area.width, source.x, source.width, border.left, border.right, sprite.size.x,
          unitsPerWorldUnit);
    // Starts at the lower edge of the source with a negative height, as places go up while source
    // rows go down.
    Slice(rows, area.y, area.height, source.y + source.height, -source.height, border.bottom, border.top,
          sprite.size.y, unitsPerWorldUnit);
    Vertex* v = Add(sprite.texture, 9, WithShader(material));
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            for (int i = 0; i < 4; ++i) {
                // i counts corners in the order of Add: i % 2 steps right and i / 2 steps up, so i
                // = 3 takes the next cut of both.
                const Cut &x = columns[column + i % 2], &y = rows[row + i / 2];
                *v++ = {space.Point({x.place, y.place}), {x.source, y.source}, packed};
            }
}
