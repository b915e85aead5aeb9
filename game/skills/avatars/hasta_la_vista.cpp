/*
 * Fires a number of shots at the enemy's columns, or at the enemy himself when no column is left.
 * OnUse settles them all and records bricks in HitBricks and shots at the player in HitEdges.
 * Animation draws the gun, shoots at the bricks in turn, bursts all the edge points with one last
 * shot and puts the gun away. Shoot runs beside it, so the gun can reload while a bullet flies.
 */
#include "skills/avatars/hasta_la_vista.h"
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"

namespace {
// seconds
constexpr float drawTime = 0.3f, aimTime = 0.2f, reloadTime = 0.833f, endTime = 1, shakeTime = 0.4f;
constexpr float drawWay = 3.5f;    // world units
constexpr float bulletSpeed = 30;  // world units a second
}  // namespace

// Both draws leave out the last choice while there is another one.
void SkillHastaLaVista::OnUse() {
    EffectHastaLaVista::DataModel shown{CurrentPlayer(), {}, {}};
    for (int shot = 0; shot < Value2(); ++shot) {
        // Fetched for each shot, so one use can pass from bricks to the player: if the second of
        // four shots breaks the last brick, the third and fourth go to him.
        if (std::vector<Bricks> lines = GetLivingEnemyColumns(); !lines.empty()) {
            shown.HitBricks.push_back(HitBrick(lines[DrawIndex(lines.size() - 1)].front(), Value1(), false));
            continue;
        }
        int column = int(DrawIndex(size_t(Grid()->Width() - 1)));
        Vector3 edge = Grid()->GetWorldPosition(column, Grid()->GetMaxLineIndex(EnemyPlayerType()));
        shown.HitEdges.push_back(Grid()->object->ToWorld().Point(edge));
        CurrentPlayer()->Enemy->DealDamage(Value1(), DamageSourceType::Skill, !Effect());
    }
    Show(shown);
}

Routine EffectHastaLaVista::Animation() {
    const auto model = EffectModel<DataModel>();
    Object* gun = _effectContainer;
    const Vector3 holster = GetAvatarPosition();
    gun->SetPosition(holster);
    Rotate(gun);
    co_await MoveTo(gun, holster + Vector3{0, Forward() * drawWay}, drawTime);

    bool isLoaded = true;
    for (const HeldBrick& brick : model.HitBricks) {
        // Skipped before the reload, so a record without its brick costs no time.
        if (!brick) continue;
        // True only for the first shot; each later one reloads beforehand.
        if (!std::exchange(isLoaded, false)) {
            gun->Get<Animator>()->SetTrigger("Reload");
            co_await Seconds{reloadTime};
        }
        // Takes the shorter way round: from 350 to 10 degrees the difference of -340 becomes 20,
        // and the gun turns on to 370.
        float turn = std::remainder(AngleOfTop(brick.place - gun->Position()) - gun->LocalAngle(), 360.0f);
        co_await TurnTo(gun, gun->LocalAngle() + turn, aimTime);
        gun->Get<Animator>()->SetTrigger("Shoot");
        StartRoutine(Shoot(brick));
    }
    // At bulletSpeed the last bullet covers 30 units in this second, before the edges burst.
    co_await Seconds{endTime};

    if (!model.HitEdges.empty()) gun->Get<Animator>()->SetTrigger("Shoot");
    for (Vector3 edge : model.HitEdges) Explode(edge);
    PlayerController* enemy = model.PlayerController->Enemy;
    // OnUse has already dealt the damage; the event is raised here so that listeners follow at the
    // explosions.
    enemy->InvokeHealthChangedEvent(enemy->Health());
    co_await MoveTo(gun, holster, drawTime);
}

Routine EffectHastaLaVista::Shoot(HeldBrick brick) {
    Vector3 way = brick.place - _effectContainer->Position();
    Object* bullet = Spawn(_bullet, _effectContainer->Position());
    bullet->SetAngle(AngleOfTop(way));
    co_await MoveTo(bullet, brick.place, way.Length() / bulletSpeed);
    bullet->SetActive(false);
    Explode(brick.place);
    brick.ShowNextHit();
}

// In the colour of the side that is hit.
void EffectHastaLaVista::Explode(Vector3 place) {
    // Forward() above 0 gives red and isRotated swaps the colours, so a change in both leaves the
    // colour as it was.
    Burst((Forward() > 0) != MatchMode::isRotated ? _redExplosion : _blueExplosion, place);
    CameraShake(shakeTime);
}

REGISTER(EffectHastaLaVista);
