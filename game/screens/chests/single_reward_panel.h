#pragma once
#include "profile/shop/reward_lines.h"
#include "ui/framework/ui_view.h"

class Image;
class Text;

struct UISingleRewardPanelDM : UIPanelDM {
    SingleRewardDescription Description;

    BOOST_DESCRIBE_CLASS(UISingleRewardPanelDM, (UIPanelDM), (), (), ())
};

// One line of what a chest or an offer holds: picture, amount and name.
class UISingleRewardPanel : public ViewOf<UISingleRewardPanelDM, UIPanel> {
public:
    static std::string KeyOf(const SingleRewardDescription& reward);  // of its name, in "GUI"

private:
    Ref<Image> _icon;
    Ref<Text> _countTMP, _textTMP;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UISingleRewardPanel, (UIPanel), (), (), (_icon, _countTMP, _textTMP))
};
