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
    bool IsFull() const;               // it can be claimed
    bool IsFilledBy(int stars) const;  // the last ones; it was not full before them
    void OnPanelClick();
    void ToggleChestClaimBlock(bool isBlocked) { _blockClick = isBlocked; }

private:
    Ref<Text> _amountText, _descriptionText, _fillBarText;
    Ref<Animator> _chestAnimator;
    Ref<Image> _chestImage, _fillBarImage;
    Color _greenProgressBar, _yellowProgressBar, _grayProgressBar;
    // Keys of its texts, among those of the interface.
    std::string _claimTextKey = "CLAIM", _claimedTextKey = "POPUP_MISSIONCOMPLETE_CLAIMED";
    std::string _RewardsComingSoonKey = "PVE_MENU_REWARDS_COMING_SOON_TEXT";
    std::string _RewardsToClaimNowKey = "PVE_MENU_REWARDS_CLAIM_NOW_TEXT";
    std::string _RewardsNeedMoreStarsKey = "PVE_MENU_REWARDS_MORE_STARS_TEXT";
    std::string _StarsLeftToRewardKey = "PVE_MENU_REWARDS_STARS_TO_GOAL";
    bool _blockClick = false;

    void OnUpdateView() override;
    void ShowAllClaimed();
    void ShowBar(float share, Color color, const std::string& text);

    BOOST_DESCRIBE_CLASS(UIPVEChestPanel, (UIPanel), (OnPanelClick), (),
                         (_amountText, _descriptionText, _fillBarText, _chestAnimator, _chestImage,
                          _fillBarImage, _greenProgressBar, _yellowProgressBar, _grayProgressBar,
                          _claimTextKey, _claimedTextKey, _RewardsComingSoonKey, _RewardsToClaimNowKey,
                          _RewardsNeedMoreStarsKey, _StarsLeftToRewardKey))
};
