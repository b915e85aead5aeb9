#pragma once
#include "engine/motion/tween.h"
#include "screens/menu/page_bar.h"

class TivaneMenuScrollRect;

struct UIOutgameMenuControlPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIOutgameMenuControlPanelDM, (UIPanelDM), (), (), ())
};

// A page bar for pages in a TivaneMenuScrollRect: its highlight follows their drags, and glides to the page
// that is opened.
class UIOutgameMenuControlPanel : public UITivaneMenuControlPanel {
public:
    const Type& DataModelType() const override { return TypeOf<UIOutgameMenuControlPanelDM>(); }
    void OnMenuOpened(int id) override;
    void MoveHighlightToElement(int element);
    // With a difference of 0.5 on the page's own button; towards 1 nearer the next, towards 0 the previous.
    float CalculateHighlightPosition(int id, float difference) const;
    void SetHighlightAnchoredPosition(float x);

    void Start() override;

private:
    Ref<RectTransform> _highlightRTransform;
    Ref<TivaneMenuScrollRect> _tivaneScrollRect;
    std::vector<Ref<RectTransform>> _buttonRTransforms;
    bool _isDragging = false;
    Tween _currentTween;

    float PlaceOfButton(int id) const;  // of the nearest one, for an id outside the row
    void PutHighlight(int page, float difference);

    BOOST_DESCRIBE_CLASS(UIOutgameMenuControlPanel, (UITivaneMenuControlPanel), (), (),
                         (_highlightRTransform, _tivaneScrollRect, _buttonRTransforms))
};
