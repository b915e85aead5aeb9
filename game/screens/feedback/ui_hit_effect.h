#pragma once
#include <memory>
#include "engine/draw/material.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class PlayerController;
class ProImage;

// The rim of the screen blinks red when the player of this device loses health.
class UIHitEffect : public Behaviour {
public:
    void Awake() override;
    void OnDisable() override { _blinkProgress = 0; }
    void LateUpdate() override;

private:
    Ref<ProImage> _image;
    float _blinkSpeed = 2;  // blinks a second
    Curve _blinkCurve;      // visibility over the progress
    float _blinkProgress = 0;
    std::unique_ptr<Material> _material;

    void OnHealthChanged(PlayerController* player, int oldHealth, int newHealth);
    void ShowProgress();

    BOOST_DESCRIBE_CLASS(UIHitEffect, (Behaviour), (), (), (_image, _blinkSpeed, _blinkCurve))
};
