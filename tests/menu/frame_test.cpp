/*
 * Walks through the menu by taps and checks what the player then has before him. Each test starts
 * in the menu; the first reads the current page's type from the menu group, the second looks at
 * what lies under many points of the screen, and the third restarts with an altered configuration.
 * That last order counts: the server's answer is replaced before the relaunch, and the texts are
 * read once the menu is back.
 */
#include "engine/app/input.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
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
    // Neighbours in this list lead to different pages, so a tap that does nothing is noticed.
    // "Stage/Avatar" follows "PageBar/Main" because the avatar stands on the main page.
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
        // Compared before the wait, so the group has to name the new page without the 0.4 seconds
        // that follow.
        EXPECT_EQ(Page(), page) << button;
        Wait(0.4);
    }
}

// Hidden pages would still answer.
TEST_F(MenuFrame, NoTapReachesAPageThroughAMenu) {
    StartInMenu();
    for (const char* button : {"Content/Duel", "Content/Missions"}) {
        Tap(button);
        Wait(1);
        int reached = 0;
        // On a screen of 540 by 960 this grid tests 27 columns by 48 rows, 1296 points.
        for (int y = 2; y < Input::ScreenHeight(); y += 20)
            for (int x = 2; x < Input::ScreenWidth(); x += 20) {
                auto under = EventSystem::ElementsUnder({float(x), float(y)});
                // The test for an empty list must come first, as under[0] needs an element. The
                // whole condition adds 0 or 1.
                reached += !under.empty() && under[0]->FindInParents<UITivanMenu>();
            }
        EXPECT_EQ(reached, 0) << button;
        PressKey("Escape");
        Wait(0.5);
    }
}

TEST_F(MenuFrame, TheServerMayChangeTheDuelButtonsWordAndTheShopsIcon) {
    // The first case changes both the word and the icon. The second has an unknown word and no
    // icon at all, and must fall back to "Duel!" and "icon/shop", which also shows that nothing of
    // the first case lingers.
    struct Case {
        const char *values, *word, *icon;
    } cases[] = {{R"("duel_button_text":"MENU_MISSIONS","shop_button_icon":"coin")", "Missions", "icon/coin"},
                 {R"("duel_button_text":"OF_A_LATER_VERSION")", "Duel!", "icon/shop"}};
    StartInMenu();
    for (auto [values, word, icon] : cases) {
        server->Replace("GetRemoteConfig", Concat(R"({"Values":{)", values, "}}"), 1);
        Relaunch();
        WaitForMenu();
        EXPECT_EQ(TextOf("Content/Duel"), word);
        EXPECT_EQ(Find("PageBar/Shop/Icon")->Get<Image>()->sprite, Sprite::Find(icon));
    }
}
}  // namespace
