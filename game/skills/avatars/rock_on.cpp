/*
 * Each drawn brick is broken and a shielded one with the same life is created in its cell, all
 * within OnUse. The effect then makes the old bricks visible again and hides the new ones, until
 * stones have covered each pair and the two are exchanged.
 */
#include "skills/avatars/rock_on.h"
#include <algorithm>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"

namespace {
constexpr int crushingDamage = 999;
constexpr float timePerBrick = 0.2f, coverTime = 1, endTime = 2;  // seconds
}  // namespace

void SkillRockOn::OnUse() {
    Bricks candidates = OwnBricks();
    EffectRockOn::DataModel shown;
    while (int(shown.CreatedBricks.size()) < Value2() && !candidates.empty()) {
        auto drawn = candidates.begin() + long(DrawIndex(candidates.size()));
        Brick* old = *drawn;
        candidates.erase(drawn);
        // Such a brick is already off the list and does not count towards `Value2`, so another is
        // drawn for it.
        if (old->objectType() == ObjectType::ShootingBrick || old->objectType() == ObjectType::ShieldedBrick)
            continue;
        GridCell* cell = old->Cell();
        // The cell and both life values are read before the hit that breaks the brick.
        const int life = old->Life(), maxLife = old->MaxLife();
        // At least 999, or the whole life if that is more: 1500 life gets a hit of 1500.
        shown.DestroyedBricks.push_back(HitBrick(old, std::max(crushingDamage, life), true));
        Brick* shielded = CreateBrick(ObjectType::ShieldedBrick, life, maxLife, cell, CurrentPlayerType());
        shown.CreatedBricks.push_back(Hold(shielded));
    }
    Show(shown);
}

Routine EffectRockOn::Animation() {
    const auto model = EffectModel<DataModel>();
    _effectContainer->SetPosition(GetAvatarPosition());
    ShowOwnBricks();
    for (const HeldBrick& brick : model.DestroyedBricks) brick.Get()->SetHidden(false);
    for (const HeldBrick& brick : model.CreatedBricks) brick.SetVisible(false);
    for (size_t i = 0; i < model.CreatedBricks.size(); ++i) {
        StartRoutine(RockAnimation(model.CreatedBricks[i], model.DestroyedBricks[i]));
        co_await Seconds{timePerBrick};
    }
    co_await Seconds{endTime};
}

Routine EffectRockOn::RockAnimation(HeldBrick created, HeldBrick destroyed) {
    Spawn(_rockAnimation, created.place);
    co_await Seconds{coverTime};
    destroyed.ShowLife();
    created.SetVisible(true);
}

REGISTER(EffectRockOn);
