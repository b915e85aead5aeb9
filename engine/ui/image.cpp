/*
 * Builds the quads of a picture in one of several ways: plain, sliced along its borders, tiled,
 * covering or partly filled. HasChanged compares the members that the shape depends on, and
 * Populate then picks the helper for the type. The helpers work in shares of the rect from 0 to 1,
 * or in cuts along its axes, and map them to the picture's source, whose y runs downwards while
 * the rect's runs upwards.
 */
#include "engine/ui/image.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/ui/rect_transform.h"

namespace {
// Plain areas are drawn with a white picture from the atlas, so that they need no texture of their own.
const Sprite& White() {
    static const Sprite none;
    const Sprite* white = Sprite::Find("white");
    return white ? *white : none;
}

bool HasBorder(const Sprite& sprite) {
    const auto& border = sprite.border;
    return border.left + border.bottom + border.right + border.top > 0;
}

Rect Fitted(Rect rect, Vector2 size) {
    // A picture without a size would divide by zero, so the rect stays as it is.
    if (size.x <= 0 || size.y <= 0) return rect;
    // The smaller scale lets all of it fit: a 50 by 50 picture in a rect of 200 by 100 gets 2 and
    // becomes 100 by 100, with 50 free on either side.
    float scale = std::min(rect.width / size.x, rect.height / size.y);
    Vector2 fitted = size * scale, center = rect.Center();
    return {center.x - fitted.x / 2, center.y - fitted.y / 2, fitted.x, fitted.y};
}

// The corner vertices of a part of a picture over a rect; shares run from the lower left.
void AddPart(Quads& quads, const Sprite& sprite, Rect rect, Vector2 from, Vector2 to, Pixel color) {
    Quads::Vertex* v = quads.Add(sprite.texture);
    for (int i = 0; i < 4; ++i) {
        // The lowest bit of i picks left or right, the next one bottom or top: lower left, lower
        // right, upper left, upper right.
        Vector2 share{i % 2 ? to.x : from.x, i / 2 ? to.y : from.y};
        v[i] = {{rect.x + rect.width * share.x, rect.y + rect.height * share.y},
                {sprite.source.x + sprite.source.width * share.x,
                 sprite.source.y + sprite.source.height * (1 - share.y)},
                color};
    }
}

void AddCovering(Quads& quads, const Sprite& sprite, Rect rect, Pixel color) {
    // The larger scale leaves no gap. A 50 by 50 picture over 200 by 100 gets 4 and would be 200
    // by 200, so half of its height is seen: shares 0.25 to 0.75, which land exactly on the rect.
    float scale = std::max(rect.width / sprite.size.x, rect.height / sprite.size.y);
    Vector2 size = sprite.size * scale, center = rect.Center();
    Vector2 seen{rect.width / size.x / 2, rect.height / size.y / 2}, middle{0.5f, 0.5f};
    AddPart(quads, sprite, {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y}, middle - seen,
            middle + seen, color);
}

void AddSliced(Quads& quads, const Sprite& sprite, Rect rect, Pixel color) {
    Cut columns[4], rows[4];
    const auto& border = sprite.border;
    const Rect& source = sprite.source;
    Slice(columns, rect.x, rect.width, source.x, source.width, border.left, border.right, sprite.size.x, 1);
    // Rows begin at the source's far end with a negative height, because places go up while the
    // source goes down.
    Slice(rows, rect.y, rect.height, source.y + source.height, -source.height, border.bottom, border.top,
          sprite.size.y, 1);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            // Four cuts bound three parts. Where two fall on one place, as with a border of zero,
            // the part is empty and needs no quad.
            if (columns[column].place == columns[column + 1].place || rows[row].place == rows[row + 1].place)
                continue;
            Quads::Vertex* v = quads.Add(sprite.texture);
            for (int i = 0; i < 4; ++i) {
                const Cut &x = columns[column + i % 2], &y = rows[row + i / 2];
                v[i] = {{x.place, y.place}, {x.source, y.source}, color};
            }
        }
}

void AddTiled(Quads& quads, const Sprite& sprite, Rect rect, Pixel color) {
    constexpr float mostTiles = 200;  // along one axis
    // Tiles grow when there would be too many: a width of 1000 with tiles of 2 would take 500, so
    // they become 5 wide and 200 remain.
    Vector2 size{std::max(sprite.size.x, rect.width / mostTiles),
                 std::max(sprite.size.y, rect.height / mostTiles)};
    if (size.x <= 0 || size.y <= 0) return;
    for (float y = 0; y < rect.height; y += size.y)
        for (float x = 0; x < rect.width; x += size.x) {
            // The last tile is cut, not squeezed: in a width of 250 with tiles of 100 the third
            // starts at 200 and shows a share of 0.5.
            Vector2 seen{std::min(1.f, (rect.width - x) / size.x), std::min(1.f, (rect.height - y) / size.y)};
            AddPart(quads, sprite, {rect.x + x, rect.y + y, size.x, size.y}, {}, seen, color);
        }
}

// Clockwise from the top: triangles from the middle to the edge, cut at the corners.
void AddRadial(Quads& quads, const Sprite& sprite, Rect rect, float amount, bool reversed, Pixel color) {
    auto vertex = [&](Vector2 share) {
        return Quads::Vertex{{rect.x + rect.width * share.x, rect.y + rect.height * share.y},
                             {sprite.source.x + sprite.source.width * share.x,
                              sprite.source.y + sprite.source.height * (1 - share.y)},
                             color};
    };
    auto onEdge = [&](float turn) {
        float angle = turn * 2 * pi;
        Vector2 way{std::sin(angle) * (reversed ? -1.f : 1.f), std::cos(angle)};
        // Dividing by the longer side stretches the direction until it meets the edge. A turn of 0
        // gives the middle of the top, and 0.125 gives the upper right corner, or the left one
        // when reversed.
        return Vector2{0.5f, 0.5f} + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    };
    constexpr float corners[] = {0.125f, 0.375f, 0.625f, 0.875f, 1};
    float from = 0;
    for (float corner : corners) {
        float to = std::min(corner, amount);
        // An amount of 0.5 makes three triangles, up to 0.125, 0.375 and 0.5; at the next corner
        // nothing is left and the loop ends.
        if (to <= from) return;
        quads.AddTriangle(sprite.texture, vertex({0.5f, 0.5f}), vertex(onEdge(from)), vertex(onEdge(to)));
        from = to;
    }
}
}  // namespace

bool Image::HasChanged(const View&) {
    // Colour, size and place are missing here because Graphic::Draw compares them itself.
    Look look{Shown(), type, preserveAspect, fillReversed, fillAmount, fillMethod};
    if (look == _look) return false;
    _look = look;
    return true;
}

void Image::Populate(Quads& quads, Color color, const View&) {
    RectTransform* place = GetRectTransform();
    if (!place || place->Width() <= 0 || place->Height() <= 0) return;
    const Sprite& sprite = Shown() ? *Shown() : White();
    Pixel packed = PackColor(color, material);
    Rect rect = place->GetRect();
    if (preserveAspect) rect = Fitted(rect, sprite.size);

    switch (type) {
        case ImageType::Sliced:
            // Without a border there is nothing to keep unstretched, so it is drawn as a simple
            // picture.
            if (HasBorder(sprite)) return AddSliced(quads, sprite, rect, packed);
            [[fallthrough]];
        case ImageType::Simple: return AddPart(quads, sprite, rect, {0, 0}, {1, 1}, packed);
        case ImageType::Tiled: return AddTiled(quads, sprite, rect, packed);
        case ImageType::Covering: return AddCovering(quads, sprite, rect, packed);
        case ImageType::Filled: break;
    }
    float amount = std::clamp(fillAmount, 0.f, 1.f);
    if (amount == 0) return;
    if (fillMethod == FillMethod::Radial) return AddRadial(quads, sprite, rect, amount, fillReversed, packed);
    Vector2 from{0, 0}, to{1, 1};
    // One code path serves both axes. An amount of 0.3 shows the shares 0 to 0.3, or 0.7 to 1 when
    // reversed.
    float Vector2::*axis = fillMethod == FillMethod::Horizontal ? &Vector2::x : &Vector2::y;
    if (fillReversed)
        from.*axis = 1 - amount;
    else
        to.*axis = amount;
    if (!HasBorder(sprite)) return AddPart(quads, sprite, rect, from, to, packed);
    // A bar with round ends gets shorter instead of being cut.
    Vector2 size{rect.width, rect.height}, corner = Vector2{rect.x, rect.y} + from * size;
    // In a rect 200 wide a reversed 0.3 starts at 140 and is 60 wide, and the whole picture is
    // sliced into that.
    size = (to - from) * size;
    AddSliced(quads, sprite, {corner.x, corner.y, size.x, size.y}, packed);
}

void Image::SetNativeSize() {
    if (Shown() && GetRectTransform()) GetRectTransform()->SetSize(Shown()->size);
}

REGISTER(Image);
