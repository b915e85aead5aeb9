#pragma once
#include <string>
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

struct View;

// Looks along z at a part of the world. Cameras draw in the order of their depth.
class Camera : public Behaviour {
public:
    float halfHeight = 9.6f;  // world units
    float nearPlane = 0.3f;   // where its picture begins, along z
    float depth = 0;
    Rect viewport{0, 0, 1, 1};  // share of the screen
    Color background{0.05f, 0.08f, 0.2f, 1};
    bool clears = true;
    std::vector<std::string> layers;  // of the objects it shows (engine/objects/layers.h); all when empty

    static Camera* Main();  // the one on an active object tagged "MainCamera"

    // Screen points are pixels, viewport points a share of what this camera fills, both from the lower left.
    Vector2 ScreenToWorld(Vector2 pixels) const;
    Vector2 WorldToScreen(Vector2 world) const;
    Vector2 ScreenToViewport(Vector2 pixels) const;
    Vector2 ViewportToWorld(Vector2 share) const;
    Vector2 WorldToViewport(Vector2 world) const;
    Rect PixelRect() const;
    View GetView() const;

    static const std::vector<Camera*>& All();  // by depth

    void OnEnable() override;
    void OnDisable() override;

    BOOST_DESCRIBE_CLASS(Camera, (Behaviour),
                         (halfHeight, nearPlane, depth, viewport, background, clears, layers), (), ())
};
