#pragma once
#include "match/skill_effect.h"

class Animator;

// Three blasts over the board; the last one hurts.
class EffectDealDamage : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> HittedBricks;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> explosion1, explosion2, explosion3, _impact;

    void Explode(Object* explosion);

    BOOST_DESCRIBE_CLASS(EffectDealDamage, (SkillEffect), (), (),
                         (explosion1, explosion2, explosion3, _impact))
};

// Two coils charge at the ends of the row, and a beam burns it away.
class EffectDestroyClosestLine : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> lineBricks;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Animator> _hyperbeamAnimator;

    BOOST_DESCRIBE_CLASS(EffectDestroyClosestLine, (SkillEffect), (), (), (_hyperbeamAnimator))
};

// The ball parts in two.
class EffectDoubleBalls : public SkillEffect {
public:
    struct DataModel {
        Vector3 ballPosition;
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

    BOOST_DESCRIBE_CLASS(EffectDoubleBalls, (SkillEffect), (), (), ())
};

// Shows its figure at the avatar for a while.
class EffectHealPlayer : public SkillEffect {
protected:
    Routine Animation() override;

    BOOST_DESCRIBE_CLASS(EffectHealPlayer, (SkillEffect), (), (), ())
};
