#include "skills/avatars/baby_baby.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/motion/tween.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr float timeBetweenNotes = 0.45f, endTime = 3, shakeTime = 0.2f;  // seconds
constexpr float speed = 10;                                               // world units a second
constexpr float startsAt = 1.35f, endsAt = 1.5f;                          // half heights of the view
}  // namespace

void SkillBabyBaby::OnUse() {
    EffectBabyBaby::DataModel shown;
    for (int shot = 0; shot < Value2(); ++shot) {
        std::vector<Bricks> columns = GetLivingEnemyColumns();
        if (columns.empty()) break;
        auto& hit = shown.HitColumns.emplace_back();
        for (Brick* brick : columns[DrawIndex(columns.size())])
            hit.push_back(HitBrick(brick, Value1(), false));
    }
    Show(shown);
}

Routine EffectBabyBaby::Animation() {
    const auto columns = EffectModel<DataModel>().HitColumns;
    _effectContainer->SetPosition(GetAvatarPosition());
    Rotate(_effectContainer);
    PlaySound(SoundId::gameplay_skill_quenly);
    for (size_t i = 0; i < columns.size(); ++i) {
        if (i > 0) co_await Seconds{timeBetweenNotes};
        StartRoutine(Launch(columns[i]));
    }
    co_await Seconds{endTime};
}

Routine EffectBabyBaby::Launch(std::vector<HeldBrick> column) {
    const float ahead = Forward() * HalfHeight();
    const Vector3 start{column.front().place.x, -startsAt * ahead}, end{start.x, endsAt * ahead};
    Object* note = Spawn(_projectile, start);
    note->SetAngle(SharedRandom::Range(0.0f, 360.0f));
    MoveTo(note, end, (end - start).Length() / speed);
    const float launched = Time::Now();
    for (const HeldBrick& brick : column) {
        co_await Seconds{launched + (brick.place - start).Length() / speed - Time::Now()};
        Burst(_explosion, brick.place);
        CameraShake(shakeTime);
        PlaySound(SoundId::gameplay_block_destroyed);
        brick.ShowNextHit();
    }
}

REGISTER(EffectBabyBaby);
