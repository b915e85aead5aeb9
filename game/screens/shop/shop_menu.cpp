#include "screens/shop/shop_menu.h"
#include "base/register.h"

REGISTER(UIShopMenuDM);
REGISTER(UIShopMenu);
REGISTER(UIShopSoftCategoryDM);
REGISTER(UIShopHardCategoryDM);
REGISTER(UIShopMenuStartingCategoryDM);
REGISTER(UIShopMenuStartingCategoryDMOf<UIShopSoftCategoryDM>);
REGISTER(UIShopMenuStartingCategoryDMOf<UIShopHardCategoryDM>);
