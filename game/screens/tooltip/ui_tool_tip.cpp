/*
 * Places a bubble so that it points at the finger from the matching quarter of the screen. The tip
 * is first hung on that quarter's anchor, and only then is the whole bubble shifted. The skill
 * variant sets its text and layout before it runs the same placement.
 */
#include "screens/tooltip/ui_tool_tip.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

// On a screen of 1920 by 1080, a pointer at (1500, 800) is (540, 260) from the middle: topRight.
// One exactly on a middle line falls through to bottomLeft.
UIToolTip::TipPosition UIToolTip::TipPositionFor(Vector2 pointer) {
    Vector2 offset = pointer - Vector2(float(Input::ScreenWidth() / 2), float(Input::ScreenHeight() / 2));
    if (offset.y > 0 && offset.x > 0) return TipPosition::topRight;
    if (offset.y > 0 && offset.x < 0) return TipPosition::topLeftp;
    if (offset.y < 0 && offset.x > 0) return TipPosition::bottmRight;
    return TipPosition::bottomLeft;
}

void UIToolTip::OnUpdateView() {
    Vector2 pointer = Input::PointerPosition();
    // In the order of TipPosition, whose value is the index.
    RectTransform* anchors[] = {_bottmLeftPosition, _bottmRightPosition, _topLeftPosition, _topRightPosition};
    Object* tip = _tipRecttransform->object;
    tip->SetParent(anchors[int(TipPositionFor(pointer))]->object, false);
    tip->SetLocalScale({1, 1, 1});
    _tipRecttransform->SetAnchoredPosition({});

    Object* bubble = _toolTipPosition->object;
    bubble->SetLocalScale({1, 1, 1});  // it is measured as it will stand
    Vector2 finger = RTransform()->GetCanvas()->ScreenToWorld(pointer);
    // Shifts by the gap between cover point and finger: from (3, 1) to (5, 2) the bubble moves by
    // (2, 1). The tip must be in place already, as the cover point moves with it.
    bubble->SetPosition(bubble->Position() + Vector3(finger - Vector2(_inputCoverPoint->object->Position())));
}

void UISkillToolTip::OnUpdateView() {
    _description->SetText(DataModel()->LocalizedText);
    // The lines have their number once the text has its width.
    for (int round = 0; round < 2; ++round)
        _description->object->Parent()->Get<VerticalLayout>()->LayOutNow();
    UIToolTip::OnUpdateView();
}

REGISTER(UIToolTipDM);
REGISTER(UIToolTip);
REGISTER(UISkillToolTipDM);
REGISTER(UISkillToolTip);
