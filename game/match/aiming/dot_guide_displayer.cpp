/*
 * Lays dots along the pieces of the aim line and draws a sprite at each. DisplayDotGuide rebuilds
 * the list from the guide's lengths, and Draw only reads it, so the dots stay until they are
 * replaced or cleared.
 */
#include "match/aiming/dot_guide_displayer.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/objects/object.h"

void DotGuideDisplayer::Awake() {
    _aimingGuide = Get<AimingGuide>();
    if (!_aimingGuide) LogError("AimingGuide component is required but it is missing");
}

// Room for the longest line, so that aiming needs no memory.
void DotGuideDisplayer::Initialise() {
    float longest =
        _aimingGuide->Length() + _aimingGuide->FixedLengthAfterBreak() + _aimingGuide->GoldenAimLength();
    _dots.reserve(size_t(longest / _gapBetweenDots) + size_t(_aimingGuide->MaxBreakCount()) + 2);
}

void DotGuideDisplayer::DisplayDotGuide(const std::vector<GuideRay>& rays) {
    _dots.clear();
    float normal = _aimingGuide->FixedLengthAfterBreak(), golden = _aimingGuide->GoldenAimLength();
    for (const GuideRay& ray : rays) {
        if (ray.IsBreaking) _dots.push_back({_breakDot, ray.Origin + ray.Direction * ray.Length});
        bool isFirst = &ray == &rays.front();  // up to the first bounce the dots are free
        // Starts anew on each piece: with a gap of 1, a piece of 2.5 has dots at 1 and 2.
        float at = _gapBetweenDots;
        // Both calls move the same place on, so golden dots follow where the white length runs
        // out. On a long second piece, with a gap of 1, a normal length of 2 and a golden one of
        // 1, white dots stand at 1 and 2 and a golden one at 3.
        auto dot = [&](const Sprite* sprite, float& left) {
            for (; left > 0 && at <= ray.Length; at += _gapBetweenDots) {
                _dots.push_back({sprite, ray.Origin + ray.Direction * at});
                if (!isFirst) left -= _gapBetweenDots;
            }
        };
        dot(_normalDot, normal);
        dot(_goldenDot, golden);
    }
}

void DotGuideDisplayer::Draw(Batch& batch) {
    for (const Dot& dot : _dots) {
        if (!dot.sprite) continue;
        Matrix place;
        place.origin = dot.place;
        Vector2 size = dot.sprite->size / 100;
        batch.AddSprite(*dot.sprite, place, {-size.x / 2, -size.y / 2, size.x, size.y}, _color);
    }
}

REGISTER(DotGuideDisplayer);
