#include "screens/community/community_menu.h"
#include "screens/inventory/inventory_menu.h"
#include "screens/leaderboards/leaderboards_menu.h"
#include "screens/main_page/main_menu.h"
#include "screens/shop/shop_menu.h"
#include "testing/game_test.h"

namespace {
class MenuFrame : public GameTest {
protected:
    static const Type* Page() { return UITivaneMenuGroup::Instance()->CurrentMenuType(); }
};

TEST_F(MenuFrame, EachButtonLeadsToItsPage) {
    StartInMenu();
    EXPECT_EQ(Page(), &TypeOf<UIMainMenuDM>());
    std::pair<const char*, const Type*> ways[] = {{"PageBar/Leaderboards", &TypeOf<UILeaderboardsMenuDM>()},
                                                  {"PageBar/Community", &TypeOf<UICommunityMenuDM>()},
                                                  {"PageBar/Shop", &TypeOf<UIShopMenuDM>()},
                                                  {"PageBar/Main", &TypeOf<UIMainMenuDM>()},
                                                  {"Stage/Avatar", &TypeOf<UIInventoryMenuDM>()},
                                                  {"Bar/Coins", &TypeOf<UIShopMenuDM>()},
                                                  {"PageBar/Inventory", &TypeOf<UIInventoryMenuDM>()},
                                                  {"Bar/Bucks", &TypeOf<UIShopMenuDM>()}};
    for (auto [button, page] : ways) {
        Tap(button);
        EXPECT_EQ(Page(), page) << button;
        Wait(0.4);
    }
}
}  // namespace
