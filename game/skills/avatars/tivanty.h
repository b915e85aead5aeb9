#pragma once
#include "match/skill.h"

// Wins over `Value2` enemy bricks that touch the user's, the nearest first. Each begins anew with `Value1`
// life.
class SkillTivanty : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

    bool Usable() const override { return !SurroundedBricks(true).empty(); }
    Bricks SurroundedBricks(bool findFirst) const;
    bool BrickTouchesEnemy(const Brick* brick) const;
    bool CellTakenByAllyBrick(int x, int y) const;

protected:
    void OnUse() override;
};

// The pendulum swings over one brick after the other, until it changes sides.
class EffectTivanty : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> ConvertableBricks, NewBricks;  // in pairs
    };
    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<Object> _trance, _awakening;

    BOOST_DESCRIBE_CLASS(EffectTivanty, (SkillEffect), (), (), (_trance, _awakening))
};
