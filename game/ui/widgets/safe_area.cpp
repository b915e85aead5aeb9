/*
 * Fits the interface and a camera's picture into the screen's safe area. Both classes turn that
 * area into shares of the whole: UINotchScaler sets them as anchors at the end of a frame,
 * SafeAreaScaler as the camera's viewport in Awake. Each does so once, so a later change of the
 * area isn't followed.
 */
#include "ui/widgets/safe_area.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"

namespace {
std::string Pair(float x, float y) { return Concat("(", x, ", ", y, ")"); }
std::string Pair(Vector2 v) { return Pair(v.x, v.y); }
}  // namespace

void UINotchScaler::Start() { StartRoutine(ApplySafeArea()); }

Routine UINotchScaler::ApplySafeArea() {
    co_await EndOfFrame{};  // the canvas knows its size by then
    auto* canvas = FindInParents<Canvas>();
    if (!canvas) {
        LogError("There is no canvas around ", object->Path());
        co_return;
    }
    Rect safe = Input::SafeArea(), pixels = canvas->PixelRect();
    // For a canvas 2000 pixels high, a safe area that starts at 100 and is 1800 high gives anchors
    // at 0.05 and 0.95. Anchors count from the parent's rect, so that parent has to fill the
    // canvas.
    Vector2 min{safe.x / pixels.width, safe.y / pixels.height};
    Vector2 max{(safe.x + safe.width) / pixels.width, (safe.y + safe.height) / pixels.height};
    RTransform()->SetAnchors(min, max);

    int width = Input::ScreenWidth(), height = Input::ScreenHeight();
    LogInfo("[ApplySafeArea]:\n Screen.orientation: ", width > height ? "Landscape" : "Portrait",
            "\n Screen.safeArea.position: ", Pair(safe.x, safe.y),
            "\n Screen.safeArea.size: ", Pair(safe.width, safe.height), "\n Screen.width / height: (", width,
            ", ", height, ")\n canvas.pixelRect.size: ", Pair(pixels.width, pixels.height),
            "\n anchorMin: ", Pair(min), "\n anchorMax: ", Pair(max));
}

void SafeAreaScaler::Awake() {
    auto* camera = Get<Camera>();
    if (!camera) {
        LogError("There is no camera on ", object->Path());
        return;
    }
    Rect safe = Input::SafeArea();
    auto width = float(Input::ScreenWidth()), height = float(Input::ScreenHeight());
    Rect viewport{safe.x / width, safe.y / height, safe.width / width, safe.height / height};
    camera->viewport = viewport;
    LogInfo("[Safe Area Scaler] New Rect Viewport: ", Pair(viewport.x, viewport.y), " ",
            Pair(viewport.width, viewport.height));
    // The height's share serves all three axes, so that shapes aren't distorted. It replaces the
    // scale that the rect had.
    for (const auto& rect : _scaledRectTransforms)
        if (rect) rect->object->SetLocalScale({viewport.height, viewport.height, viewport.height});
}

REGISTER(UINotchScaler);
REGISTER(SafeAreaScaler);
