#pragma once
#include "ui/framework/ui_context_panel.h"

class Text;

struct UIToolTipDM : UIContextPanelDM {
    BOOST_DESCRIBE_CLASS(UIToolTipDM, (UIContextPanelDM), (), (), ())
};

// A bubble that points at the finger, and lies toward the middle of the screen from there.
class UIToolTip : public ViewOf<UIToolTipDM, UIContextPanel> {
public:
    enum class TipPosition { bottomLeft, bottmRight, topLeftp, topRight };
    static TipPosition TipPositionFor(Vector2 pointer);  // pixels

protected:
    void OnUpdateView() override;

private:
    Ref<RectTransform> _tipRecttransform;
    Ref<RectTransform> _inputCoverPoint;  // below the tip; comes to lie under the finger
    Ref<RectTransform> _bottmLeftPosition, _bottmRightPosition, _topLeftPosition, _topRightPosition;

    BOOST_DESCRIBE_CLASS(UIToolTip, (UIContextPanel), (), (),
                         (_tipRecttransform, _inputCoverPoint, _bottmLeftPosition, _bottmRightPosition,
                          _topLeftPosition, _topRightPosition))
};

struct UISkillToolTipDM : UIToolTipDM {
    std::string LocalizedText;

    explicit UISkillToolTipDM(std::string text = "") : LocalizedText(std::move(text)) {}

    BOOST_DESCRIBE_CLASS(UISkillToolTipDM, (UIToolTipDM), (LocalizedText), (), ())
};

// Tells what a skill, a power-up or a booster does, while its button is held.
class UISkillToolTip : public ViewOf<UISkillToolTipDM, UIToolTip> {
private:
    Ref<Text> _description;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UISkillToolTip, (UIToolTip), (), (), (_description))
};
