#pragma once
#include <vector>
#include "ui/framework/ui_view.h"

// Keeps what is below it clear of notches and rounded corners, as they are when the scene starts.
class UINotchScaler : public UIController {
public:
    void Start() override;

private:
    Routine ApplySafeArea();

    BOOST_DESCRIBE_CLASS(UINotchScaler, (UIController), (), (), ())
};

// The same for what a camera shows. Rects that shall keep their share of the picture shrink with it.
class SafeAreaScaler : public Behaviour {
public:
    void Awake() override;

private:
    std::vector<Ref<RectTransform>> _scaledRectTransforms;

    BOOST_DESCRIBE_CLASS(SafeAreaScaler, (Behaviour), (), (), (_scaledRectTransforms))
};
