/*
 * Draws a textured band from the object's position back through the latest corners, up to a fixed
 * length. While the ball flies, AddCorner feeds it; RunOut then detaches it, and Update eats away
 * its length until the object can be destroyed.
 */
#include "match/ball_trail.h"
#include <algorithm>
#include "engine/draw/batch.h"
#include "engine/object.h"
#include "engine/register.h"
#include "engine/time.h"

namespace {
constexpr float speed = 30;               // board units a second, of a trail without its ball
constexpr float headShare = 16 / 128.0f;  // of the picture lies before the ball's middle
}  // namespace

void BallTrail::AddCorner(Vector2 place) {
    // The newest corner comes first. Copying from the back keeps the overlapping shift from
    // overwriting corners not yet moved, and the oldest drops out.
    std::copy_backward(_corners, _corners + mostCorners - 1, _corners + mostCorners);
    _corners[0] = place;
    _count = std::min(_count + 1, mostCorners);
}

void BallTrail::RunOut(Vector2 end) {
    _isRunningOut = true;
    // The world scale is read before the parent goes and set as the local one after, so the width
    // doesn't jump.
    Vector3 scale = object->Scale();
    object->SetParent(nullptr);
    object->SetLocalScale(scale);
    object->SetPosition(end);
}

void BallTrail::Update() {
    if (!_isRunningOut) return;
    _goneLength += speed * Time::Delta();
    if (_goneLength >= length) object->Destroy();
}

// A band along the way, with the picture bent along it. At a corner it has two cuts, one for either side.
void BallTrail::Draw(Batch& batch) {
    if (!sprite || _count == 0) return;
    float half = object->Scale().x * width / 2, gone = _goneLength;
    Pixel color = PackColor(_color, material);
    const Rect& source = sprite->source;
    Batch::Vertex last[2];
    bool hasLast = false;
    auto cut = [&](Vector2 middle, Vector2 left) {
        // With nothing gone the share is 0.125, at half the length 0.5625, and at the full length
        // 1, the end of the picture.
        float share = headShare + (1 - headShare) * std::min(gone / length, 1.0f);
        float y = source.y + source.height * share;
        Batch::Vertex now[2] = {{middle + left, {source.x, y}, color},
                                {middle - left, {source.x + source.width, y}, color}};
        if (hasLast) {
            Batch::Vertex* v = batch.Add(sprite->texture);
            v[0] = last[0], v[1] = last[1], v[2] = now[0], v[3] = now[1];
        }
        last[0] = now[0], last[1] = now[1];
        hasLast = true;
    };
    Vector2 from = object->Position();
    for (int i = 0; i < _count && gone < length; ++i) {
        Vector2 way = _corners[i] - from;
        float distance = way.Length();
        // Too short to give a direction: dividing by a distance of zero would spoil the vertices.
        if (distance < 0.001f) continue;
        Vector2 along = way / distance, left = Vector2{-along.y, along.x} * half;
        // The last piece is cut short so that the band ends at its full length, even between two
        // corners.
        distance = std::min(distance, length - gone);
        cut(from, left);
        gone += distance;
        cut(from + along * distance, left);
        from = _corners[i];
    }
}

REGISTER(BallTrail);
