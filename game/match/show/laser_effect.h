#pragma once
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"
#include "engine/objects/object.h"

// A short flash that opens up from nothing.
class LaserEffect : public Behaviour {
public:
    Ref<Object> laser;
    float enlargementTime = 0.07f;  // seconds
    Event<> onEffectEnd;

    void Awake() override;
    void OnEnable() override { Hide(); }
    void TriggerLaserEffect();  // from its beginning, also while it runs
    void Hide();

private:
    Vector2 _originalScale;

    Routine Flash();

    BOOST_DESCRIBE_CLASS(LaserEffect, (Behaviour), (laser, enlargementTime), (), ())
};
