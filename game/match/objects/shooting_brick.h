#pragma once
#include "engine/draw/particles.h"
#include "match/objects/special_brick.h"

// Fires a bullet over everything at the enemy's edge: one point of damage.
class ShootingBrick : public SpecialBrick {
public:
    ObjectType objectType() const override { return ObjectType::ShootingBrick; }
    void Awake() override;
    void OnCreated() override;
    void UseSpecial() override;

private:
    Ref<Object> _bulletTemplate;
    Ref<Object> _turret1, _turret2;  // blue and red; the second child of each is its barrel
    Ref<ParticleSystem> _muzzle1, _muzzle2;
    Ref<Object> _barrel;
    Ref<Object> _bullet;                   // while it flies
    Vector3 _barrelPlace1, _barrelPlace2;  // at rest

    void OnSpecialBrokenOff() override { ReturnBullet(); }
    void Shoot();
    void BulletMovementComplete();
    void ReturnBullet();

    BOOST_DESCRIBE_CLASS(ShootingBrick, (SpecialBrick), (), (),
                         (_bulletTemplate, _turret1, _turret2, _muzzle1, _muzzle2))
};

class ShootingBrickBullet : public Behaviour {
public:
    enum class Bullet { Bottom, Top };
    void ShowBullet(Bullet which);

private:
    Ref<Object> _bulletBottom, _bulletTop;  // flying toward that side

    BOOST_DESCRIBE_CLASS(ShootingBrickBullet, (Behaviour), (), (), (_bulletBottom, _bulletTop))
};
