#pragma once
#include "ui/framework/ui_tivane_menu.h"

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

struct UIShopSoftCategoryDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIShopSoftCategoryDM, (UIPanelDM), (), (), ())
};

struct UIShopHardCategoryDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIShopHardCategoryDM, (UIPanelDM), (), (), ())
};

// The page that sells offers, chests, coins and bucks.
class UIShopMenu : public ViewOf<UIShopMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 3; }

    BOOST_DESCRIBE_CLASS(UIShopMenu, (UITivanMenu), (), (), ())
};
