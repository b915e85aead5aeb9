#pragma once
#include "match/skill.h"

// Fires `Value2` shots of `Value1` at the front bricks of enemy columns, and at the enemy when none is left.
class SkillHastaLaVista : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// The blunderbuss comes forward, aims, fires and reloads.
class EffectHastaLaVista : public SkillEffect {
public:
    struct DataModel {
        Ref<class PlayerController> PlayerController;
        std::vector<HeldBrick> HitBricks;  // one for each shot at a brick
        std::vector<Vector3> HitEdges;     // where the other shots met the enemy's edge
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _bullet, _redExplosion, _blueExplosion;

    Routine Shoot(HeldBrick brick);
    void Explode(Vector3 place);

    BOOST_DESCRIBE_CLASS(EffectHastaLaVista, (SkillEffect), (), (), (_bullet, _redExplosion, _blueExplosion))
};
