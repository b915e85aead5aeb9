#pragma once
#include "engine/behaviour.h"
#include "engine/describe.h"
#include "engine/math/vector.h"

// Looks along z at a part of the world. Cameras draw in the order of their depth.
class Camera : public Behaviour {
public:
    float halfHeight = 9.6f;  // world units
    float depth = 0;
    Rect viewport{0, 0, 1, 1};  // share of the screen
    Color background{0.05f, 0.08f, 0.2f, 1};
    bool clears = true;

    static Camera* Main();  // the one on an active object tagged "MainCamera"

    Vector2 ScreenToWorld(Vector2 pixels) const;
    Vector2 WorldToScreen(Vector2 world) const;
    Vector2 ScreenToViewport(Vector2 pixels) const;
    Rect PixelRect() const;

    void OnEnable() override;
    void OnDisable() override;

    BOOST_DESCRIBE_CLASS(Camera, (Behaviour), (halfHeight, depth, viewport, background, clears), (), ())
};
