#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

// A ball that flies for ever, and bounces off whatever it meets.
class BouncingBall : public Behaviour {
public:
    void Awake() override;
    void Update() override;

private:
    float _speed = 6;  // board units a second
    float _radius = 0.2f;
    float _startAngle = 0;  // degrees from straight up
    Vector2 _direction;

    BOOST_DESCRIBE_CLASS(BouncingBall, (Behaviour), (), (), (_speed, _radius, _startAngle))
};
