/*
 * Runs one score label from its start until it goes back to the pool, and fades the label before
 * it. All labels share _latest for that.
 */
#include "match/show/added_score.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "engine/motion/pool.h"
#include "engine/motion/tween.h"
#include "engine/ui/text.h"

namespace {
constexpr float grandestScore = 1000;
constexpr float riseTime = 1.5f, fadeTime = 0.5f;  // seconds; they end together
constexpr float giveWayTime = 0.25f;               // seconds
constexpr Vector3 rise{0, 1, 0};
}  // namespace

void AddedScore::Initialize(int score, Vector3 position) {
    // A label taken from the pool again may still be the latest; it must not fade itself.
    if (_latest && _latest.Get() != this) AlphaTo(_latest->_label, 0, giveWayTime);
    _latest = this;
    // 300 gives 0.3; from 1000 on, colour and size stay at their greatest.
    float share = std::clamp(float(score) / grandestScore, 0.0f, 1.0f);
    _label->SetColor(_gradient.At(share));
    _label->size = Lerp(_minSize, _maxSize, share);
    _label->SetText(Format("+{0:n0}", score));
    object->SetPosition(position);
    MoveTo(object, position + rise, riseTime).WithEase(Ease::InQuad).OnDone([this] { Pool::Return(object); });
    AlphaTo(_label, 0, fadeTime).After(riseTime - fadeTime);
}

REGISTER(AddedScore);
