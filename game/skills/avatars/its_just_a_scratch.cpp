/*
 * One enemy column is drawn and each of its bricks is hit once in OnUse, so all damage is settled
 * before anything is shown. The held bricks then go to the effect, which sends a paw down over
 * them `Value2` times.
 */
#include "skills/avatars/its_just_a_scratch.h"
#include <algorithm>
#include "base/register.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr float timeBetweenPasses = 0.45f, endTime = 3;  // seconds
constexpr float startsAt = 1.35f, endsAt = -1.5f;        // half heights of the view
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
    // Highest world y first, so front() is the brick a paw falling from the top meets first.
    std::ranges::sort(model.HitColumn, std::greater(), [](const HeldBrick& brick) { return brick.place.y; });
    PlaySound(SoundId::gameplay_skill_quenly);
    for (int pass = 0; pass < model.Attacks; ++pass) {
        if (!model.HitColumn.empty()) DamageColumn(model.HitColumn);
        co_await Seconds{timeBetweenPasses};
    }
    co_await Seconds{endTime};
}

// From the top of the world, whoever uses it.
void EffectItsJustAScratch::DamageColumn(const std::vector<HeldBrick>& column) {
    // With a half height of 10 the paw goes from y = 13.5 to -15, outside the view at both ends.
    const Vector3 start{column.front().place.x, startsAt * HalfHeight()}, end{start.x, endsAt * HalfHeight()};
    Object* paw = Spawn(_projectile, start);
    paw->SetAngle(AngleOfTop(end - start));
    StartRoutine(Sweep(paw, end, column, _scratch));
}

REGISTER(EffectItsJustAScratch);
