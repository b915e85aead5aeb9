/*
 * Declares the promotion part of the shop: a data model and a view for one row, and the same pair
 * for the whole category. The category holds the list of promotions and decides which of them have
 * a row. Each row holds a shared pointer to its own promotion and reads what it shows from there.
 */
#pragma once
#include "screens/shop/category_panel.h"
#include "screens/shop/shop_menu.h"

class Text;
class UITMPTimerPanel;

struct UIShopSinglePromotionElementDM : UIPanelDM {
    std::shared_ptr<BasePromotion> Promotion;

    BOOST_DESCRIBE_CLASS(UIShopSinglePromotionElementDM, (UIPanelDM), (), (), ())
};

// A running promotion in the shop. A tap opens its offer.
class UIShopPromoPanel : public ViewOf<UIShopSinglePromotionElementDM, UIPanel> {
public:
    // Empty as long as the row has no data model. The category finds its rows by this id.
    std::string PromotionId() const;
    void OnShopButtonClick();
    void SetTimer();

private:
    Ref<UITMPTimerPanel> _timerPanel;
    Ref<Text> _promotionTitleTMP, _promotionDescTMP, _promotionRewardsTMP, _buyButtonPriceTMP;
    Ref<BaseItemSet> _baseItemSet;

    void OnInit() override;
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIShopPromoPanel, (UIPanel), (OnShopButtonClick), (),
                         (_timerPanel, _promotionTitleTMP, _promotionDescTMP, _promotionRewardsTMP,
                          _buyButtonPriceTMP, _baseItemSet))
};

struct UIShopPromotionsCategoryDM : UIShopCategoryDM {
    // This holds promotions that are not running too, so that a row can be added when one of them
    // starts.
    std::vector<std::shared_ptr<BasePromotion>> Promotions;

    BOOST_DESCRIBE_CLASS(UIShopPromotionsCategoryDM, (UIShopCategoryDM), (), (), ())
};

// A row for each promotion, as long as that runs. Without rows it takes no room.
class UiShopPromotionCategoryPanel : public ViewOf<UIShopPromotionsCategoryDM, UICategoryPanel> {
public:
    // Both tell whether they changed something.
    bool AddPromotionPanel(const std::shared_ptr<BasePromotion>& promotion);
    bool RemovePromotionPanel(const BasePromotion& promotion);
    void UpdatePromotionPanel(BasePromotion* promotion);
    // Only the flag is cleared here, since UpdatePromotionPanel has already laid the stacks out.
    void Refresh() override { IsDirty = false; }

private:
    Ref<Object> _title;
    Ref<GUIVerticalContent> _promotionsContent;
    // Its root must carry a UIShopPromoPanel.
    Ref<Object> _rowTemplate;
    // The rows now shown, at most one for each promotion id.
    std::vector<Ref<UIShopPromoPanel>> _panels;

    void OnInit() override;
    void OnPrepare() override;
    UIShopPromoPanel* RowOf(const BasePromotion& promotion) const;
    void FollowRows();

    BOOST_DESCRIBE_CLASS(UiShopPromotionCategoryPanel, (UICategoryPanel), (), (),
                         (_title, _promotionsContent, _rowTemplate))
};
