#pragma once
#include "screens/chests/reward_card.h"

struct UIOpenChestSummaryPanelDM : UIPanelDM {
    RewardCards RewardInfoPanels;

    BOOST_DESCRIBE_CLASS(UIOpenChestSummaryPanelDM, (UIPanelDM), (), (), ())
};

// All that was in a chest, side by side, and the button that ends the opening.
class UIOpenChestSummaryPanel : public ViewOf<UIOpenChestSummaryPanelDM, UIPanel> {
    Ref<RectTransform> _rootTransform;
    Ref<Object> _infoPanelTemplate, _claimButton;
    float _itemTweenTime = 0.2f, _itemTweenDelay = 0.1f;  // seconds
    std::vector<Ref<UIChestRewardInfoPanel>> _infoPanels;

    void OnPrepare() override;
    void OnUpdateView() override;

    void Arrange(int count);
    void PopUp(Object* thing, int turn);

    BOOST_DESCRIBE_CLASS(UIOpenChestSummaryPanel, (UIPanel), (), (),
                         (_rootTransform, _infoPanelTemplate, _claimButton, _itemTweenTime, _itemTweenDelay))
};
