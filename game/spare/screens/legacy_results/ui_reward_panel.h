#pragma once
#include "ui/framework/ui_view.h"

class Text;

// An amount with its icon, which can count up or down. The type is the icon's number.
class UIRewardPanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    void Start() override { HideReward(); }

    void ShowReward(int amount, int type, bool showSign);
    void HideReward() { _rewardContainer->SetActive(false); }
    // `onUpdate` hears how much has been counted.
    void AnimateReward(int amount, int type, bool showSign, bool animateToZero,
                       std::function<void(int)> onUpdate = {});

private:
    Ref<Object> _rewardContainer;
    Ref<Text> _rewardLabel;

    BOOST_DESCRIBE_CLASS(UIRewardPanel, (UIPanel), (), (), (_rewardContainer, _rewardLabel))
};
