#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Image;
class RectTransform;

// A switch drawn as a knob that slides between two places.
class CustomToggle : public Behaviour {
public:
    Ref<Image> background;
    Ref<RectTransform> knob, offPositionRect, onPositionRect;
    Color offColor, onColor;  // of the background

    void SetInstant(bool isOn);
    void SetAnimated(bool isOn);  // always from the other side's colour

    BOOST_DESCRIBE_CLASS(CustomToggle, (Behaviour),
                         (background, knob, offPositionRect, onPositionRect, offColor, onColor, SetInstant,
                          SetAnimated),
                         (), ())
};
