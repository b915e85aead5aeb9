#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class GameplayController;
class RectTransform;

// Shows how to aim to a player who hesitates before a mission's first shot. The first duel teaches only the
// slider, and missions have none.
class AimHint : public Behaviour {
public:
    void Awake() override;
    void Update() override;

private:
    Ref<RectTransform> _hand;
    Ref<GameplayController> _mission;
    float _waited = 0;  // seconds

    bool IsHesitating() const;

    BOOST_DESCRIBE_CLASS(AimHint, (Behaviour), (), (), (_hand))
};
