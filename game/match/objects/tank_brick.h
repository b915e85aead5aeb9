#pragma once
#include "engine/motion/animator.h"
#include "match/objects/special_brick.h"

// Drives two rows ahead, one at a time, and rams what is in its way. On the enemy's edge it strikes the enemy
// with all its life.
class TankBrick : public SpecialBrick {
public:
    static constexpr int mostMoves = 2;  // in a turn, of one row each

    ObjectType objectType() const override { return ObjectType::TankBrick; }
    void Awake() override;
    void OnCreated() override;
    bool CanMove() override { return false; }
    bool CanAttack() override { return false; }
    void UseSpecial() override;

private:
    // One row of its way, to be shown later.
    struct Move {
        Vector3 target;
        Ref<Brick> met;               // what it rammed
        int lifeTakenFromPlayer = 0;  // its last move when above 0
    };

    Ref<Object> _shadow, _tankBlue, _tankRed;
    Ref<SpriteRenderer> _redSpriteRenderer, _blueSpriteRenderer;
    Ref<Animator> _tankAnimator;  // of the one that is shown
    Vector3 _shadowPlace;         // at rest
    std::vector<Move> _moves;

    void OnSpecialBrokenOff() override;
    void TankLogic();
    void Animate(size_t move);
    void Arrive(size_t move);

    BOOST_DESCRIBE_CLASS(TankBrick, (SpecialBrick), (), (),
                         (_shadow, _tankBlue, _tankRed, _redSpriteRenderer, _blueSpriteRenderer))
};
