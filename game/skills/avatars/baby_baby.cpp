/*
 * Damages whole enemy columns, shot by shot, then sends a note along each column that was hit.
 * OnUse settles all the hits before Show; Animation launches the notes in the same order and does
 * not wait for their sweeps, so the closing pause gives the last ones their time.
 */
#include "skills/avatars/baby_baby.h"
#include "base/random.h"
#include "base/register.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr float timeBetweenNotes = 0.45f, endTime = 3;  // seconds
constexpr float startsAt = 1.35f, endsAt = 1.5f;        // half heights of the view
}  // namespace

void SkillBabyBaby::OnUse() {
    EffectBabyBaby::DataModel shown;
    for (int shot = 0; shot < Value2(); ++shot) {
        // Fetched anew for each shot, since the one before may have broken bricks.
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
        Launch(columns[i]);
    }
    co_await Seconds{endTime};
}

void EffectBabyBaby::Launch(const std::vector<HeldBrick>& column) {
    // With Forward() at 1 and a half height of 10 the note runs from y -13.5 to 15; at -1 both
    // signs turn. The column must hold at least one brick.
    const float ahead = Forward() * HalfHeight();
    const Vector3 start{column.front().place.x, -startsAt * ahead}, end{start.x, endsAt * ahead};
    Object* note = Spawn(_projectile, start);
    note->SetAngle(SharedRandom::Range(0.0f, 360.0f));
    StartRoutine(Sweep(note, end, column, _explosion));
}

REGISTER(EffectBabyBaby);
