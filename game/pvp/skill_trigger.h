#pragma once
#include "base/event.h"
#include "engine/objects/behaviour.h"

class PlayerController;

// Fires a charged skill: when its player's volley is over, or when his turn begins. The skill of a person on
// another device is fired there.
class SkillTrigger : public Behaviour {
public:
    static inline Event<> onSkillUsed;                     // the local player's skill is to be used now
    static inline Event<PlayerController*> onDamageBonus;  // just before any use

    void Awake() override;

private:
    void OnTurnStarted(PlayerController* player);
    void FireIfCharged(PlayerController* player);

    BOOST_DESCRIBE_CLASS(SkillTrigger, (Behaviour), (), (), ())
};
