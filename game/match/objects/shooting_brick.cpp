/*
 * Fires one bullet for each shooting brick, in turn, and completes the special when the bullet
 * arrives. UseSpecial spaces the shots by the shared _delay, Shoot takes a bullet from the pool
 * and sends it to the enemy's last row, and BulletMovementComplete deals the damage. The wait and
 * the flight go through Act, so a break-off cancels them; the barrel's recoil does not.
 */
#include "match/objects/shooting_brick.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/motion/pool.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
constexpr float timeBetweenShots = 0.5f;                // seconds, of all shooting bricks of a side
constexpr float bulletSpeed = 25;                       // board units a second
constexpr float recoilTime = 0.2f, recoverTime = 1.0f;  // seconds

Object* BarrelOf(Object* turret) { return turret->Children()[1]; }
}  // namespace

void ShootingBrick::Awake() {
    SpecialBrick::Awake();
    _barrelPlace1 = BarrelOf(_turret1)->LocalPosition();
    _barrelPlace2 = BarrelOf(_turret2)->LocalPosition();
}

void ShootingBrick::OnCreated() {
    SpecialBrick::OnCreated();
    bool blue = BelongsToLocalPlayer();
    _turret1->SetActive(blue);
    _turret2->SetActive(!blue);
    _barrel = BarrelOf(blue ? _turret1 : _turret2);
    // The recoil is not cancelled with the special, so a barrel may have been left off its place.
    _barrel->SetLocalPosition(blue ? _barrelPlace1 : _barrelPlace2);
}

void ShootingBrick::UseSpecial() {
    // The first brick waits 0 seconds, the second 0.5 and the third 1, counted from the last
    // ResetDelay().
    Act(CallAfter(this, timeBetweenShots * float(_delay++), [this] { Shoot(); }));
}

void ShootingBrick::Shoot() {
    // The turn waits for every special, so even a brick without a cell has to complete.
    if (!Cell()) return SpecialCompleted();  // something took it away before its turn to shoot
    (BelongsToLocalPlayer() ? _muzzle1 : _muzzle2)->Play();

    GridController* grid = Controller()->Grid();
    int enemyRow = grid->GetMaxLineIndex(Opponent(Owner()));
    Vector3 start = object->Position();
    // The grid answers in its own space, but the bullet starts from a world position, so the
    // target is converted.
    Vector3 target = grid->object->ToWorld().Point(grid->GetWorldPosition(Cell()->X(), enemyRow));
    _bullet = Pool::Take(_bulletTemplate, start);
    _bullet->Get<ShootingBrickBullet>()->ShowBullet(Owner() == PlayerType::Bottom
                                                        ? ShootingBrickBullet::Bullet::Top
                                                        : ShootingBrickBullet::Bullet::Bottom);
    // The time follows from the distance to keep the speed even: 10 units take 0.4 seconds.
    Act(MoveTo(_bullet, target, (target - start).Length() / bulletSpeed)).OnDone([this] {
        BulletMovementComplete();
    });

    Vector3 place = _barrel->LocalPosition();
    MoveLocalTo(_barrel, place * Vector3{1, 0.5f, 1}, recoilTime);
    MoveLocalTo(_barrel, place, recoverTime).After(recoilTime);
    PlaySound(SoundId::gameplay_shootingblock_shoots);
}

void ShootingBrick::BulletMovementComplete() {
    Controller()->CurrentPlayer()->Enemy->DealDamage(1, DamageSourceType::Bullet, true);
    PlaySound(SoundId::gameplay_shootingblock_hits);
    ReturnBullet();
    SpecialCompleted();
}

// Clears _bullet in the same step, so that the brick keeps no hold on an object that the pool may
// give out again.
void ShootingBrick::ReturnBullet() { Pool::Return(std::exchange(_bullet, nullptr)); }

void ShootingBrickBullet::ShowBullet(Bullet which) {
    _bulletBottom->SetActive(which == Bullet::Bottom);
    _bulletTop->SetActive(which == Bullet::Top);
}

REGISTER(ShootingBrick);
REGISTER(ShootingBrickBullet);
