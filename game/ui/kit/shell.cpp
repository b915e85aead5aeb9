/*
 * Fits the lasting parts of the screen to the device and to the page in view. Rectangles are
 * stretched past the safe area once, at the start. The backdrop camera and the page bar work in
 * LateUpdate instead, since the main camera and the menu's position may change at any time.
 */
#include "ui/kit/shell.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
constexpr float iconRise = 42;  // canvas units
constexpr float iconGrowth = 0.3f;
}  // namespace

void BeyondSafeArea::Start() {
    RectTransform* rect = object->Rect();
    Canvas* canvas = rect->RootCanvas();
    if (!canvas) return;
    Rect safe = Input::SafeArea();
    // The safe area is in pixels: 60 of them below it, at a scale factor of 2, make 30 canvas
    // units.
    float below = bottom ? safe.y / canvas->ScaleFactor() : 0;
    float above = top ? (float(Input::ScreenHeight()) - safe.y - safe.height) / canvas->ScaleFactor() : 0;
    rect->SetSizeDelta(rect->SizeDelta() + Vector2{0, below + above});
    // Growth spreads around the pivot, so the shift puts each edge right: with 30 below, 50 above
    // and a pivot of 0.5, it moves up 10, which lowers the bottom by 30 and lifts the top by 50.
    rect->SetAnchoredPosition(rect->AnchoredPosition() + Vector2{0, Lerp(-below, above, rect->Pivot().y)});
}

// The main camera may come with a later scene.
void BackdropCamera::LateUpdate() {
    Camera* main = Camera::Main();
    // A camera that already doesn't clear is left alone, so OnDisable gives clearing back only to
    // one that lost it here.
    if (!main || !main->clears || main->object == object) return;
    main->clears = false;
    _front = main;
}

void BackdropCamera::OnDisable() {
    if (_front) _front->clears = true;
    _front = nullptr;
}

void PageBar::LateUpdate() {
    if (_buttons.size() < 2) return;
    auto placeOf = [](const RectTransform* button) { return button->AnchoredPosition().x; };
    // Found by place, so the order of the buttons in the list doesn't matter.
    auto [left, right] =
        std::minmax_element(_buttons.begin(), _buttons.end(),
                            [&](const auto& a, const auto& b) { return placeOf(a) < placeOf(b); });
    float x = Lerp(placeOf(*left), placeOf(*right), UITivaneMenuGroup::NormalizedPosition());
    if (_light && _light->AnchoredPosition().x != x)
        _light->SetAnchoredPosition({x, _light->AnchoredPosition().y});

    for (const Ref<RectTransform>& button : _buttons) {
        // It falls from 1 to 0 over one button's width: 50 units away from a button of 200 gives
        // 0.75, so a scale of 1.225 and a label at half strength.
        float nearness = std::max(0.f, 1 - std::abs(placeOf(button) - x) / button->Width());
        Object* icon = button->object->FindChild("Icon");
        float scale = 1 + iconGrowth * nearness;
        if (icon->LocalScale().x != scale) {
            icon->SetLocalScale({scale, scale, 1});
            icon->Rect()->SetAnchoredPosition({0, iconRise * nearness});
        }
        button->object->FindChild("Label")->Get<Text>()->SetAlpha(std::max(0.f, 2 * nearness - 1));
    }
}

REGISTER(BeyondSafeArea);
REGISTER(BackdropCamera);
REGISTER(PageBar);
