/*
 * Holds the working parts of three debugging aids. The frame counter is a routine that averages
 * over windows of half a second. The render checker projects its drawable's corners into each
 * camera after the frame's updates and raises its event when the answer changes. The assertion
 * only logs.
 */
#include "spare/devtools/debug_utilities.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr float updateInterval = 0.5f;  // seconds
constexpr float unitsPerSpriteUnit = 0.01f;

// In the drawable's own space. Of other kinds only the place is known.
Rect ExtentOf(const Drawable& drawable) {
    if (RectTransform* rect = drawable.object->Rect()) return rect->GetRect();
    auto* renderer = dynamic_cast<const SpriteRenderer*>(&drawable);
    if (!renderer || !renderer->sprite) return {};
    const Sprite& sprite = *renderer->sprite;
    // A renderer without a size of its own takes the sprite's: 200 sprite units become 2.
    const Vector2 size = renderer->size == Vector2{} ? sprite.size * unitsPerSpriteUnit : renderer->size;
    // The pivot is a share of the size, so with 0.5 and a width of 2 the extent runs from -1 to 1.
    return {-sprite.pivot.x * size.x, -sprite.pivot.y * size.y, size.x, size.y};
}
}  // namespace

Routine FPSCounter::Sample() {
    float accum = 0, timeleft = updateInterval;
    int frames = 1;
    while (true) {
        co_await NextFrame{};
        const float delta = Time::UnscaledDelta();
        // A frame without length would divide by zero below.
        if (delta <= 0) continue;
        timeleft -= delta;
        accum += Time::Scale() / delta;
        ++frames;
        if (timeleft > 0) continue;
        // The exchanges also clear both sums for the next window. There, frames of 0.125 seconds
        // at scale 1 add 8 each, and four of them give 32 / 4 = 8.
        _current = std::exchange(accum, 0) / float(std::exchange(frames, 0));
        timeleft = updateInterval;
    }
}

void RenderChecker::LateUpdate() {
    SetVisible(std::ranges::any_of(Camera::All(), [this](Camera* camera) { return IsSeenBy(*camera); }));
}

bool RenderChecker::IsSeenBy(const Camera& camera) const {
    auto* drawable = Get<Drawable>();
    if (!drawable || !drawable->IsEnabled() || !(camera.GetView().layers & 1u << object->layer)) return false;
    const Rect extent = ExtentOf(*drawable);
    std::vector<float> across, up;  // shares of the camera's view
    for (float x : {extent.x, extent.x + extent.width})
        for (float y : {extent.y, extent.y + extent.height}) {
            const Vector2 corner = camera.WorldToViewport(Vector2(object->ToWorld().Point(Vector3{x, y, 0})));
            across.push_back(corner.x);
            up.push_back(corner.y);
        }
    auto reachesIn = [](const auto& shares) {
        // Tests the span and not the corners, so a drawable reaching from -0.5 to 1.5 counts
        // although no corner is inside.
        return std::ranges::min(shares) <= 1 && std::ranges::max(shares) >= 0;
    };
    return reachesIn(across) && reachesIn(up);
}

void RenderChecker::SetVisible(bool isVisible) {
    // The new state is stored before the event is raised, and an unchanged one raises nothing.
    if (std::exchange(_isVisible, isVisible) != isVisible) onVisibleChange(object, isVisible);
}

void Assertion::Assert(bool condition, const std::string& text, bool pauseOnFail) {
    if (condition) return;
    LogError("Assertion failed!\n", text);
    if (pauseOnFail) LogWarning("The assertion asks for a pause: set a breakpoint in Assertion::Assert");
}

REGISTER(RenderChecker);
