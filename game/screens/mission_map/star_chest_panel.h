#pragma once
#include "ui/framework/ui_view.h"

class Animator;
class Image;
class Text;

struct UIPVEChestPanelDM : UIPanelDM {
    int TotalStarsAmount = 0;
    std::string lootBoxId;  // empty when all chests are claimed
    int MinimumStarsAmountCurrentChest = 0, MinimumStarsAmountPreviousChest = 0;
    std::function<void()> OnPanelClick;

    BOOST_DESCRIBE_CLASS(UIPVEChestPanelDM, (UIPanelDM), (), (), ())
};

// The next star chest, and how many stars it still takes. A tap claims it.
class UIPVEChestPanel : public ViewOf<UIPVEChestPanelDM, UIPanel> {
public:
    void OnPanelClick();
    void ToggleChestClaimBlock(bool isBlocked) { _blockClick = isBlocked; }

private:
    Ref<Text> _amountText, _descriptionText, _fillBarText;
    Ref<Animator> _chestAnimator;
    Ref<Image> _chestImage, _fillBarImage;
    Color _greenProgressBar, _yellowProgressBar, _grayProgressBar;
    bool _blockClick = false;

    void OnUpdateView() override;
    void ShowAllClaimed();
    void ShowBar(float share, Color color, const std::string& text);

    BOOST_DESCRIBE_CLASS(UIPVEChestPanel, (UIPanel), (OnPanelClick), (),
                         (_amountText, _descriptionText, _fillBarText, _chestAnimator, _chestImage,
                          _fillBarImage, _greenProgressBar, _yellowProgressBar, _grayProgressBar))
};
