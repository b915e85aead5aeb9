/*
 * Keeps a list of the enabled cameras and converts points between screen, viewport and world.
 * GetView works out what a camera shows anew on each call, from its object and the screen size.
 * The world conversions go through it, the screen ones through PixelRect.
 */
#include "engine/draw/camera.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/draw/batch.h"
#include "engine/objects/object.h"

namespace {
std::vector<Camera*> cameras;
}

void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

Camera* Camera::Main() {
    for (Camera* camera : cameras)
        if (camera->object->tag == "MainCamera") return camera;
    return nullptr;
}

// Depths can change between calls, so the order is checked each time, and a stable sort keeps
// equal depths in their order. The reference is to the live list, so enabling or disabling a
// camera breaks a loop over it.
const std::vector<Camera*>& Camera::All() {
    auto isBehind = [](const Camera* a, const Camera* b) { return a->depth < b->depth; };
    if (!std::is_sorted(cameras.begin(), cameras.end(), isBehind))
        std::stable_sort(cameras.begin(), cameras.end(), isBehind);
    return cameras;
}

Rect Camera::PixelRect() const {
    float width = float(Input::ScreenWidth()), height = float(Input::ScreenHeight());
    return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

View Camera::GetView() const {
    Rect pixels = PixelRect();
    View view;
    view.camera = this;
    view.center = object->Position();
    view.right = Vector2(object->Right()).Normalized();
    // The height is fixed and the width follows: 1080 by 1920 pixels at a halfHeight of 9.6 give
    // 0.01 per pixel and a half width of 5.4.
    view.pixel = pixels.height > 0 ? 2 * halfHeight / pixels.height : 0;
    view.halfSize = {view.pixel * pixels.width / 2, halfHeight};
    if (!layers.empty()) {
        // Starts from no layer, as the default is every one: layers 0 and 3 give 1 + 8 = 9.
        view.layers = 0;
        for (const std::string& layer : layers) view.layers |= 1u << LayerByName(layer);
    }
    return view;
}

Vector2 Camera::ViewportToWorld(Vector2 share) const {
    View view = GetView();
    return view.center + view.right * ((share.x * 2 - 1) * view.halfSize.x) +
           view.Up() * ((share.y * 2 - 1) * view.halfSize.y);
}

Vector2 Camera::WorldToViewport(Vector2 world) const {
    View view = GetView();
    Vector2 offset = world - view.center;
    // Undoes ViewportToWorld: 2.7 along a half width of 5.4 gives 0.75. An empty view gives the
    // middle.
    auto share = [](float along, float half) { return half > 0 ? along / half / 2 + 0.5f : 0.5f; };
    return {share(Dot(offset, view.right), view.halfSize.x), share(Dot(offset, view.Up()), view.halfSize.y)};
}

Vector2 Camera::ScreenToViewport(Vector2 pixels) const {
    Rect rect = PixelRect();
    auto share = [](float along, float length) { return length > 0 ? along / length : 0; };
    return {share(pixels.x - rect.x, rect.width), share(pixels.y - rect.y, rect.height)};
}

Vector2 Camera::ScreenToWorld(Vector2 pixels) const { return ViewportToWorld(ScreenToViewport(pixels)); }

Vector2 Camera::WorldToScreen(Vector2 world) const {
    Rect rect = PixelRect();
    return Vector2{rect.x, rect.y} + WorldToViewport(world) * Vector2{rect.width, rect.height};
}

REGISTER(Camera);
