/*
 * Hits a single enemy brick, the one with the most life, and sends one bird for each hit. OnUse
 * counts the hits in Attacks; Animation starts as many MoveBird routines, a short pause apart, and
 * waits for them all. Each bird reveals one hit through ShowNextHit when it lands, so birds and
 * hits have to match in number.
 */
#include "skills/avatars/fake_block.h"
#include <algorithm>
#include "base/random.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/objects/brick.h"
#include "skills/flight.h"
#include "skills/sound_cue.h"

namespace {
constexpr float timeBetweenBirds = 0.2f, shakeTime = 0.2f;  // seconds
constexpr float shortestFlight = 1.5f, longestFlight = 2;   // seconds
constexpr float swerve = 1.5f, swerveByChance = 2.5f;       // world units
}  // namespace

void SkillFakeBlock::OnUse() {
    Bricks bricks = EnemyBricks();
    // The search below needs at least one brick, as its result is dereferenced.
    if (bricks.empty()) return ShowNothing();
    Brick* target = *std::ranges::max_element(bricks, {}, &Brick::Life);  // the first among equals
    EffectFakeBlock::DataModel shown{Hold(target)};
    // If each hit takes its full 2 from a life of 5, the third breaks the brick and Attacks stays
    // at 3, even with a Value2 of 4.
    for (; shown.Attacks < Value2() && target->Life() > 0; ++shown.Attacks) HitBrick(target, Value1(), false);
    Show(shown);
}

Routine EffectFakeBlock::Animation() {
    const auto model = EffectModel<DataModel>();
    PlaySound(SoundId::gameplay_skill_wolvane);
    Spawn(_mark, model.Target.place);
    std::vector<RoutineHandle> flights;
    for (int bird = 0; bird < model.Attacks; ++bird) {
        flights.push_back(StartRoutine(MoveBird(model.Target)));
        co_await Seconds{timeBetweenBirds};
    }
    for (const RoutineHandle& flight : flights) co_await flight;
}

Routine EffectFakeBlock::MoveBird(HeldBrick target) {
    Vector3 start = Scatter(GetAvatarPosition()), end = target.place;
    // With a Value of 0.4 one bird swerves by 1.5 + 1 = 2.5 and the next by -1.5 + 1 = -0.5.
    Vector3 offset = Sideways(start, end) * (_side * swerve + SharedRandom::Value() * swerveByChance);
    _side = -_side;
    const std::array way{start, Lerp(start, end, SharedRandom::Range(0.2f, 0.35f)) + offset,
                         Lerp(start, end, SharedRandom::Range(0.4f, 0.65f)) + offset, end};
    Burst(_takeOff, start);
    Object* bird = Spawn(_bird, start);
    Rotate(bird);
    Tween flight = ValueTo(bird, 0, 1, SharedRandom::Range(shortestFlight, longestFlight), [=](float share) {
        Vector3 place = ThroughPoints(way, share);
        // The bird faces the way from its old place to the new one, so the angle is set before the
        // position. Without a move there is no direction, and the old angle stays.
        if (place != bird->Position()) bird->SetAngle(AngleOfTop(place - bird->Position()));
        bird->SetPosition(place);
    });
    co_await flight.WithCurve(_animationCurve);
    bird->SetActive(false);
    Burst(_explosion, end);
    CameraShake(shakeTime);
    PlaySound(SoundId::gameplay_block_destroyed);
    target.ShowNextHit();
}

REGISTER(EffectFakeBlock);
