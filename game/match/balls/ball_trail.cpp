/*
 * Draws a fading band from the ball back through its latest places. AddCorner puts a new place in
 * front of the older ones, and Draw walks them in that order until the trail's length is used up.
 * After RunOut the object stands alone at the end point, and Update eats the length away from the
 * ball's side until nothing is left and the object is destroyed.
 */
#include "match/balls/ball_trail.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/draw/batch.h"
#include "engine/draw/sprite.h"
#include "engine/objects/object.h"

namespace {
constexpr int cornerParts = 3;
constexpr float endWidth = 0.3f;  // of the width at the ball
constexpr float speed = 30;       // board units a second, of a trail without its ball
}  // namespace

void BallTrail::AddCorner(Vector2 place) {
    // Shifts all places back by one, and the oldest falls out of a full array. The copy runs from
    // the end because source and target overlap.
    std::copy_backward(_corners, _corners + mostCorners - 1, _corners + mostCorners);
    _corners[0] = place;
    _count = std::min(_count + 1, mostCorners);
}

void BallTrail::RunOut(Vector2 end) {
    _isRunningOut = true;
    // Read before the parent is gone: set again as the local scale, it keeps the band as wide as
    // it was.
    Vector3 scale = object->Scale();
    object->SetParent(nullptr);
    object->SetLocalScale(scale);
    object->SetPosition(end);
}

void BallTrail::Update() {
    if (!_isRunningOut) return;
    // At 30 units a second, a length of 1.6 is gone after about 0.05 seconds.
    _goneLength += speed * Time::Delta();
    if (_goneLength >= length) object->Destroy();
}

// A band along the way, bright in its middle and narrower toward its end. Corners are round outside.
void BallTrail::Draw(Batch& batch) {
    static const Sprite* white = Sprite::Find("white");
    if (!white || _count == 0) return;
    struct Cut {
        Vector2 middle, side;
        Pixel color;
    };
    const float halfWidth = object->Scale().x * width / 2;
    float gone = _goneLength;
    auto cut = [&](Vector2 middle, Vector2 along, float brightness = 1) {
        // The share of the length still ahead, 1 at the ball and 0 at the end. Halfway it is 0.5,
        // which gives half the alpha and 0.65 of the width.
        float rest = 1 - std::min(gone / length, 1.0f);
        Vector2 side = Vector2{-along.y, along.x} * (halfWidth * Lerp(endWidth, 1, rest));
        return Cut{middle, side, PackColor(_color.WithAlpha(_color.a * rest * brightness), material)};
    };
    auto half = [&](const Cut& a, Vector2 sideOfA, const Cut& b, Vector2 sideOfB) {
        Vector2 texel = white->source.Center();
        Batch::Vertex* v = batch.Add(white->texture);
        // The outer corners have an empty colour, so the light fades from the middle line to the
        // edge.
        v[0] = {a.middle + sideOfA, texel, {}};
        v[1] = {a.middle, texel, a.color};
        v[2] = {b.middle + sideOfB, texel, {}};
        v[3] = {b.middle, texel, b.color};
    };
    auto band = [&](const Cut& a, const Cut& b) {
        half(a, a.side, b, b.side);
        half(a, -a.side, b, -b.side);
    };

    Vector2 from = object->Position();
    Cut last{};
    for (int i = 0; i < _count && gone < length; ++i) {
        Vector2 way = _corners[i] - from, along = way.Normalized();
        float distance = std::min(way.Length(), length - gone);
        // Too short to give a reliable direction. The start stays where it is, so the next corner
        // takes this bit in.
        if (distance < 0.001f) continue;
        Cut begin = cut(from, along);
        if (last.side != Vector2{}) {
            // In a left turn the cross product is positive and the gap opens on the right, hence
            // -1.
            float outside = Cross(last.side, begin.side) > 0 ? -1 : 1, size = begin.side.Length();
            Vector2 side = last.side * outside, end = begin.side * outside;
            // The shares of the remaining way are 1/3, 1/2 and 1, which makes three roughly equal
            // steps and ends exactly at the new side.
            for (int part = cornerParts; part > 0; --part) {
                // The small push leads around the corner when the ball came straight back.
                Vector2 next = (Lerp(side, end, 1 / float(part)) - along * 0.0001f).Normalized() * size;
                half(begin, side, begin, next);
                side = next;
            }
        } else if (gone == 0) {
            // It begins softly below the ball, which may be half transparent.
            float below = std::min(halfWidth, distance / 2);
            Cut dark = cut(from, along, 0);
            gone += below;
            distance -= below;
            from += along * below;
            begin = cut(from, along);
            band(dark, begin);
        }
        gone += distance;
        last = cut(from + along * distance, along);
        band(begin, last);
        from = _corners[i];
    }
}

REGISTER(BallTrail);
