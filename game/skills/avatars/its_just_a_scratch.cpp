#include "skills/avatars/its_just_a_scratch.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/motion/tween.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr float timeBetweenPasses = 0.45f, endTime = 3, shakeTime = 0.2f;  // seconds
constexpr float speed = 10;                                                // world units a second
constexpr float startsAt = 1.35f, endsAt = -1.5f;                          // half heights of the view
}  // namespace

void SkillItsJustAScratch::OnUse() {
    EffectItsJustAScratch::DataModel shown{{}, Value2()};
    if (std::vector<Bricks> columns = GetLivingEnemyColumns(); !columns.empty())
        for (Brick* brick : columns[DrawIndex(columns.size())])
            shown.HitColumn.push_back(HitBrick(brick, Value1(), false));
    Show(shown);
}

Routine EffectItsJustAScratch::Animation() {
    auto model = EffectModel<DataModel>();
    std::ranges::sort(model.HitColumn, std::greater(), [](const HeldBrick& brick) { return brick.place.y; });
    PlaySound(SoundId::gameplay_skill_quenly);
    for (int pass = 0; pass < model.Attacks; ++pass) {
        if (!model.HitColumn.empty()) StartRoutine(DamageColumn(model.HitColumn));
        co_await Seconds{timeBetweenPasses};
    }
    co_await Seconds{endTime};
}

// From the top of the world, whoever uses it.
Routine EffectItsJustAScratch::DamageColumn(std::vector<HeldBrick> column) {
    const Vector3 start{column.front().place.x, startsAt * HalfHeight()}, end{start.x, endsAt * HalfHeight()};
    Object* paw = Spawn(_projectile, start);
    paw->SetAngle(AngleOfTop(end - start));
    MoveTo(paw, end, (end - start).Length() / speed);
    const float launched = Time::Now();
    for (const HeldBrick& brick : column) {
        co_await Seconds{launched + (brick.place - start).Length() / speed - Time::Now()};
        Burst(_scratch, brick.place);
        CameraShake(shakeTime);
        PlaySound(SoundId::gameplay_block_destroyed);
        brick.ShowNextHit();
    }
}

REGISTER(EffectItsJustAScratch);
