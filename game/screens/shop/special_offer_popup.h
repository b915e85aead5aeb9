#pragma once
#include "ui/framework/ui_popup.h"

class BaseItemSet;
class BasePromotion;
class BundleItem;
class Image;
class ShopData;
class Text;
class UISingleRewardPanel;
class UITMPTimerPanel;

BundleItem* BundleOf(const BasePromotion& promotion);  // none, with a log line, when the catalogue lacks it
// The timer is hidden for a promotion that doesn't end by the clock.
void ShowCountdown(UITMPTimerPanel* timer, const BasePromotion& promotion,
                   std::function<void()> onFinished = {});

struct UISpecialOfferPopupDM : UIPopupDM {
    std::shared_ptr<BasePromotion> Promotion;

    BOOST_DESCRIBE_CLASS(UISpecialOfferPopupDM, (UIPopupDM), (), (), ())
};

// A promotion's contents, countdown and price. Its first showing starts the countdown.
class UISpecialOfferPopup : public ViewOf<UISpecialOfferPopupDM, UIPopup> {
public:
    static void Offer(std::shared_ptr<BasePromotion> promotion);  // nothing for none, or one without a bundle

    void OnBuyButtonClick();

private:
    Ref<ShopData> _shopData;
    Ref<BaseItemSet> _baseItemSet;
    Ref<UITMPTimerPanel> _timerPanel;
    Ref<Image> _chestIcon;
    Ref<Text> _promotionTitleTMP, _buyButtonPriceTMP;
    Ref<Object> _singleRewardPanelTemplate, _singleRewardParent;
    std::string _lootboxId = "Chest_Platinum";  // what is bought comes out of this chest
    std::vector<Ref<UISingleRewardPanel>> _singleRewardPanels;
    std::shared_ptr<BundleItem> _bundleItem;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnSeen() override;
    void ShowRewards();
    bool IsCurrent() const { return UIPopupGroup::CurrentPopupDM().get() == DataModel(); }
    void CloseIfCurrent();

    BOOST_DESCRIBE_CLASS(UISpecialOfferPopup, (UIPopup), (OnBuyButtonClick), (),
                         (_shopData, _baseItemSet, _timerPanel, _chestIcon, _promotionTitleTMP,
                          _buyButtonPriceTMP, _singleRewardPanelTemplate, _singleRewardParent, _lootboxId))
};
