#pragma once
#include "match/skill.h"

// Deals `Value1` to every brick of the nearest enemy row. It has no effect, and completes at once.
class SkillWreckingBall : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

    static inline Event<std::vector<Vector3>> onRowHit;  // the places of its bricks, from left to right

protected:
    void OnUse() override;
};

// The ball that swings through the row. It is a flourish: the turn does not wait for it.
class WreckingBallSwing : public Behaviour {
public:
    void Awake() override;

private:
    Ref<Object> _swing, _impact;  // inactive children, of which it plays copies
    std::vector<Vector3> _row;    // of the use that is about to be announced

    void OnSkillUsed(PlayerController* player);
    void Play(Object* prop, Vector3 place);

    BOOST_DESCRIBE_CLASS(WreckingBallSwing, (Behaviour), (), (), (_swing, _impact))
};
