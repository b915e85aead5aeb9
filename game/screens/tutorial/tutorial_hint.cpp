/*
 * Looks up the named control and, late in each frame, fits the frame around it.
 */
#include "screens/tutorial/tutorial_hint.h"
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "engine/ui/rect_transform.h"
#include "ui/kit/tooltip.h"

void TutorialHint::OnEnable() { Show(false); }

void TutorialHint::LateUpdate() {
    // An inactive target is looked up again, as another object may now bear the name.
    if (!_target || !_target->IsActive()) _target = Scenes::FindObject(_targetName);
    if (!_target) return Show(false);
    Rect seen = Tooltip::SeenIn(object->Rect(), _target->Rect());
    _frame->SetAnchoredPosition(seen.Center());
    // The margin counts on both sides: with 20, a control of 100 by 40 gets a frame of 140 by 80.
    _frame->SetSize(Vector2{seen.width, seen.height} + _margin * 2);
    Show(true);
}

void TutorialHint::Show(bool isShown) {
    if (_frame->object->IsActiveSelf() == isShown) return;
    _frame->object->SetActive(isShown);
    _bubble->object->SetActive(isShown);
    if (isShown) _bubble->PointAt(_frame);
}

REGISTER(TutorialHint);
