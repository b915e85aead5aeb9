#pragma once
#include "match/skill.h"

// Moves `Value2` of the enemy's bricks one row back, and then as many of the user's one row on.
class SkillPushingABorder : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

    struct AffectedBrick {
        HeldBrick Brick;
        bool HasAttacked = false;  // it met a brick of the other side,
        HeldBrick CollidedBrick;   // this one
        int HealthTaken = 0;       // from the enemy, whose edge it reached
    };

protected:
    void OnUse() override;

private:
    std::vector<AffectedBrick> _affectedBricks;

    void Push(PlayerType side, int direction);
    void Move(Brick* mover, int direction);
};

// The bear leans against the barrier; paws shove the enemy's bricks back, and then his own ones on.
class EffectPushingABorder : public SkillEffect {
public:
    struct DataModel {
        Ref<class PlayerController> PlayerController;
        std::vector<SkillPushingABorder::AffectedBrick> Bricks;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;
    void OnEffectComplete() override;

private:
    Ref<Object> _bearFX, _bearOpponentFX;  // pushing up the screen, and down
    Ref<Object> _enemyStarFX, _allyStarFX, _clash;
    Vector3 _bearInitialPosition;

    Routine StickTo(Object* star, HeldBrick brick, float time);
    Routine Shove(SkillPushingABorder::AffectedBrick entry);

    BOOST_DESCRIBE_CLASS(EffectPushingABorder, (SkillEffect), (), (),
                         (_bearFX, _bearOpponentFX, _enemyStarFX, _allyStarFX, _clash, _bearInitialPosition))
};
