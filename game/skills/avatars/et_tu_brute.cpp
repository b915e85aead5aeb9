/*
 * Stabs the last brick of a column drawn by chance, several times over, then shows the daggers
 * striking together. OnUse deals the hits in turn and keeps one record for each brick. Animation
 * plays the figure, sends out a dagger for each record, waits until all are in place and only then
 * lets them strike, so that wounds and lives appear at the same moment.
 */
#include "skills/avatars/et_tu_brute.h"
#include <algorithm>
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "match/objects/brick.h"

namespace {
constexpr float timeBetweenDaggers = 0.2f, stabTime = 0.4f, shakeTime = 0.2f;  // seconds
constexpr float startsAt = 1.2f;                                               // half heights of the view
constexpr float behindBrick = 0.6f, stepForward = 0.8f;                        // world units
}  // namespace

void SkillEtTuBrute::OnUse() {
    Bricks stabbed;
    EffectEtTuBrute::DataModel shown;
    for (int stab = 0; stab < Value2(); ++stab) {
        // Drawn from the current state, as an earlier stab may have broken a column's last brick.
        std::vector<Bricks> columns = GetLivingEnemyColumns();
        if (columns.empty()) break;
        Brick* brick = columns[DrawIndex(columns.size())].back();
        HeldBrick held = HitBrick(brick, Value1(), false);
        // A brick stabbed twice gets one dagger, from its first record. The test has to precede
        // the push_back below, or it would never pass.
        if (std::ranges::count(stabbed, brick) == 0) shown.HittedBricks.push_back(held);
        stabbed.push_back(brick);
    }
    Show(shown);
}

Routine EffectEtTuBrute::Animation() {
    const auto bricks = EffectModel<DataModel>().HittedBricks;
    const Vector3 avatar = GetAvatarPosition();
    const Vector3 stage = avatar + Vector3{0, Forward() * stepForward};  // he is taller than his panel
    _effectContainer->SetPosition(stage);
    _effectContainer->Get<Animator>()->SetTrigger("Vindrax");
    co_await Seconds{animationTime};
    _effectContainer->SetActive(false);
    Burst(_smoke, stage);
    // With nothing hit the figure still appears and vanishes; only the daggers are left out.
    if (bricks.empty()) co_return;

    std::vector<Object*> daggers;
    std::vector<Tween> approaches;
    for (const HeldBrick& brick : bricks) {
        Object* dagger =
            daggers.emplace_back(Spawn(_stab, {brick.place.x, Forward() * startsAt * HalfHeight()}));
        Rotate(dagger);
        // Further along Forward() than the brick: one at y 4 with Forward() at 1 gives 4.6.
        Vector3 behind = brick.place + Vector3{0, Forward() * behindBrick};
        // The time follows from the distance to the avatar, not from the dagger's own start: 15
        // units from him take one second at the default velocity.
        approaches.push_back(
            MoveTo(dagger, behind, (behind - avatar).Length() / velocity).WithEase(Ease::OutCubic));
        co_await Seconds{timeBetweenDaggers};
    }
    for (const Tween& approach : approaches) co_await approach;

    for (Object* dagger : daggers) dagger->Get<Animator>()->SetTrigger("VindraxAttack3");
    co_await Seconds{stabTime};
    CameraShake(shakeTime);
    for (const HeldBrick& brick : bricks) {
        Burst(_wound, brick.place);
        brick.ShowLife();
    }
}

REGISTER(EffectEtTuBrute);
