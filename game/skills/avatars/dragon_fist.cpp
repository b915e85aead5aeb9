/*
 * Hits the enemy's bricks with the most life, then flies a fist to them in that order. OnUse ranks
 * them before any damage falls; Animation follows its record, reveals each brick's life on impact
 * and returns to the avatar.
 */
#include "skills/avatars/dragon_fist.h"
#include <algorithm>
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr float shakeTime = 0.2f;  // seconds
}

void SkillDragonFist::OnUse() {
    Bricks bricks = EnemyBricks();
    // Stable, so bricks of equal life keep the order of EnemyBricks.
    std::ranges::stable_sort(bricks, std::greater(), &Brick::Life);
    // A negative Value2 counts as 0, as the cast would make it huge. Three bricks with a Value2 of
    // 5 stay three.
    bricks.resize(std::min(bricks.size(), size_t(std::max(0, Value2()))));
    EffectDragonFist::DataModel shown;
    for (Brick* brick : bricks) shown.HittedBricks.push_back(HitBrick(brick, Value1(), false));
    Show(shown);
}

Routine EffectDragonFist::Animation() {
    const auto bricks = EffectModel<DataModel>().HittedBricks;
    _effectContainer->SetPosition(GetAvatarPosition());
    _effectContainer->Get<Animator>()->SetTrigger("Kovemi");
    PlaySound(SoundId::gameplay_skill_kovemi);
    for (const HeldBrick& brick : bricks) {
        co_await PunchTo(brick.place);
        Burst(_explosion, brick.place);
        CameraShake(shakeTime);
        brick.ShowLife();
    }
    co_await PunchTo(GetAvatarPosition());
}

// Each punch draws back before it flies.
Routine EffectDragonFist::PunchTo(Vector3 place) {
    // Measured from where the last punch ended; at the default velocity 5 units take half a
    // second.
    Vector3 way = place - _effectContainer->Position();
    PlaySound(SoundId::gameplay_block_destroyed);
    _effectContainer->SetAngle(AngleOfTop(way));
    co_await MoveTo(_effectContainer, place, way.Length() / velocity).WithEase(Ease::InBack);
}

REGISTER(EffectDragonFist);
