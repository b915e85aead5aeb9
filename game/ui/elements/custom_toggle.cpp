/*
 * Moves the knob and recolours the background for a switch, at once or over slideTime. Colour
 * tweens belong to this object, slides to the knob's.
 */
#include "ui/elements/custom_toggle.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr float slideTime = 0.4f;  // seconds
}

void CustomToggle::SetInstant(bool isOn) {
    Tweens::CancelAll(object);
    // A slide still running would move the knob away again.
    Tweens::CancelAll(knob->object);
    knob->SetAnchoredPosition((isOn ? onPositionRect : offPositionRect)->AnchoredPosition());
    background->SetColor(isOn ? onColor : offColor);
}

void CustomToggle::SetAnimated(bool isOn) {
    Tweens::CancelAll(object);
    const Ref<RectTransform>& to = isOn ? onPositionRect : offPositionRect;
    Vector3 place = knob->object->Parent()->ToLocal(to->object->Position());  // the page may be on the move
    MoveLocalTo(knob->object, place, slideTime).WithEase(Ease::InOutCubic);
    // Share 0 is offColor and 1 is onColor, so switching off runs from 1 to 0.
    ValueTo(object, isOn ? 0 : 1, isOn ? 1 : 0, slideTime,
            [this](float share) { background->SetColor(Lerp(offColor, onColor, share)); });
}

REGISTER(CustomToggle);
