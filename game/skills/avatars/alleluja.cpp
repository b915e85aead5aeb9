/*
 * Heals bricks drawn by chance from the user's own, then shows it with rays and doves. OnUse
 * settles the whole result and passes it to Show; the effect only plays it back. Animation places
 * all the rays, releases the doves a short pause apart and waits until each has finished, while
 * FlyDove reveals a brick's life at the end of its own flight.
 */
#include "skills/avatars/alleluja.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/objects/brick.h"
#include "skills/flight.h"
#include "skills/sound_cue.h"

namespace {
constexpr float timeBetweenDoves = 0.2f, shrinkTime = 0.25f;  // seconds
constexpr float shortestFlight = 1.5f, longestFlight = 2;     // seconds
constexpr float swerve = 2.5f;                                // world units
}  // namespace

void SkillAlleluja::OnUse() {
    Bricks candidates = OwnBricks();
    EffectAlleluja::DataModel shown;
    for (int i = 0; i < Value2() && !candidates.empty(); ++i) {
        auto drawn = candidates.begin() + long(DrawIndex(candidates.size()));
        shown.HealedBricks.push_back(HealBrick(*drawn, Value1(), true, false));
        // No brick is drawn twice, so three bricks with a Value2 of 5 end the loop after three.
        // The erasing comes last because it invalidates the iterator.
        candidates.erase(drawn);
    }
    Show(shown);
    PlaySound(SoundId::gameplay_skill_sandrel);
}

Routine EffectAlleluja::Animation() {
    const auto bricks = EffectModel<DataModel>().HealedBricks;
    ShowOwnBricks();
    for (const HeldBrick& brick : bricks) {
        Vector3 way = brick.place - GetAvatarPosition();
        Object* aura = Spawn(_aura, GetAvatarPosition());
        aura->SetAngle(AngleOfTop(way));
        aura->SetLocalScale({1, way.Length(), 1});  // the prop is one unit long
    }
    std::vector<RoutineHandle> flights;
    for (const HeldBrick& brick : bricks) {
        flights.push_back(StartRoutine(FlyDove(brick)));
        co_await Seconds{timeBetweenDoves};
    }
    // Waiting in turn takes no longer than the slowest flight, whichever dove lands last.
    for (const RoutineHandle& flight : flights) co_await flight;
}

Routine EffectAlleluja::FlyDove(HeldBrick brick) {
    Vector3 start = Scatter(GetAvatarPosition()), end = brick.place;
    // With a Value of 0.4 the factor is 2.5 * 1.4 = 3.5, and for the next dove 2.5 * -0.6 = -1.5,
    // to the other side.
    Vector3 offset = Sideways(start, end) * (swerve * (_side + SharedRandom::Value()));
    _side = -_side;
    Object* dove = Spawn(_dove, start);
    // Both middle points get the same offset, so the path bulges to one side and still ends on the
    // brick.
    Vector3 first = Lerp(start, end, SharedRandom::Range(0.2f, 0.35f)) + offset;
    Vector3 later = Lerp(start, end, SharedRandom::Range(0.7f, 0.85f)) + offset;
    float time = SharedRandom::Range(shortestFlight, longestFlight);
    co_await FlyAlong(dove, first, later, end, time).WithCurve(_animationCurve);
    co_await ScaleTo(dove, {}, shrinkTime);
    dove->SetActive(false);
    Burst(_mending, end);
    brick.ShowLife();
}

REGISTER(EffectAlleluja);
