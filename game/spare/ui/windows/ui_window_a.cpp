/*
 * Moves the menu along with the main pointer's drag, listening to the pointer controller from
 * OnEnable until OnDisable.
 */
#include "spare/ui/windows/ui_window_a.h"
#include "base/register.h"
#include "engine/ui/rect_transform.h"

void UIWindowA::OnEnable() {
    if (auto* pointers = PointerController::Instance())
        pointers->onMainPointerDragMove.Add(this, &UIWindowA::OnDragMove);
}

void UIWindowA::OnDisable() {
    if (auto* pointers = PointerController::Instance())
        pointers->onMainPointerDragMove.Remove(this, &UIWindowA::OnDragMove);
}

void UIWindowA::UpdatePosition(Vector2 moveDelta) {
    // The step is added as it comes, without scaling or limits.
    RTransform()->SetAnchoredPosition(RTransform()->AnchoredPosition() + moveDelta);
}

REGISTER(UIWindowA);
