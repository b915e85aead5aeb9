#pragma once
#include <vector>
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Camera;
class RectTransform;

// What the templates of whole screens need: UI/Scene, UI/PageScene and UI/PageBar.

// A background inside the safe area that reaches on to the screen's upper and lower edge.
class BeyondSafeArea : public Behaviour {
public:
    bool top = true, bottom = true;

    void Start() override;

    BOOST_DESCRIBE_CLASS(BeyondSafeArea, (Behaviour), (top, bottom), (), ())
};

// On a camera that draws before the main one. As long as it runs, the main camera doesn't wipe its picture.
class BackdropCamera : public Behaviour {
public:
    void LateUpdate() override;
    void OnDisable() override;

private:
    Ref<Camera> _front;  // cleared the screen before

    BOOST_DESCRIBE_CLASS(BackdropCamera, (Behaviour), (), (), ())
};

// The light of the page bar stands below the page that is seen. The button in it rises and shows its name.
class PageBar : public Behaviour {
public:
    void LateUpdate() override;

private:
    Ref<RectTransform> _light;
    std::vector<Ref<RectTransform>> _buttons;  // each with an "Icon" and a "Label"

    BOOST_DESCRIBE_CLASS(PageBar, (Behaviour), (), (), (_light, _buttons))
};
