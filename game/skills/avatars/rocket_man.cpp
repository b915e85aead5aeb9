/*
 * Draws an enemy brick, hits the enemy bricks in the square of cells around it, and hands the held
 * bricks to the effect. There a plane's shadow crosses at the target's height, and the parcel
 * falls when it passes over.
 */
#include "skills/avatars/rocket_man.h"
#include <algorithm>
#include "base/register.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"

namespace {
constexpr float speed = 20;                     // world units a second
constexpr float dropHeight = 10;                // world units above the view
constexpr float shakeTime = 2, endTime = 2.5f;  // seconds
}  // namespace

void SkillRocketMan::OnUse() {
    Bricks bricks = EnemyBricks();
    if (bricks.empty()) return ShowNothing();
    Brick* target = bricks[DrawIndex(bricks.size())];
    // Whole cells to each side of the middle: a `Value2` of 3 gives 1, and so does 2.
    const int radius = Value2() / 2;
    std::vector<GridCell*> square = Grid()->GetSquareAround(target->Cell()->X(), target->Cell()->Y(), radius);
    EffectRocketMan::DataModel shown{HitBrick(target, std::min(target->Life(), radius), false), {}};
    for (GridCell* cell : square)
        if (cell->ContainsBrick(EnemyPlayerType()))
            shown.HittedBricks.push_back(HitBrick(static_cast<Brick*>(cell->ArenaObject()), Value1(), false));
    Show(shown);
}

// On the screen the plane always comes from the left, and the parcel from above.
Routine EffectRocketMan::Animation() {
    const auto model = EffectModel<DataModel>();
    const Vector3 target = model.TargetBrick.place;
    const float view = MatchMode::isRotated ? -1 : 1;
    // With a half height of 10 and a target at x = 3, unrotated, the shadow flies from -10 to 10
    // in one second and the parcel is dropped after 13 / 20 = 0.65 seconds.
    const Vector3 left{-view * HalfHeight(), target.y}, right{-left.x, target.y};
    const Vector3 sky{target.x, view * (HalfHeight() + dropHeight)};

    // Not awaited: the shadow flies on while the parcel falls.
    MoveTo(Spawn(_planeShadow, left), right, (right - left).Length() / speed);
    co_await Seconds{(target - left).Length() / speed};
    Object* mark = Spawn(_mark, target);
    Object* parcel = Spawn(_nuke, sky);
    co_await MoveTo(parcel, target, (target - sky).Length() / speed);

    mark->SetActive(false);
    parcel->SetActive(false);
    Spawn(_nukeParticles, target);
    CameraShake(shakeTime);
    for (const HeldBrick& brick : model.HittedBricks) brick.ShowLife();
    co_await Seconds{endTime};
}

REGISTER(EffectRocketMan);
