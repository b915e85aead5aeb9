#include "ui/kit/tooltip.h"
#include <algorithm>
#include "base/register.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

namespace {
// Canvas units.
constexpr float tailLength = 22;  // from the tip to the plate
constexpr float screenMargin = 16;
}  // namespace

Rect Tooltip::SeenIn(const RectTransform* space, const RectTransform* rect) {
    Vector2 a, b;
    auto corners = rect->WorldCorners();
    space->ScreenToLocal(rect->RootCanvas()->WorldToScreen(corners[0]), a);
    space->ScreenToLocal(rect->RootCanvas()->WorldToScreen(corners[2]), b);
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

void Tooltip::Show(RectTransform* target, const std::string& title, const std::string& text) {
    _title->object->SetActive(!title.empty());
    _title->SetText(title);
    _text->SetText(text);
    PointAt(target);
}

void Tooltip::PointAt(RectTransform* target) { _target = target; }

// Its own object is the tip, so that the bubble grows out of what it explains.
void Tooltip::LateUpdate() {
    if (!_target || !_target->RootCanvas()) return;
    // The first round gives the text its width, the second one finds the height of its lines.
    for (int round = 0; round < 2; ++round) _plate->Get<LayoutGroup>()->LayOutNow();
    RectTransform* space = object->Rect()->Parent();
    Rect screen = space->GetRect(), target = SeenIn(space, _target);
    float top = target.y + target.height;
    bool isAbove =
        !_staysBelow && top + tailLength + _plate->Height() + screenMargin <= screen.y + screen.height;
    float up = isAbove ? 1 : -1;
    Vector2 tip{target.Center().x, isAbove ? top : target.y};
    float reach = std::max((screen.width - _plate->Width()) / 2 - screenMargin, 0.f);
    float middle = std::clamp(tip.x, screen.Center().x - reach, screen.Center().x + reach);

    object->Rect()->SetAnchoredPosition(tip - screen.Center());
    _plate->SetAnchoredPosition({middle - tip.x, up * (tailLength + _plate->Height() / 2)});
    _tail->object->SetLocalScale({1, up, 1});
}

REGISTER(Tooltip);
