#pragma once
#include <string>
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class RectTransform;
class Text;

// The bubble of UI/Tooltip, for a context panel to fill. It stands above what it explains, or below where
// there is no room, and never leaves the screen.
class Tooltip : public Behaviour {
public:
    // The title may be empty.
    void Show(RectTransform* target, const std::string& title, const std::string& text);
    void PointAt(RectTransform* target);  // on any canvas; it follows when that moves

    // Where a rect of any canvas is seen, in the space of another rect.
    static Rect SeenIn(const RectTransform* space, const RectTransform* rect);

    void LateUpdate() override;

private:
    Ref<RectTransform> _plate, _tail, _target;
    Ref<Text> _title, _text;
    bool _staysBelow = false;  // what stands above must be seen

    BOOST_DESCRIBE_CLASS(Tooltip, (Behaviour), (), (), (_plate, _tail, _title, _text, _staysBelow))
};
