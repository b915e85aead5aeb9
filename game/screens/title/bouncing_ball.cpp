/*
 * Moves the ball by one frame's way, casting its circle ahead so that it can't pass through a
 * collider at speed. Each hit places it at the contact, mirrors its direction, tells a brick about
 * it and spends part of the way; what remains is flown straight.
 */
#include "screens/title/bouncing_ball.h"
#include "base/math/trigonometry.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "screens/title/title_brick.h"

// Angles turn counter-clockwise: 0 gives (0, 1), straight up, and 90 gives (-1, 0), to the left.
void BouncingBall::Awake() { _direction = {-float(SinDegrees(_startAngle)), float(CosDegrees(_startAngle))}; }

void BouncingBall::Update() {
    Vector2 position = object->Position();
    float left = _speed * Time::Delta();
    CastHit hit;
    while (left > 0 && Physics::CastCircleFirst(position, _radius, _direction, left, everyLayer, hit)) {
        position = hit.centroid;
        // Ends the loop even when the distance is 0: a way of 0.1 allows about 100 bounces.
        left -= hit.distance + 0.001f;  // also in a corner, each bounce takes a little of the way
        _direction = Reflect(_direction, hit.normal).Normalized();
        if (auto* brick = hit.collider->Get<TitleBrick>()) brick->Hit();
    }
    if (left > 0) position += _direction * left;
    object->SetPosition(position);
}

REGISTER(BouncingBall);
