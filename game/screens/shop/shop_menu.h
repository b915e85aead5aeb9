#pragma once
#include "ui/framework/ui_tivane_menu.h"

class ArenaSet;
class BaseItemSet;
class BasePromotion;
class BundleItem;
class GUIVerticalContent;
class InitData;
class PromotionsData;
class ScrollRectNested;
class ShopData;
class UserProfile;
struct UIShopSingleChestElementDM;
struct UIShopSingleElementDM;
struct UIShopSinglePromotionElementDM;

struct UIShopMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 3; }

    BOOST_DESCRIBE_CLASS(UIShopMenuDM, (UITivanMenuDM), (), (), ())
};

// Opens the shop, and scrolls it to one of its categories.
struct UIShopMenuStartingCategoryDM : UIShopMenuDM {
    const Type* CategoryType = nullptr;  // the class of its data model

    BOOST_DESCRIBE_CLASS(UIShopMenuStartingCategoryDM, (UIShopMenuDM), (), (), ())
};

template <class CategoryDM>
struct UIShopMenuStartingCategoryDMOf : UIShopMenuStartingCategoryDM {
    UIShopMenuStartingCategoryDMOf() { CategoryType = &TypeOf<CategoryDM>(); }

    BOOST_DESCRIBE_CLASS(UIShopMenuStartingCategoryDMOf, (UIShopMenuStartingCategoryDM), (), (), ())
};

struct UIShopCategoryDM : UIPanelDM {
    std::string Category;  // which title it gets

    BOOST_DESCRIBE_CLASS(UIShopCategoryDM, (UIPanelDM), (), (), ())
};

// Packs of one currency.
struct UiShopDefaultCategoryDM : UIShopCategoryDM {
    std::vector<BundleItem*> Items;  // read at once: they go with the catalogue

    BOOST_DESCRIBE_CLASS(UiShopDefaultCategoryDM, (UIShopCategoryDM), (), (), ())
};

struct UIShopSoftCategoryDM : UiShopDefaultCategoryDM {
    BOOST_DESCRIBE_CLASS(UIShopSoftCategoryDM, (UiShopDefaultCategoryDM), (), (), ())
};

struct UIShopHardCategoryDM : UiShopDefaultCategoryDM {
    BOOST_DESCRIBE_CLASS(UIShopHardCategoryDM, (UiShopDefaultCategoryDM), (), (), ())
};

// The page that sells offers, chests, bucks and coins. Its categories are made once, with its scene.
class UIShopMenu : public ViewOf<UIShopMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 3; }

    void OnShopElementButtonClick(const UIShopSingleElementDM& dataModel);  // asks first
    void OnAccept(const UIShopSingleElementDM& dataModel);                  // buys without a question

    UIView* GetCategoryPanel(const Type& categoryType) const;  // by its data model's class; may be none
    void ScrollToCategory(const Type& categoryType);
    void ScrollTo(const RectTransform* rect);  // one of the categories
    void AddCategoryPanel(std::shared_ptr<UIShopCategoryDM> category);
    // Spare from here on: no caller in the game yet.
    // Both buy without a question.
    void OnShopChestsButtonClick(const UIShopSingleChestElementDM& dataModel);
    void OnShopPromotionButtonClick(const UIShopSinglePromotionElementDM& dataModel);

private:
    Ref<InitData> _initData;
    Ref<BaseItemSet> _baseItemSet;
    Ref<PromotionsData> _promotionsData;
    Ref<UserProfile> _userProfile;
    Ref<ArenaSet> _arenaSet;
    Ref<ShopData> _shopData;
    Ref<ScrollRectNested> _scrollRect;
    Ref<GUIVerticalContent> _content;
    Ref<Object> _promotionsPanel, _chestsPanel, _defaultPanel;  // templates
    std::vector<Ref<UIView>> _shopPanels;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    UIView* CreatePanel(std::shared_ptr<UIShopCategoryDM> category);

    BOOST_DESCRIBE_CLASS(UIShopMenu, (UITivanMenu), (), (),
                         (_initData, _baseItemSet, _promotionsData, _userProfile, _arenaSet, _shopData,
                          _scrollRect, _content, _promotionsPanel, _chestsPanel, _defaultPanel))
};
