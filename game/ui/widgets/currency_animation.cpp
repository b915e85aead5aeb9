/*
 * Sends copies of a coin from one point to another and counts two texts along: the first falls as
 * coins leave, the second rises as they land. Animate packs a call into a Flight, Fly sends its
 * coins one after the other, and SendCoin gives each a bent path and an end callback. The routine
 * and the callbacks share the Flight, so it lives until the last of them is gone, and overlapping
 * calls keep separate counts.
 */
#include "ui/widgets/currency_animation.h"
#include <algorithm>
#include "base/format.h"
#include "base/random.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace {
constexpr float shortestGap = 0.015f, longestGap = 0.03f;  // seconds between two coins
constexpr float fadeTime = 0.1f;                           // seconds, at both ends of the way
constexpr float widestBend = 0.45f;                        // world units to the side

Vector3 InDisc(float radius) { return SharedRandom::InsideCircle() * radius; }
}  // namespace

struct CurrencyAnimation::Flight {
    Vector3 from, to;
    Ref<Text> fromText, toText;
    int fromValue, toValue;
    int count;
    int arrived = 0;
};

void CurrencyAnimation::Animate(Vector3 from, Vector3 to, int fromValue, Text* textFrom, Text* textTo,
                                std::optional<int> toValue) {
    // No more coins than units, and at least one, since the shares are divided by the count. With
    // 25 as the most, 10 units send 10 coins and 1000 send 25.
    int count = std::max(1, std::min(fromValue, _maxObjects));
    StartRoutine(Fly(std::make_shared<Flight>(
        Flight{from, to, textFrom, textTo, fromValue, toValue.value_or(fromValue), count})));
}

Routine CurrencyAnimation::Fly(std::shared_ptr<Flight> flight) {
    PlaySound(SoundId::menu_coins);
    int share = flight->fromValue / flight->count;
    for (int sent = 1; sent <= flight->count; ++sent) {
        SendCoin(flight);
        // The last coin takes what the division left over. For 103 units and 25 coins the share is
        // 4: after 24 coins the text shows 7, then 0.
        int left = sent < flight->count ? flight->fromValue - sent * share : 0;
        if (flight->fromText) flight->fromText->SetText(Format("{0}{1:n0}", _fromPrefix, left));
        co_await Seconds{SharedRandom::Range(shortestGap, longestGap)};
    }
}

void CurrencyAnimation::SendCoin(const std::shared_ptr<Flight>& flight) {
    Object* coin = _coinTemplate->object->Copy(object);
    coin->SetActive(true);
    coin->SetLocalAngle(SharedRandom::Range(_minRotation, _maxRotation));
    Vector3 start = flight->from + InDisc(_randomStartRadius), end = flight->to + InDisc(_randomEndRadius);
    coin->SetPosition(start);
    Vector2 ahead = Vector2(end - start).Normalized();
    // At right angles to the way. Both inner points get the same bend, so the path is one arc to
    // one side.
    Vector3 bend = Vector2{-ahead.y, ahead.x} * SharedRandom::Range(-widestBend, widestBend);
    Vector3 first = Lerp(start, end, SharedRandom::Range(0.2f, 0.3f)) + bend;
    Vector3 later = Lerp(start, end, SharedRandom::Range(0.7f, 0.8f)) + bend;

    auto* image = coin->Get<Image>();
    AnimateColor(image, true, fadeTime, 0);
    AnimateColor(image, false, fadeTime, _animationDuration - 2 * fadeTime);
    FlyAlong(coin, first, later, end, _animationDuration)
        .WithCurve(_animationCurve)
        .OnDone([coin, flight, prefix = _toPrefix] {
            int arrived = ++flight->arrived;
            // Counts landings, whichever coin it is. The last one sets the exact target, which the
            // rounded shares could miss.
            int value =
                arrived < flight->count ? arrived * (flight->toValue / flight->count) : flight->toValue;
            if (flight->toText) flight->toText->SetText(Format("{0}{1:n0}", prefix, value));
            coin->Destroy();
        });
}

void CurrencyAnimation::AnimateColor(Image* image, bool show, float time, float delay) {
    // Set at once, so that the image stays unseen during the delay, too.
    if (show) image->SetColor({1, 1, 1, 0});
    ValueTo(image, show ? 0 : 1, show ? 1 : 0, time, [image](float alpha) {
        image->SetColor({1, 1, 1, alpha});
    }).After(delay);
}

REGISTER(CurrencyAnimation);
